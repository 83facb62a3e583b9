#pragma once

#include "ui/widgets/widget_data_key_populator.h"

namespace Pellory {

class ICloneableReward;

/// Writes the dictionary that the kit's `CostButton` shows.
class CostButtonDataKeyPopulator : public WidgetDataKeyPopulator {
public:
    struct State {
        bool enabled = true;
        bool interactable = true;
        /// The text that is shown instead of the amount if there is no cost.
        std::string disabledButtonText = {};
        Ref<ICloneableReward> cost = {};
        std::optional<std::string> buttonText = {};
        bool actionable = true;
    };

    CostButtonDataKeyPopulator(const DictionaryRef& widgetData, std::string_view path, const std::string& key,
                               Handle<SceneNode> context, Callback<> dirtyAction, State state);

protected:
    Value PopulateKeyData() override;

private:
    State state;
};

} // namespace Pellory

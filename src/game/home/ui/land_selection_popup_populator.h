#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/home/records/user_land_state.h"

#include <optional>

namespace Pellory {

/// Lets the player choose one of the rooms where a hero can live.
class LandSelectionPopupPopulator final : public ViewWidgetPopulator {
public:
    using SelectAction = Callback<void(const Ref<UserLandState>&)>;

    /// Returns the arguments of this popup. The room of the hero `heroType` is listed, but can't be chosen.
    static ListRef BuildArgs(const std::string& title, const std::string& itemButtonText,
                             const SelectAction& onSelectUserLand, int heroType = 0) {
        return {title, itemButtonText, onSelectUserLand, heroType};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Populate();
    void OnLandSelect(const ListRef& args);

    std::string title;
    std::string itemButtonText;
    SelectAction selectUserLandAction;
    int heroType = 0;
    std::optional<int> currentLandId;
    /// The land ids of the rooms that the popup lists, in the same order.
    std::vector<int> landIds;
};

} // namespace Pellory

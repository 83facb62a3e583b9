#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Shows a toast's arguments. The view's own are the toast and its `ToastDisplaySetting`.
class ToastPopulator final : public ViewWidgetPopulator {
public:
    static constexpr const char* TOAST_AUDIO_DATUM_KEY = "audio_asset";

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    /// Runs the toast's "toast_action_method", a `Callback<>`, if it has one, and closes it.
    void ToastAction();

    ValueDictionary toastArgs;
    std::string defaultIcon;
};

} // namespace Pellory

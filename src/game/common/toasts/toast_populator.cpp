#include "engine/data/type_registry.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/audio/audio_controller.h"

namespace Pellory {
namespace {

/// Copies a toast's `args` into the widget data of its view. The view is opened with two arguments: the toast and its
/// `ToastDisplaySetting`.
class ToastPopulator final : public ViewWidgetPopulator {
public:
    static constexpr const char* TOAST_AUDIO_DATUM_KEY = "audio_asset";

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    /// Closes the toast. If the toast has a callback under "toast_action_method", runs it first.
    void ToastAction();

    DictionaryRef toastArgs;
    std::string defaultIcon;
};

} // namespace

void ToastPopulator::RuntimeInitialize() {
    AddCallback("on_toast_action", &ToastPopulator::ToastAction);
    // Opens the view with `FollowLink`, which also closes views in higher layers.
    AddCallback("present_view", &ViewPresentorUtility::FollowLink);
}

void ToastPopulator::RuntimeSetup(const ListRef& args) {
    Ref<ToastDatum<ToastType>> toast;
    Ref<ToastDisplaySetting> displaySetting;
    ReadArguments(args, toast, displaySetting);
    toastArgs = toast ? toast->args : DictionaryRef();
    defaultIcon = displaySetting ? displaySetting->icon : "";
}

void ToastPopulator::StartRuntimePopulating() {
    widgetData["toast_icon"] = defaultIcon;
    for (const auto& [key, value] : toastArgs)
        widgetData[key] = value;
    const auto sound = toastArgs.Get(TOAST_AUDIO_DATUM_KEY).AsOrDefault<std::string>();
    AudioController::Play(sound.empty() ? "interface.toast.generic" : sound);
    SetDirty();
}

void ToastPopulator::ToastAction() {
    widgetData.Get("toast_action_method").AsOrDefault<Callback<>>().InvokeIfSet();
    DismissView();
}

const Registration toastPopulator([](TypeRegistry& types) { types.Add<ToastPopulator>(); });

} // namespace Pellory

#include "game/common/toasts/toast_populator.h"

#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/core/audio/audio_controller.h"

namespace Pellory {

void ToastPopulator::RuntimeInitialize() {
    AddCallback("on_toast_action", &ToastPopulator::ToastAction);
}

void ToastPopulator::RuntimeSetup(const ValueList& args) {
    Ref<ToastDatum<ToastType>> toast;
    Ref<ToastDisplaySetting> displaySetting;
    ReadArguments(args, toast, displaySetting);
    toastArgs = toast ? toast->args : ValueDictionary();
    defaultIcon = displaySetting ? displaySetting->icon : "";
}

void ToastPopulator::StartRuntimePopulating() {
    widgetData["toast_icon"] = defaultIcon;
    for (const auto& [key, value] : toastArgs)
        widgetData[key] = value;
    const auto sound = toastArgs.Get(TOAST_AUDIO_DATUM_KEY).AsOr<std::string>();
    AudioController::Play(sound.empty() ? "interface.toast.generic" : sound);
    SetDirty();
}

void ToastPopulator::ToastAction() {
    widgetData.Get("toast_action_method").AsOr<Callback<>>().InvokeIfSet();
    DismissView();
}

} // namespace Pellory

#include "game/common/toasts/pellory_toast_consumer.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

ToastList MergeOfType(ToastType type, const ToastList& toasts) {
    switch (type) {
    case ToastType::AllyHiredByOther:
    case ToastType::ClanTimerHelpReceived: return PluralToastMergeHandler().MergeToasts(toasts);
    case ToastType::HeroLeveledUp:
    case ToastType::FurnitureLeveledUp: return LevelUpToastMergeHandler().MergeToasts(toasts);
    default: return PelloryDefaultToastMergeHandler().MergeToasts(toasts);
    }
}

/// There are several types when the turn of one was ended early.
ToastList Merge(const ToastList& toasts) {
    Dictionary<ToastType, ToastList> byType;
    for (const Ref<ToastDatum<ToastType>>& toast : toasts)
        byType[toast->type].push_back(toast);
    ToastList merged;
    for (const auto& [type, waiting] : byType)
        std::ranges::copy(MergeOfType(type, waiting), std::back_inserter(merged));
    return merged;
}

} // namespace

void ToastDisplaySetting::Describe(Fields<ToastDisplaySetting>& fields) {
    fields.Add("types", &ToastDisplaySetting::types)
        .Add("view", &ToastDisplaySetting::toastViewLayerPair)
        .Add("duration", &ToastDisplaySetting::duration)
        .Add("icon", &ToastDisplaySetting::icon);
}

void PelloryToastConsumer::Consume(const ToastList& toasts) {
    toastsToShow.insert(toastsToShow.end(), toasts.begin(), toasts.end());
    toastsToShow = Merge(toastsToShow);
    if (!std::exchange(isPresenting, true))
        StartRoutine(ShowToasts());
}

Ref<ToastDisplaySetting> PelloryToastConsumer::DisplaySettingFor(ToastType type) const {
    for (const Ref<ToastDisplaySetting>& setting : toastDisplaySettings) {
        if (std::ranges::count(setting->types, type) > 0)
            return setting;
    }
    return defaultToastDisplaySetting;
}

Routine PelloryToastConsumer::ShowToasts() {
    while (!toastsToShow.empty()) {
        co_await Until([this] { return !awaitedScreen; });
        const Handle<ViewManager> views = ViewManager::TryInstance();
        if (!views)
            break;
        const Ref<ToastDatum<ToastType>> toast = toastsToShow.front();
        toastsToShow.erase(toastsToShow.begin());
        const Ref<ToastDisplaySetting> setting = DisplaySettingFor(toast->type);
        const ViewHash view = views->PresentView(*setting->toastViewLayerPair, {toast, setting});
        co_await Seconds(setting->duration);
        if (views)
            views->DismissView(view);
    }
    toastsToShow.clear();
    isPresenting = false;
    OnConsumed.Invoke();
}

void PelloryToastConsumer::Describe(Fields<PelloryToastConsumer>& fields) {
    fields.Add("default", &PelloryToastConsumer::defaultToastDisplaySetting)
        .Add("settings", &PelloryToastConsumer::toastDisplaySettings);
}

const Registration pelloryToastConsumer([](TypeRegistry& types) { types.Add<PelloryToastConsumer>(); });

} // namespace Pellory

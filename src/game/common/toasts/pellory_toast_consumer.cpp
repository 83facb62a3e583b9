/*
 * Queues toasts and shows them one at a time in a routine. `Consume` appends to `toastsToShow` and
 * starts `ShowToasts` unless it is already running. Each round merges the toasts that share the
 * first one's type, takes one of them and shows it for the duration in its setting.
 */
#include "game/common/toasts/pellory_toast_consumer.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

ToastList MergeToastsOfType(ToastType type, const ToastList& toasts) {
    // A type that isn't listed gets the default handler, so a new type that needs plural or
    // level-up merging must be added here.
    switch (type) {
    case ToastType::AllyHiredByOther:
    case ToastType::ClanTimerHelpReceived: return PluralToastMergeHandler().MergeToasts(toasts);
    case ToastType::HeroLeveledUp:
    case ToastType::FurnitureLeveledUp: return LevelUpToastMergeHandler().MergeToasts(toasts);
    default: return PelloryDefaultToastMergeHandler().MergeToasts(toasts);
    }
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
    // The running routine checks the list again after each toast, so it also shows the ones just
    // added.
    if (isPresenting)
        return;
    // Set before the start, because the routine resets it at its end and must not have that reset
    // overwritten.
    isPresenting = true;
    StartRoutine(ShowToasts());
}

// Needs at least one waiting toast. `ShowToasts` checks this before it waits, and during the wait
// `Consume` can only add more.
Ref<ToastDatum<ToastType>> PelloryToastConsumer::TakeNextToast() {
    // Merges the waiting toasts that have the same type as the first one. This happens as late as possible, so that it
    // includes toasts that have arrived in the meantime.
    const ToastType type = toastsToShow.front()->type;
    const auto hasSameType = [type](const auto& toast) { return toast->type == type; };
    ToastList sameTypeToasts;
    std::ranges::copy_if(toastsToShow, std::back_inserter(sameTypeToasts), hasSameType);
    std::erase_if(toastsToShow, hasSameType);
    // The result must not be empty, since its first toast is returned. If the queue is A1, B1, A2
    // and merging keeps both A toasts, A1 is returned and A2, B1 remain.
    const ToastList merged = MergeToastsOfType(type, sameTypeToasts);
    // The other toasts that remain after merging go to the front of the queue.
    toastsToShow.insert(toastsToShow.begin(), merged.begin() + 1, merged.end());
    return merged.front();
}

Ref<ToastDisplaySetting> PelloryToastConsumer::DisplaySettingFor(ToastType type) const {
    // The first setting that lists the type wins, so the order of the settings matters if a type
    // occurs twice.
    for (const Ref<ToastDisplaySetting>& setting : toastDisplaySettings) {
        if (std::ranges::count(setting->types, type) > 0)
            return setting;
    }
    return defaultToastDisplaySetting;
}

Routine PelloryToastConsumer::ShowToasts() {
    while (!toastsToShow.empty()) {
        // If a screen was passed to `WaitFor`, waits until it has been destroyed.
        co_await Until([this] { return !awaitedScreen; });
        const Handle<ViewManager> views = ViewManager::TryInstance();
        if (!views)
            break;
        const Ref<ToastDatum<ToastType>> toast = TakeNextToast();
        // A toast without this function never counts as outdated. An outdated one has already left
        // the queue, so the loop simply goes on.
        if (toast->isOutdated && toast->isOutdated())
            continue;
        const Ref<ToastDisplaySetting> setting = DisplaySettingFor(toast->type);
        const ViewHash view = views->PresentView(*setting->toastViewLayerPair, {toast, setting});
        co_await Seconds(setting->duration);
        // Checks the handle again, because the view manager may have been destroyed while the
        // toast was showing.
        if (views)
            views->DismissView(view);
    }
    toastsToShow.clear();
    // Resets the state before `OnConsumed`, so that a listener can call `Consume` and start a new
    // routine.
    isPresenting = false;
    OnConsumed.Invoke();
}

void PelloryToastConsumer::Describe(Fields<PelloryToastConsumer>& fields) {
    fields.Add("default", &PelloryToastConsumer::defaultToastDisplaySetting)
        .Add("settings", &PelloryToastConsumer::toastDisplaySettings);
}

const Registration pelloryToastConsumer([](TypeRegistry& types) { types.Add<PelloryToastConsumer>(); });

} // namespace Pellory

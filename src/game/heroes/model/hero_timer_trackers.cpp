/*
 * Feeds the hero healing and hero tier timers of `HeroStore` into the timer trackers. Both
 * managers watch one timer collection in the store and pass that same collection to
 * `UpdateTimerType` on a refresh, with the hero type as each timer's id. The healing manager also
 * reports whether a slot is free and supplies the hero's name and pictures for a tracker.
 */
#include "game/heroes/model/hero_timer_trackers.h"

#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero.h"

namespace Pellory {

void HeroHealingTimerTrackerManager::StartObserving() {
    Watch(HeroStore::Instance().heroHealingTimers);
}

void HeroHealingTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::HERO_HEALING, HeroStore::Instance().heroHealingTimers, &HeroTimer::heroType);
}

bool HeroHealingTimerTrackerManager::GetCurrentAvailableState(TimerType) const {
    return HeroService::HasFreeHealingSlot();
}

std::optional<TimerModelAssetInfo> HeroHealingTimerTrackerManager::GetTimerModelAssetInfo(TimerType timerType,
                                                                                          int64_t id) {
    // The tracker, its model or the hero's record can each be missing. All three cases end in a
    // null `hero`, so one check below covers them.
    const auto tracker = GetTracker(timerType, id).As<HeroHealingTimerTracker>();
    const Ref<Hero> hero = tracker && tracker->Model() ? HeroExtension::GetHero(tracker->Model()->heroType) : nullptr;
    if (!hero)
        return std::nullopt;
    const DictionaryRef widgetData{{"icon_address", HeroExtension::GetAvatar(*hero)},
                                   {"asset_address", HeroExtension::GetDisplayAsset(*hero)}};
    return TimerModelAssetInfo{
        .name = HeroExtension::GetName(*hero), .widgetData = widgetData, .timerCompleteAudioString = {}};
}

void HeroTierTimerTrackerManager::StartObserving() {
    Watch(HeroStore::Instance().heroTierTimers);
}

void HeroTierTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::HERO_TIER, HeroStore::Instance().heroTierTimers, &HeroTimer::heroType);
}

} // namespace Pellory

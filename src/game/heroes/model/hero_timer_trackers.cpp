#include "game/heroes/model/hero_timer_trackers.h"

#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero.h"

namespace Pellory {
namespace {

/// An answer announces its heroes before their timers, and whoever hears of a hero may ask for the timer.
void RefreshBeforeHeroesAreSeen(ObservationSet& observations, const ObserverCallback<>& refresh) {
    auto& heroes = HeroStore::Instance().userHeroes;
    observations.ObserveDiff(heroes, IgnoringArguments<Dictionary<int, Ref<UserHero>>>(refresh));
}

} // namespace

void HeroHealingTimerTrackerManager::StartObserving() {
    RefreshBeforeHeroesAreSeen(observations, {this, &HeroHealingTimerTrackerManager::RefreshTimers});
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
    const auto tracker = GetTracker(timerType, id).As<HeroHealingTimerTracker>();
    const Ref<Hero> hero = tracker && tracker->Model() ? HeroExtension::GetHero(tracker->Model()->heroType) : nullptr;
    if (!hero)
        return std::nullopt;
    const ValueDictionary widgetData{{"icon_address", HeroExtension::GetAvatar(*hero)},
                                     {"asset_address", HeroExtension::GetDisplayAsset(*hero)}};
    return TimerModelAssetInfo{HeroExtension::GetName(*hero), widgetData, {}};
}

void HeroTierTimerTrackerManager::StartObserving() {
    RefreshBeforeHeroesAreSeen(observations, {this, &HeroTierTimerTrackerManager::RefreshTimers});
    Watch(HeroStore::Instance().heroTierTimers);
}

void HeroTierTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::HERO_TIER, HeroStore::Instance().heroTierTimers, &HeroTimer::heroType);
}

} // namespace Pellory

#include "game/heroes/model/hero_store.h"

#include "app/achievements/achievement_controller.h"
#include "foundation/logging/logging.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/user_store.h"
#include "game/core/util/store_updates.h"
#include "game/heroes/model/hero_attribute_driver.h"
#include "game/heroes/model/hero_healing_notification_producer.h"
#include "game/heroes/model/hero_reward_detail_factories.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_speedup_token_consumption.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/hero_timer_trackers.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_prerequisites.h"
#include "game/heroes/ui/hero_toast_producer.h"
#include "platform/storage/device_storage.h"
#include "runtime/fields.h"
#include "runtime/files.h"

namespace Pellory {
namespace {

struct UserHeroesLocalCache {
    int userId = 0;
    Dictionary<int, Ref<UserHero>> userHeroes;

    static void Describe(Fields<UserHeroesLocalCache>& fields) {
        fields.Add("user_id", &UserHeroesLocalCache::userId).Add("user_heroes", &UserHeroesLocalCache::userHeroes);
    }
};

void UnlockAchievementsUpTo(int value, const std::string& target) {
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock(target, value);
}

/// Stores the only timer in the dictionary, or empties the dictionary if `timer` is null.
template <class Timer>
void ReplaceOnlyTimer(ObservableDictionary<int64_t, Ref<Timer>>& timers, const Ref<Timer>& timer) {
    timers.Clear();
    if (timer)
        timers.Put(timer->heroType, timer);
}

} // namespace

HeroStore::HeroStore() {
    // Changes to these observables are committed in this order. `userHeroes` comes last, because its observers may read
    // the timers.
    storeTrx.AddAll(heroTierTimers, heroRankTimers, heroHealingTimers, userHeroes);
    AddResponseHook("user_heroes", {this, &HeroStore::OnUserHeroUpdate});
    AddResponseHook("hero_tier_timer", {this, &HeroStore::OnHeroTierTimerUpdate});
    AddResponseHook("hero_rank_timer", {this, &HeroStore::OnHeroRankTimerUpdate});
    AddResponseHook("hero_healing_timers", {this, &HeroStore::OnHeroHealingTimersUpdate});

    // Updates the player's attributes when the heroes change.
    AddStoreObserver<HeroAttributeDriver>(*this);
    TimerTrackingController::RegisterTimerTrackerManager(New<HeroHealingTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<HeroTierTimerTrackerManager>());
    SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(TimerType::HERO_HEALING,
                                                                   New<HeroHealingSpeedupTokenConsumptionController>());
    SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(TimerType::HERO_TIER,
                                                                   New<HeroTierSpeedupTokenConsumptionController>());

    AddPrerequisiteGroup<HeroPostPrerequisiteGroupFactory>(userHeroes);
    AddPrerequisiteGroup<HeroLevelsPrerequisiteGroupFactory>(userHeroes);
    AddPrerequisiteGroup<HeroTiersPrerequisiteGroupFactory>(userHeroes);
    AddPrerequisiteGroup<HeroRanksPrerequisiteGroupFactory>(userHeroes);
    AddPrerequisiteGroup<HeroShardsPrerequisiteGroupFactory>(userHeroes);
    AddPrerequisiteGroup<AssignedHeroHealthPrerequisiteGroupFactory>(userHeroes);

    const auto heroFactory = New<HeroRewardDetailFactory>();
    RewardService::RegisterRewardTypeDetailFactory(RewardType::HERO_UNLOCK, heroFactory);
    RewardService::RegisterRewardTypeDetailFactory(RewardType::HERO_GRANT, heroFactory);
    RewardService::RegisterRewardTypeDetailFactory(RewardType::HERO_SHARD, New<HeroShardRewardDetailFactory>());
    AddStoreObserver<HeroHealingNotificationProducer>(*this);
    PelloryToastManager::TryRegisterProducer(New<HeroToastProducer>());
}

void HeroStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    if (gameState.userHeroes)
        OnUserHeroUpdate(*gameState.userHeroes);
    // A game state without one of the next two timers means that this timer isn't running.
    OnHeroTierTimerUpdate(gameState.heroTierTimer);
    OnHeroRankTimerUpdate(gameState.heroRankTimer);
    if (gameState.heroHealingTimers)
        OnHeroHealingTimersUpdate(*gameState.heroHealingTimers);
}

void HeroStore::AcknowledgeHeroesForHealBadge() {
    // Without a free slot, no hero can be healed yet. The badge must still remind the player of the heroes with low
    // health when a slot is free again.
    if (!HeroService::HasFreeHealingSlot())
        return;
    bool anyNeedsHealing = false;
    for (const auto& [heroType, hero] : HeroStoreUtils::GetHiredHeroes()) {
        if (HeroBadgeUtility::IsAtLowHealth(*hero) && UserHeroExtension::IsHome(*hero)) {
            acknowledgedHeroesForHealing.Add(heroType);
            anyNeedsHealing = true;
        }
    }
    if (anyNeedsHealing)
        acknowledgedHeroesForHealingObservable.NotifyObserversSafe();
}

void HeroStore::UnacknowledgeHeroesForHealBadge() {
    acknowledgedHeroesForHealing.Clear();
    acknowledgedHeroesForHealingObservable.NotifyObserversSafe();
}

void HeroStore::OnUserHeroUpdate(const Dictionary<int, Ref<UserHero>>& update) {
    Dictionary<int, Ref<UserHero>> acceptedHeroes;
    HashSet<int> newlyAddedTypes;
    for (const auto& [heroType, hero] : update) {
        // A push that comes late can contain an older record than the store.
        if (!IsUpdatedUserHero(heroType, hero))
            continue;
        acceptedHeroes.Set(heroType, hero);
        // This looks for the hero in the store, so it must come before the update is stored.
        if (IsNewlyAddedUserHero(heroType, hero))
            newlyAddedTypes.Add(heroType);
    }
    if (acceptedHeroes.IsEmpty())
        return;

    for (const auto& [heroType, hero] : acceptedHeroes)
        StoreHero(heroType, hero);
    WriteHeroesToFile();
    if (!newlyAddedTypes.IsEmpty())
        newlyAddedHeroTypesObservable.NotifyObserversSafe(newlyAddedTypes);
    UnlockAchievementsUpTo(unlockedActiveHeroes.Count(), "razezes_unlock");
}

void HeroStore::OnHeroHealingTimersUpdate(const Dictionary<int, Ref<HeroHealingTimer>>& update) {
    ApplyPartialUpdate(heroHealingTimers, update);
}

void HeroStore::OnHeroTierTimerUpdate(const Ref<HeroTierTimer>& timer) {
    ReplaceOnlyTimer(heroTierTimers, timer);
}

void HeroStore::OnHeroRankTimerUpdate(const Ref<HeroRankTimer>& timer) {
    ReplaceOnlyTimer(heroRankTimers, timer);
}

bool HeroStore::IsNewlyAddedUserHero(int heroType, const Ref<UserHero>& hero) const {
    // The first heroes that the store receives don't count as new, because the player usually had them before.
    return !userHeroes.IsEmpty() && hero && hero->active && !UserHeroExtension::IsOwned(heroType);
}

bool HeroStore::IsUpdatedUserHero(int heroType, const Ref<UserHero>& hero) const {
    const Ref<UserHero> storedHero = userHeroes.Get(heroType);
    return !hero || !storedHero || hero->rowVersion >= storedHero->rowVersion;
}

void HeroStore::StoreHero(int heroType, const Ref<UserHero>& hero) {
    if (!hero) {
        // The hero stays in `unlockedActiveHeroes`. The size of this set is used for achievements, which can't be lost
        // again.
        userHeroes.Remove(heroType);
        return;
    }
    userHeroes.Put(hero->heroType, hero);
    UnlockAchievementsUpTo(hero->level, "razezes_level");
    if (hero->active && hero->unlocked)
        unlockedActiveHeroes.Add(hero->heroType);
}

/// Saves a copy of the player's heroes on the device. The game only writes this file, and never reads it.
void HeroStore::WriteHeroesToFile() const {
    try {
        const UserHeroesLocalCache cache{UserStore::Instance().UserId(), userHeroes};
        WriteFileAtomically(DeviceStorage::DataFolder() / LOCAL_USER_HEROES_PATH, ToJson(cache));
    } catch (const std::exception& error) {
        Logging::LogException(error, "Could not save local user heroes");
    }
}

} // namespace Pellory

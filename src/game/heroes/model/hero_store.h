#pragma once

#include "app/stores/base_store.h"
#include "game/heroes/records/hero_timer.h"
#include "game/heroes/records/user_hero.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's heroes, and the timers of the heroes who are gaining a tier or a rank or are being healed. The keys of
/// all dictionaries are hero types.
class HeroStore : public BaseStore<HeroStore> {
public:
    /// The name of the file in the data folder to which the player's heroes are saved whenever the server sends
    /// changes. The game never reads this file.
    static constexpr const char* LOCAL_USER_HEROES_PATH = "UserHeroes.bin";

    HeroStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Calls `callback` with the types of heroes whom the player has just got, but not for the first heroes that the
    /// store receives. `callback` may run before other stores have read their part of the server's answer.
    void ObserveNewlyAddedHeroTypes(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.Observe(callback);
    }
    void RemoveNewlyAddedHeroTypesObservation(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.RemoveObservation(callback);
    }

    /// Remembers the heroes at home who have low health, so that the badge for healing no longer counts them. Does
    /// nothing while all healing slots are in use.
    void AcknowledgeHeroesForHealBadge();
    void UnacknowledgeHeroesForHealBadge();
    const HashSet<int>& AcknowledgedHeroesForHealing() const { return acknowledgedHeroesForHealing; }
    SimpleObservable<> acknowledgedHeroesForHealingObservable;

    /// The player's records of heroes, including heroes whom the player doesn't own yet.
    ObservableDictionary<int, Ref<UserHero>> userHeroes;
    /// `heroTierTimers` and `heroRankTimers` contain at most one timer each.
    ObservableDictionary<int64_t, Ref<HeroTierTimer>> heroTierTimers;
    ObservableDictionary<int64_t, Ref<HeroRankTimer>> heroRankTimers;
    ObservableDictionary<int64_t, Ref<HeroHealingTimer>> heroHealingTimers;

private:
    /// This and the next function merge `update` into the store. A null value removes the entry with the same key. A
    /// hero with an older `rowVersion` than the stored one is ignored.
    void OnUserHeroUpdate(const Dictionary<int, Ref<UserHero>>& update);
    void OnHeroHealingTimersUpdate(const Dictionary<int, Ref<HeroHealingTimer>>& update);
    void OnHeroTierTimerUpdate(const Ref<HeroTierTimer>& timer);
    void OnHeroRankTimerUpdate(const Ref<HeroRankTimer>& timer);

    bool IsNewlyAddedUserHero(int heroType, const Ref<UserHero>& hero) const;
    bool IsUpdatedUserHero(int heroType, const Ref<UserHero>& hero) const;
    void StoreHero(int heroType, const Ref<UserHero>& hero);
    void WriteHeroesToFile() const;

    SimpleObservable<HashSet<int>> newlyAddedHeroTypesObservable;
    HashSet<int> acknowledgedHeroesForHealing;
    /// The types of the player's own heroes. Their number is used for achievements. No type is ever removed.
    HashSet<int> unlockedActiveHeroes;
};

} // namespace Pellory

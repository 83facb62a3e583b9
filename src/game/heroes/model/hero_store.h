#pragma once

#include "app/stores/base_store.h"
#include "game/heroes/records/hero_timer.h"
#include "game/heroes/records/user_hero.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's heroes, and the timers of running tier-ups, rank-ups and heals. The keys of all dictionaries are hero
/// types.
class HeroStore : public BaseStore<HeroStore> {
public:
    /// The path in the data folder. The file is rewritten whenever a hero changes, but nothing reads it.
    static constexpr const char* LOCAL_USER_HEROES_PATH = "UserHeroes.bin";

    HeroStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// `callback` receives the types of newly hired heroes, while the server's answer is still being applied to the
    /// stores. It doesn't run for the first heroes that the store receives.
    void ObserveNewlyAddedHeroTypes(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.Observe(callback);
    }
    void RemoveNewlyAddedHeroTypesObservation(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.RemoveObservation(callback);
    }

    /// Remembers that the player has seen which heroes at home need healing. Does nothing while all healing slots are
    /// in use.
    void AcknowledgeHeroesForHealBadge();
    void UnacknowledgeHeroesForHealBadge();
    const HashSet<int>& AcknowledgedHeroesForHealing() const { return acknowledgedHeroesForHealing; }
    SimpleObservable<> acknowledgedHeroesForHealingObservable;

    /// Includes heroes who are not hired.
    ObservableDictionary<int, Ref<UserHero>> userHeroes;
    /// `heroTierTimers` and `heroRankTimers` contain at most one timer each.
    ObservableDictionary<int64_t, Ref<HeroTierTimer>> heroTierTimers;
    ObservableDictionary<int64_t, Ref<HeroRankTimer>> heroRankTimers;
    ObservableDictionary<int64_t, Ref<HeroHealingTimer>> heroHealingTimers;

private:
    /// This and the next function merge `update` into the store. A null value removes the entry with the same key.
    void OnUserHeroUpdate(const Dictionary<int, Ref<UserHero>>& update);
    void OnHeroHealingTimersUpdate(const Dictionary<int, Ref<HeroHealingTimer>>& update);
    void OnHeroTierTimerUpdate(const Ref<HeroTierTimer>& timer);
    void OnHeroRankTimerUpdate(const Ref<HeroRankTimer>& timer);

    bool IsNewlyAddedUserHero(int heroType, const Ref<UserHero>& hero) const;
    bool IsUpdatedUserHero(int heroType, const Ref<UserHero>& hero) const;
    void ProcessUserHero(int heroType, const Ref<UserHero>& hero);
    void SaveUserHeroes() const;

    SimpleObservable<HashSet<int>> newlyAddedHeroTypesObservable;
    HashSet<int> acknowledgedHeroesForHealing;
    /// The hired heroes that count for an achievement. None is ever removed.
    HashSet<int> unlockedActiveHeroes;
};

} // namespace Pellory

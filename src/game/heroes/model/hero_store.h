#pragma once

#include "app/stores/base_store.h"
#include "game/heroes/records/hero_timer.h"
#include "game/heroes/records/user_hero.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's heroes and their running timers, all by hero type.
class HeroStore : public BaseStore<HeroStore> {
public:
    /// In the data folder. It is rewritten after every change of a hero, and never read.
    static constexpr const char* LOCAL_USER_HEROES_PATH = "UserHeroes.bin";

    HeroStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Hears which heroes have just been hired, while the answer is being applied. The first heroes to arrive are no
    /// news.
    void ObserveNewlyAddedHeroTypes(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.Observe(callback);
    }
    void RemoveNewlyAddedHeroTypesObservation(const ObserverCallback<HashSet<int>>& callback) {
        newlyAddedHeroTypesObservable.RemoveObservation(callback);
    }

    /// Notes that the player has seen who needs healing at home, unless every healing slot is taken.
    void AcknowledgeHeroesForHealBadge();
    void UnacknowledgeHeroesForHealBadge();
    const HashSet<int>& AcknowledgedHeroesForHealing() const { return acknowledgedHeroesForHealing; }
    SimpleObservable<> acknowledgedHeroesForHealingObservable;

    /// Hired or not.
    ObservableDictionary<int, Ref<UserHero>> userHeroes;
    /// These two hold at most one.
    ObservableDictionary<int64_t, Ref<HeroTierTimer>> heroTierTimers;
    ObservableDictionary<int64_t, Ref<HeroRankTimer>> heroRankTimers;
    ObservableDictionary<int64_t, Ref<HeroHealingTimer>> heroHealingTimers;

private:
    /// These two are merges, in which null removes an entry.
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
    /// Only grows.
    HashSet<int> unlockedActiveHeroes;
};

} // namespace Pellory

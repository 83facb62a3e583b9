#pragma once

#include "app/stores/base_ally_store.h"
#include "foundation/singletons/derived_singleton.h"
#include "game/groups/records/ally.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The allies that the player offers, the sum of those they have hired, and others' while a screen asks for them.
class AllyStore : public DerivedSingleton<AllyStore, BaseAllyStore> {
public:
    AllyStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Null until they have arrived.
    Ref<AllyStatsInfo> GetAllyStatsInfo() const { return observableAllyStatsInfo.Val().As<AllyStatsInfo>(); }
    /// Null when it is not kept.
    Ref<Ally> GetAlly(int userId, int allyId) const;

    bool KeepOtherAllies() const { return keepOtherAllies; }
    /// False also empties `otherAllies`.
    void SetKeepOtherAllies(bool keep);

    /// By ally id.
    ObservableDictionary<int, Ref<Ally>> offeredAllies;
    ObservableDictionary<AllyKey, Ref<Ally>> otherAllies;

private:
    void OnAllyStatsInfoUpdate(const Ref<AllyStatsInfo>& stats) { observableAllyStatsInfo.SetVal(stats); }
    void OnOfferedAlliesUpdate(const std::vector<Ref<Ally>>& allies);
    void OnAlliesUpdate(const std::vector<Ref<Ally>>& allies);
    void OnAllyUpdate(const Ref<Ally>& ally);

    bool keepOtherAllies = false;
};

class AllyService {
public:
    /// The resource in which allies are priced and earn.
    static constexpr int ALLY_RESOURCE_TYPE = 2;

    /// How many the player has hired, and how many they may.
    static int GetAllyCount();
    static int GetAllySlots();
};

} // namespace Pellory

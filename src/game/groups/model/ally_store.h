#pragma once

#include "app/stores/base_ally_store.h"
#include "foundation/singletons/derived_singleton.h"
#include "game/groups/records/ally.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's own heroes whom other players can hire as allies, and the total bonuses of the allies that the player
/// has hired. The allies that other players offer are only kept while a screen needs them.
class AllyStore : public DerivedSingleton<AllyStore, BaseAllyStore> {
public:
    AllyStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Returns the total bonuses of the hired allies. Null until the server has sent them.
    Ref<AllyStatsInfo> GetAllyStatsInfo() const { return observableAllyStatsInfo.Val().As<AllyStatsInfo>(); }
    /// Returns the ally whom the player `userId` offers, or null if the store doesn't contain it.
    Ref<Ally> GetAlly(int userId, int allyId) const;

    bool KeepOtherAllies() const { return keepOtherAllies; }
    /// Sets whether the store keeps the allies that other players offer. If not, also clears `otherAllies`.
    void SetKeepOtherAllies(bool keep);

    /// The player's own heroes whom others can hire. The keys are hero types.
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
    /// The type of the resource that allies cost and earn.
    static constexpr int ALLY_RESOURCE_TYPE = 2;

    /// Returns how many allies the player has hired. `GetAllySlots` returns how many they can have.
    static int GetAllyCount();
    static int GetAllySlots();
};

} // namespace Pellory

#include "game/groups/model/ally_store.h"

#include "game/common/attributes/attribute_service.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/user_store.h"
#include "game/groups/ui/group_prerequisites.h"
#include "runtime/numeric.h"

namespace Pellory {

AllyStore::AllyStore() {
    storeTrx.AddAll(offeredAllies, otherAllies);
    AddResponseHook("ally_stats_info", {this, &AllyStore::OnAllyStatsInfoUpdate});
    // "user_allies" are the player's own heroes, whom others can hire.
    AddResponseHook("user_allies", {this, &AllyStore::OnOfferedAlliesUpdate});
    AddResponseHook("allies", {this, &AllyStore::OnAlliesUpdate});
    AddResponseHook("updated_ally", {this, &AllyStore::OnAllyUpdate});

    AddPrerequisiteGroup<AllyCountPrerequisiteGroupFactory>(observableAllyStatsInfo);
}

void AllyStore::OnGameStateUpdate(const GameState& gameState) {
    OnAllyStatsInfoUpdate(gameState.allyStatsInfo);
}

Ref<Ally> AllyStore::GetAlly(int userId, int allyId) const {
    return userId == UserStore::Instance().UserId() ? offeredAllies.Get(allyId) : otherAllies.Get({userId, allyId});
}

void AllyStore::SetKeepOtherAllies(bool keep) {
    keepOtherAllies = keep;
    if (!keep)
        otherAllies.Clear();
}

void AllyStore::OnOfferedAlliesUpdate(const std::vector<Ref<Ally>>& allies) {
    offeredAllies.Clear();
    OnAlliesUpdate(allies);
}

void AllyStore::OnAlliesUpdate(const std::vector<Ref<Ally>>& allies) {
    for (const Ref<Ally>& ally : allies)
        OnAllyUpdate(ally);
}

void AllyStore::OnAllyUpdate(const Ref<Ally>& ally) {
    if (!ally)
        return;
    // An ally's id is the hero's type, so it is only unique among the heroes of one player.
    if (AllyExtension::IsOfferedByMe(*ally))
        offeredAllies.Put(ally->allyId, ally);
    else if (keepOtherAllies) // These allies are only needed while the ally dialog is visible.
        otherAllies.Put(AllyExtension::GetKey(*ally), ally);
}

int AllyService::GetAllyCount() {
    const Ref<AllyStatsInfo> stats = AllyStore::Instance().GetAllyStatsInfo();
    return stats ? stats->count : 0;
}

int AllyService::GetAllySlots() {
    return SaturatingCast<int>(AttributeService::Query(PelloryAttributeGroups::ALLY_SLOTS));
}

} // namespace Pellory

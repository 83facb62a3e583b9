/*
 * Binds the definitions of reward dumps and their placed instances to their names in the data, and
 * turns the step in which rewards are dropped into a cost. As with jobs, an instance stores the id
 * of its definition, and `GetRewardDump` finds the definition in the tables.
 */
#include "game/realm/records/reward_dump.h"

#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void RewardDump::Describe(Fields<RewardDump>& fields) {
    // The reward type and id for the drop icon are separate from `reward_type` and `reward_id`, so
    // the icon can show something other than the reward that is dropped.
    fields.Add("id", &RewardDump::id)
        .Add("name", &RewardDump::name)
        .Add("description", &RewardDump::description)
        .Add("displayed_asset", &RewardDump::displayedAsset)
        .Add("displayed_preview_banner_asset", &RewardDump::displayedPreviewBannerAsset)
        .Add("displayed_result_banner_asset", &RewardDump::displayedResultBannerAsset)
        .Add("level", &RewardDump::level)
        .Add("scope", &RewardDump::scope)
        .Add("reward_type", &RewardDump::rewardType)
        .Add("reward_id", &RewardDump::rewardId)
        .Add("family_id", &RewardDump::familyId)
        .Add("capacity", &RewardDump::capacity)
        .Add("reward_drop_increment", &RewardDump::rewardDropIncrement)
        .Add("reward_drop_description", &RewardDump::rewardDropDescription)
        .Add("reward_drop_icon_reward_type", &RewardDump::rewardDropIconRewardType)
        .Add("reward_drop_icon_reward_id", &RewardDump::rewardDropIconRewardId)
        .Add("reward_descriptions", &RewardDump::rewardDescriptions);
}

Ref<Cost> RewardDumpExtension::GetDropIncrementAsCost(const RewardDump& dump) {
    // The cost uses the dump's own reward type and id, not those of the icon. Its amount is an
    // `int`, so an increment beyond that range is limited to the nearest `int` instead of wrapping
    // to a wrong, possibly negative, cost.
    return New<Cost>(dump.rewardType, dump.rewardId, SaturatingCast<int>(dump.rewardDropIncrement));
}

Ref<RewardDump> RewardDumpInstance::GetRewardDump() const {
    // Only the id ties the instance to its definition, so the result depends on the tables that
    // are loaded at the time of the call.
    return TechTreeStore::Tables().rewardDumps[rewardDumpId];
}

void RewardDumpInstance::Describe(Fields<RewardDumpInstance>& fields) {
    // Reward type, reward id, capacity and scope exist in the definition too. The instance has its
    // own values for them, so be clear about which of the two you read. Names, level and drop
    // increment are only in the definition.
    fields.Add("reward_dump_id", &RewardDumpInstance::rewardDumpId)
        .Add("instance_id", &RewardDumpInstance::instanceId)
        .Add("reward_type", &RewardDumpInstance::rewardType)
        .Add("reward_id", &RewardDumpInstance::rewardId)
        .Add("amount", &RewardDumpInstance::amount)
        .Add("capacity", &RewardDumpInstance::capacity)
        .Add("scope", &RewardDumpInstance::scope)
        .Add("scope_id", &RewardDumpInstance::scopeId)
        .Add("x", &RewardDumpInstance::x)
        .Add("y", &RewardDumpInstance::y)
        .Add("z", &RewardDumpInstance::z)
        .Add("grid_index", &RewardDumpInstance::gridIndex)
        .Add("state", &RewardDumpInstance::state)
        .Add("last_dumping_instance_id", &RewardDumpInstance::lastDumpingInstanceId)
        .Add("active", &RewardDumpInstance::active);
}

} // namespace Pellory

/*
 * Answers questions about rewards that are requirements from two sources. Names, icons, ranks and
 * caps come from the tables through `RequirementTechTreeUtils`, and the player's level comes from
 * `RequirementStore`. An id that the tables lack gives no detail, a default rank and a cap of 0.
 */
#include "game/research/model/requirement_reward_detail_factory.h"

#include "game/core/tables/tech_tree_view.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/user_requirement_extension.h"

namespace Pellory {

bool RequirementRewardDetailFactory::ShouldDisplayReward(int rewardId) const {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(rewardId);
    return IsActiveRow(requirement) && !requirement->invisible;
}

std::optional<Reward::Detail> RequirementRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(rewardId);
    if (!requirement)
        return std::nullopt;
    // The icon addresses are optional in `widgetData`. Without an entry, the address is an empty
    // string.
    return Reward::Detail{requirement->name, requirement->description,
                          requirement->widgetData.Get("main_icon_address").AsOrDefault<std::string>(),
                          requirement->widgetData.Get("sub_icon_address").AsOrDefault<std::string>()};
}

RewardSortKey RequirementRewardDetailFactory::GetSortKey(int rewardId) const {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(rewardId);
    // The first rank is the same for all requirements, so only the second one orders them among
    // themselves. An unknown id ranks like a requirement whose `sortRank` is 1.
    return {REQUIREMENT_SORT_RANK, requirement ? requirement->sortRank : DEFAULT_REQUIREMENT_SORT_RANK};
}

// The record of an expired requirement stays in the store with its old level, so the level alone
// isn't enough. A record of level 5 counts as 5 until it expires, then as 0.
int64_t RequirementRewardDetailFactory::GetOwnedAmount(int rewardId, int) const {
    const Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(rewardId);
    return userRequirement && UserRequirementExtension::NotExpired(*userRequirement) ? userRequirement->level : 0;
}

// The cap comes from the tables alone and doesn't depend on what the player holds.
int64_t RequirementRewardDetailFactory::GetOwnedCap(int rewardId, int) const {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(rewardId);
    return requirement ? requirement->maxLevel : 0;
}

Callback<> RequirementRewardDetailFactory::AddObservationOnAmountChange(int rewardId,
                                                                        const AmountObserver& callback) const {
    return ObserveAmount(RequirementStore::Instance().userRequirements, rewardId, &UserRequirement::level, callback);
}

} // namespace Pellory

/*
 * Binds the fields of gathering reports to their names in the data and works out what a march
 * brought back. The report names one gathered resource and its amount, while `rewards` lists the
 * loot as a whole. `ToReward` returns the first part and `DroppedRewards` the rest, so together
 * they split the loot for display without counting the gathered amount twice. Neither changes the
 * report.
 */
#include "game/realm/records/resource_gathering.h"

#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void LootDrop::Describe(Fields<LootDrop>& fields) {
    fields.Add("drop_type", &LootDrop::dropType).Add("drop_name", &LootDrop::dropName);
}

void ResourceGatheringLoot::Describe(Fields<ResourceGatheringLoot>& fields) {
    // The inherited fields have to be added explicitly, or the reward's own type, id and amount
    // would be missing from the description.
    fields.Inherit<Reward>()
        .Add("amount_not_collected", &ResourceGatheringLoot::amountNotCollected)
        .Add("drop_type", &ResourceGatheringLoot::dropType);
}

void ActivityHero::Describe(Fields<ActivityHero>& fields) {
    fields.Add("game_id", &ActivityHero::gameId)
        .Add("hero_type", &ActivityHero::heroType)
        .Add("hero_tier", &ActivityHero::heroTier)
        .Add("hero_rank", &ActivityHero::heroRank)
        .Add("level", &ActivityHero::level)
        .Add("experience_before", &ActivityHero::experienceBefore)
        .Add("experience_after", &ActivityHero::experienceAfter)
        .Add("active", &ActivityHero::active);
}

void ResourceGatheringHero::Describe(Fields<ResourceGatheringHero>& fields) {
    fields.Inherit<ActivityHero>().Add("gathering_instance_id", &ResourceGatheringHero::gatheringInstanceId);
}

bool ResourceGathering::IsSuccess() const {
    // The base class is named to call its version directly. An unqualified call would be virtual
    // and end up here again without end.
    return ActivityModel::IsSuccess() || result == ActivityModelResult::RECALL || result == ActivityModelResult::CANCEL;
}

Ref<Reward> ResourceGathering::ToReward() const {
    return New<Reward>(rewardType, rewardId, amountGathered);
}

std::vector<Ref<ResourceGatheringLoot>> ResourceGathering::DroppedRewards() const {
    // "Dropped" means that the hero found this loot in addition to the gathered amount.
    std::vector<Ref<ResourceGatheringLoot>> extraLoot;
    // `rewards` also contains the gathered amount. This subtracts it from the entries for the gathered resource, one
    // after the other.
    int64_t remainingGathered = amountGathered;
    // If 100 were gathered and the matching entries are 60 and 70, the first is used up and leaves
    // 40. The second exceeds that by 30, which becomes extra loot. From then on, nothing remains
    // to subtract, and further matching entries count in full.
    for (const Ref<ResourceGatheringLoot>& loot : rewards) {
        if (loot->rewardType != rewardType || loot->rewardId != rewardId) {
            // Other resources can't be part of the gathered amount. The entry itself is passed on,
            // not a copy, so callers share it with the report.
            extraLoot.push_back(loot);
            continue;
        }
        if (loot->amount > remainingGathered) {
            // The surplus goes into a new object because the entry still belongs to `rewards`.
            // Reducing its amount in place would make a second call return less.
            const auto remainder = New<ResourceGatheringLoot>(rewardType, rewardId, loot->amount - remainingGathered);
            remainder->amountNotCollected = loot->amountNotCollected;
            extraLoot.push_back(remainder);
        }
        // Stopping at 0 matters: a negative rest would make the next matching entry look larger
        // than it is. The type is given because `std::max` can't deduce it from an `int64_t` and
        // an `int`.
        remainingGathered = std::max<int64_t>(remainingGathered - loot->amount, 0);
    }
    return extraLoot;
}

void ResourceGathering::Describe(Fields<ResourceGathering>& fields) {
    fields.Inherit<ActivityModel>()
        .Add("instance_id", &ResourceGathering::instanceId)
        .Add("res_node_id", &ResourceGathering::resNodeId)
        .Add("owner_name", &ResourceGathering::ownerName)
        .Add("owner_group_name", &ResourceGathering::ownerGroupName)
        .Add("reward_type", &ResourceGathering::rewardType)
        .Add("reward_id", &ResourceGathering::rewardId)
        .Add("x", &ResourceGathering::x)
        .Add("y", &ResourceGathering::y)
        .Add("z", &ResourceGathering::z)
        .Add("result_gathering_instance_id", &ResourceGathering::resultGatheringInstanceId)
        .Add("original_amount", &ResourceGathering::originalAmount)
        .Add("amount_gathered", &ResourceGathering::amountGathered)
        .Add("gathering_rate", &ResourceGathering::gatheringRate)
        .Add("end_time", &ResourceGathering::endTime)
        .Add("last_combat_instance_id", &ResourceGathering::lastCombatInstanceId)
        .Add("last_update_time", &ResourceGathering::lastUpdateTime)
        .Add("resolved", &ResourceGathering::resolved)
        .Add("collected", &ResourceGathering::collected)
        .Add<WithoutNulls>("heroes", &ResourceGathering::heroes)
        .Add("rewards", &ResourceGathering::rewards)
        .Add("viewed", &ResourceGathering::viewed);
}

void ResourceGatheringsPacket::Describe(Fields<ResourceGatheringsPacket>& fields) {
    fields.Add("resource_gatherings", &ResourceGatheringsPacket::resourceGatherings);
}

} // namespace Pellory

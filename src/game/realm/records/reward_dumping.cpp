/*
 * Works out the state of a march to a fund from the fields of its report, and binds those fields
 * to the keys of the serialized data. The end time is kept as Unix seconds. `EndTime` converts it,
 * and `IsEnded` compares the result with the server time from `TimeSyncStore`, so a report can
 * turn from running to ended without any new data.
 */
#include "game/realm/records/reward_dumping.h"

#include "game/core/stores/time_sync_store.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

void RewardDumpingHero::Describe(Fields<RewardDumpingHero>& fields) {
    fields.Inherit<ActivityHero>().Add("dumping_instance_id", &RewardDumpingHero::dumpingInstanceId);
}

std::optional<DateTime> RewardDumping::EndTime() const {
    return endTime ? std::optional(DateTime::FromUnixSeconds(*endTime)) : std::nullopt;
}

// A report without an end time counts as ended only once `completed` is set. `endTime` must be
// tested before the dereference, because `EndTime` returns null without it. The end itself is
// included: with an end time of 1000, the march has ended at server time 1000.
bool RewardDumping::IsEnded() const {
    return completed || (endTime && *EndTime() <= TimeSyncStore::Instance().CurrentServerTime());
}

bool RewardDumping::IsSuccess() const {
    return ActivityModel::IsSuccess() || result == ActivityModelResult::RECALL;
}

std::string RewardDumping::ToString() const {
    return Format("({0}, {1}, {2}, {3}, {4}, {5})", instanceId, ownerName, rewardType, rewardId, completed, result);
}

void RewardDumping::Describe(Fields<RewardDumping>& fields) {
    fields.Inherit<ActivityModel>()
        .Add("instance_id", &RewardDumping::instanceId)
        .Add("owner_id", &RewardDumping::ownerId)
        .Add("owner_name", &RewardDumping::ownerName)
        .Add("owner_group_id", &RewardDumping::ownerGroupId)
        .Add("owner_group_name", &RewardDumping::ownerGroupName)
        .Add("x", &RewardDumping::x)
        .Add("y", &RewardDumping::y)
        .Add("reward_dump_id", &RewardDumping::rewardDumpId)
        .Add("original_amount", &RewardDumping::originalAmount)
        .Add("amount_sent", &RewardDumping::amountSent)
        .Add("amount_dumped", &RewardDumping::amountDumped)
        .Add("amount_returned", &RewardDumping::amountReturned)
        .Add("reward_type", &RewardDumping::rewardType)
        .Add("reward_id", &RewardDumping::rewardId)
        .Add("result_dumping_instance_id", &RewardDumping::resultDumpingInstanceId)
        .Add("start_time", &RewardDumping::startTime)
        .Add("end_time", &RewardDumping::endTime)
        .Add("last_update_time", &RewardDumping::lastUpdateTime)
        .Add("collected", &RewardDumping::collected)
        .Add("rewards", &RewardDumping::rewards)
        .Add("viewed", &RewardDumping::viewed);
}

void RewardDumpingsPacket::Describe(Fields<RewardDumpingsPacket>& fields) {
    fields.Add("reward_dumpings", &RewardDumpingsPacket::rewardDumpings);
}

} // namespace Pellory

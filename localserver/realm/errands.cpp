#include "localserver/realm/errands.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/world.h"
#include "localserver/realm/activities.h"
#include "localserver/realm/visits.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int secondsOfGiving = 6;
constexpr float percentBase = 10000;

Reward GiftFor(const Value& fund) {
    return {fund.Get("reward_type").As<RewardType>(), fund.Get("reward_id").As<int>(),
            fund.Get("reward_drop_increment").As<int64_t>()};
}

ValueDictionary Begin(const Player& owner, const ValueDictionary& march, const ValueDictionary& site, ActivityType type,
                      int seconds) {
    const ValueDictionary activity = AddActivity(owner, march, site, type);
    StartActivity(owner, march, activity, seconds);
    return activity;
}

} // namespace

void TakeJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job) {
    const float perMinute = DefinitionOf(job).Get("gathering_rate_per_min").As<float>() *
                            (1 + Attribute(owner, "gathering_rate") / percentBase);
    const int seconds = std::max(1, static_cast<int>(job.At("size").As<float>() * 60 / perMinute));
    const ValueDictionary work = Begin(owner, march, job, ActivityType::Gathering, seconds);
    work["size"] = 0;
    CopyOwner(march, job);
    job["components"] = march.At("components").As<ValueList>().Clone();
}

void EndJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& work,
            const ValueDictionary& job) {
    const auto start = work.At("start_time").As<int64_t>(), end = work.At("end_time").As<int64_t>();
    const auto size = job.At("size").As<int64_t>();
    const int64_t earned = size * (owner.Now() - start) / (end - start);
    const Value& definition = DefinitionOf(job);
    const Reward pay{definition.Get("reward_type").As<RewardType>(), definition.Get("reward_id").As<int>(), earned};
    if (earned > 0) {
        AddLoot(owner, march, pay);
        ReportGathering(owner, march, work, job, pay, earned < size ? Lesson() : Learn(owner, march, definition));
    }
    for (const char* key : ownerKeys)
        job[key] = nullptr;
    job["components"] = ValueList();
    job["size"] = size - earned;
    if (earned >= size)
        UseUp(owner.state, job);
}

void MissJob(const Player& owner, const ValueDictionary& march, const ValueDictionary& job) {
    const ValueDictionary visit = job.Clone();
    visit["object_id"] = owner.state.NextId(activitiesKind);
    visit["start_time"] = owner.Now();
    visit["end_time"] = owner.Now();
    CopyOwner(march, visit);
    const Value& definition = DefinitionOf(job);
    const Reward nothing{definition.Get("reward_type").As<RewardType>(), definition.Get("reward_id").As<int>(), 0};
    ReportGathering(owner, march, visit, job, nothing, {});
}

void HandGiftOver(const Player& owner, const ValueDictionary& march, const ValueDictionary& visit,
                  const ValueDictionary& fund) {
    const Value& definition = DefinitionOf(fund);
    for (const Reward& thanks : RewardsOf(definition))
        AddLoot(owner, march, thanks);
    ReportDumping(owner, visit, fund, GiftFor(definition), RewardsOf(definition));
    const int64_t left = fund.At("size").As<int64_t>() - GiftFor(definition).amount;
    fund["size"] = std::max<int64_t>(left, 0);
    if (left <= 0)
        UseUp(owner.state, fund);
}

void PayGift(const Call& call, const Player& player, const ValueDictionary& fund) {
    const Reward gift = GiftFor(DefinitionOf(fund));
    const Value offered =
        call.Parsed<ValueDictionary>("costs").Get(ToText(static_cast<int>(gift.type))).Get(ToText(gift.id));
    if (offered != Value(gift.amount))
        throw Refusal("You can't give this here any more. Restart the game to see what you can give instead.");
    Charge(player, gift);
}

void BringGift(const Player& owner, const ValueDictionary& march, const ValueDictionary& fund) {
    Begin(owner, march, fund, ActivityType::Dumping, secondsOfGiving);
}

void TakeGiftBack(const Player& owner, const ValueDictionary& march) {
    const auto fundId = static_cast<int>(DetailOf(march, Detail::TargetGroupId).value());
    Grant(owner, GiftFor(World::RequireRow("reward_dumps", fundId)));
}

} // namespace LocalServer

/*
 * Carries out the errands of marches and keeps the remaining amount of each job or fund in its
 * "size". TakeJob plans an activity long enough to earn all the pay, and EndJob pays the share for
 * the time that has passed. For gifts, PayGift charges the player, BringGift starts a short
 * activity, and HandGiftOver collects the thanks and lowers what the fund still accepts. Used-up
 * jobs and funds are removed.
 */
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
constexpr float basisPointsPerWhole = 10000;

// Expects the definition of a fund, not the fund's own record. Charging, handing over and
// refunding all get the gift from here, so their amounts agree.
Reward GiftFor(const Value& fund) {
    return {fund.Get("reward_type").As<RewardType>(), fund.Get("reward_id").As<int>(),
            fund.Get("reward_drop_increment").As<int64_t>()};
}

DictionaryRef BeginActivity(const Player& owner, const DictionaryRef& march, const DictionaryRef& site,
                            ActivityType type, int seconds) {
    const DictionaryRef activity = AddActivity(owner, march, site, type);
    StartActivity(owner, march, activity, seconds);
    return activity;
}

} // namespace

void TakeJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& job) {
    // With a rate of 60 and an attribute of 5000, the pay per minute is 60 * 1.5 = 90. A job with
    // 300 left then takes 300 * 60 / 90 = 200 seconds.
    const float payPerMinute = DefinitionOf(job).Get("gathering_rate_per_min").As<float>() *
                               (1 + Attribute(owner, "gathering_rate") / basisPointsPerWhole);
    const auto availablePay = job.At("size").As<float>();
    // The cast drops fractions, so a tiny job could get 0 seconds. The minimum of 1 matters
    // because EndJob divides by the duration.
    const int seconds = std::max(1, static_cast<int>(availablePay * 60 / payPerMinute));
    const DictionaryRef activity = BeginActivity(owner, march, job, ActivityType::Gathering, seconds);
    activity["size"] = 0; // What will be left of the pay at the end.
    // The job now shows whose hero works there. The hero is one of the march's components.
    CopyOwner(march, job);
    job["components"] = march.At("components").As<ListRef>().Clone();
}

void EndJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, const DictionaryRef& job) {
    const auto start = activity.At("start_time").As<int64_t>(), end = activity.At("end_time").As<int64_t>();
    // The share below is multiplied before it is divided, since integer division would otherwise
    // drop it. After 50 of 200 seconds, a job with 300 left pays 300 * 50 / 200 = 75 and keeps
    // 225.
    const auto availablePay = job.At("size").As<int64_t>();
    // The march earns the pay bit by bit, and may have left early.
    const int64_t earnedPay = availablePay * (owner.Now() - start) / (end - start);
    const Value& definition = DefinitionOf(job);
    const Reward pay{definition.Get("reward_type").As<RewardType>(), definition.Get("reward_id").As<int>(), earnedPay};
    if (earnedPay > 0) {
        AddLoot(owner, march, pay);
        // Only a march that takes all the remaining pay gains experience.
        const bool isJobDone = earnedPay >= availablePay;
        const ExperienceGain experience = isJobDone ? GainExperience(owner, march, definition) : ExperienceGain();
        ReportJob(owner, march, activity, job, pay, experience);
    }
    // The job no longer shows whose hero worked there.
    for (const char* key : ownerKeys)
        job[key] = nullptr;
    job["components"] = ListRef();
    job["size"] = availablePay - earnedPay;
    if (earnedPay >= availablePay)
        RemoveUsedUpSite(owner.state, job);
}

void ReportMissedJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& job) {
    // The report needs the record of an activity, but the march hasn't begun one here.
    const DictionaryRef missedActivity = job.Clone();
    // A new id keeps this report from sharing the job's own id, under which several missed marches
    // would overwrite each other's reports.
    missedActivity["object_id"] = owner.state.NextNumber(activitiesKind);
    missedActivity["start_time"] = owner.Now();
    missedActivity["end_time"] = owner.Now();
    // Replaces the owner copied from the job, who may be another player already working there.
    CopyOwner(march, missedActivity);
    const Value& definition = DefinitionOf(job);
    const Reward nothing{definition.Get("reward_type").As<RewardType>(), definition.Get("reward_id").As<int>(), 0};
    ReportJob(owner, march, missedActivity, job, nothing, /*experience=*/{});
}

void HandGiftOver(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity,
                  const DictionaryRef& fund) {
    const Value& definition = DefinitionOf(fund);
    for (const Reward& thanks : RewardsOf(definition))
        AddLoot(owner, march, thanks);
    ReportGift(owner, activity, fund, GiftFor(definition), RewardsOf(definition));
    // With 30 left and a gift of 50, this is -20, so the fund's size becomes 0 and the fund is
    // removed.
    const int64_t remainingCapacity = fund.At("size").As<int64_t>() - GiftFor(definition).amount;
    fund["size"] = std::max<int64_t>(remainingCapacity, 0);
    if (remainingCapacity <= 0)
        RemoveUsedUpSite(owner.state, fund);
}

void PayGift(const Call& call, const Player& player, const DictionaryRef& fund) {
    const Reward gift = GiftFor(DefinitionOf(fund));
    const Value offered =
        call.Parsed<DictionaryRef>("costs").Get(ToText(static_cast<int>(gift.type))).Get(ToText(gift.id));
    // The amount must match exactly, so a larger offer is refused too. This happens before the
    // charge, so a refused player loses nothing.
    if (offered != Value(gift.amount))
        throw Refusal("You can't give this here any more. Restart the game to see what you can give instead.");
    Charge(player, gift);
}

void BringGift(const Player& owner, const DictionaryRef& march, const DictionaryRef& fund) {
    BeginActivity(owner, march, fund, ActivityType::Dumping, secondsOfGiving);
}

void RefundGift(const Player& owner, const DictionaryRef& march) {
    // Gets the definition through the march instead of the fund, which may be gone. The march must
    // still have its target's definition id.
    const auto fundId = static_cast<int>(DefinitionIdOfTarget(march).value());
    Grant(owner, GiftFor(World::RequireRow("reward_dumps", fundId)));
}

} // namespace LocalServer

/*
 * Builds the reports about jobs and gifts, stores them in the player's data and answers the
 * client's calls about them. ReportJob and ReportGift both let NewReport fill the common members,
 * add their own, and pass the result to SaveReport. That function makes room, stores the report
 * under its instance id and sends a notice with the same id, by which the client can fetch the
 * report and mark it as viewed. Both report functions read the "size" of the job or fund, so
 * callers must lower it only afterwards.
 */
#include "localserver/realm/errand_reports.h"

#include "localserver/chat/notices.h"
#include "localserver/core/feature.h"
#include "localserver/realm/marches.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

// Each key names both the member of the player's data that holds the reports and the member of the
// answer that returns them.
constexpr const char* gatheringsKey = "resource_gatherings";
constexpr const char* dumpingsKey = "reward_dumpings";

enum class Result { Normal = 1, Recall = 5, TooLate = 11 };

// Takes the first entry in the dictionary's order as the oldest. The dictionary must not be empty,
// because its first entry is read without a check.
void RemoveOldest(const DictionaryRef& reports) {
    reports.Remove(reports.begin()->key);
}

// Makes room before it adds the report, so at most `noticesKept` reports remain. A report whose id
// is already in use replaces the one stored under it.
void SaveReport(const Player& owner, const char* reportsKey, const DictionaryRef& report, NoticeType type,
                const char* idKeyInNotice) {
    const DictionaryRef reports = owner.Rows(reportsKey);
    // Players open a report from its notice. So no more reports are needed than there can be notices in one category.
    while (static_cast<int>(reports.Count()) >= noticesKept)
        RemoveOldest(reports);
    report["row_version"] = 0;
    reports[report.At("instance_id").ToString()] = report;
    Notify(owner, type, {{idKeyInNotice, report.At("instance_id")}});
}

ListRef ListOf(const std::vector<Reward>& rewards) {
    const ListRef list;
    for (const Reward& reward : rewards)
        list.Add(reward.Write());
    return list;
}

DictionaryRef NewReport(const Player& owner, const DictionaryRef& activity, const Reward& reward) {
    // The activity's "end_time" is the planned end, while the report gets the current time as its
    // end. With a planned end of 1000, leaving at 900 gives Recall, and ending at 1000 gives
    // Normal.
    const bool hasLeftEarly = activity.At("end_time").As<int64_t>() > owner.Now();
    return {{"instance_id", activity.At("object_id")},
            {"owner_id", owner.Id()},
            {"owner_name", activity.Get("owner_username")},
            {"owner_group_id", activity.Get("owner_group_id")},
            {"owner_group_name", activity.Get("owner_group_name")},
            {"x", activity.At("x")},
            {"y", activity.At("y")},
            {"z", activity.At("z")},
            {"reward_type", reward.type},
            {"reward_id", reward.id},
            {"start_time", activity.At("start_time")},
            {"end_time", owner.Now()},
            {"last_update_time", owner.Now()},
            {"result", hasLeftEarly ? Result::Recall : Result::Normal},
            {"completed", true},
            {"collected", true},
            {"viewed", false}};
}

PlayerHandler HandlerForReports(const char* reportsKey) {
    return [reportsKey](Call& call, const Player& player) {
        const DictionaryRef found;
        // Each requested id gets an entry in the answer, even if SaveReport has removed its report
        // in the meantime.
        for (const int64_t id : call.Longs("instance_ids"))
            found[ToText(id)] = player.Row(reportsKey, id);
        call.answer[reportsKey] = found;
    };
}

PlayerHandler HandlerToMarkAsViewed(const char* reportsKey) {
    return [reportsKey](Call& call, const Player& player) {
        // Does nothing if the server has already removed the report. The client may still show it.
        if (const Value& report = player.Row(reportsKey, call.Long("instance_id")); report.IsDictionary())
            report.AsDictionary()["viewed"] = true;
    };
}

const Feature feature([](Game& game) {
    for (const char* member : {gatheringsKey, dumpingsKey})
        game.AddMember({.key = member, .isSentByRow = true, .isInGameState = false});
    game.AddCall("game/world/get_resource_gatherings", HandlerForReports(gatheringsKey));
    game.AddCall("game/world/get_reward_dumpings", HandlerForReports(dumpingsKey));
    game.AddCall("game/combat/view_gathering_result", HandlerToMarkAsViewed(gatheringsKey));
    game.AddCall("game/combat/view_dumping_result", HandlerToMarkAsViewed(dumpingsKey));
});

} // namespace

void ReportJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, const DictionaryRef& job,
               const Reward& pay, const ExperienceGain& experience) {
    const DictionaryRef hero = HeroOf(owner, march);
    // EndJob passes an empty ExperienceGain unless the job is used up, so both values are 0 for a
    // hero who leaves early.
    const DictionaryRef worker{{"gathering_instance_id", activity.At("object_id")},
                               {"experience_before", experience.before},
                               {"experience_after", experience.after},
                               {"active", true}};
    for (const char* key : {"hero_type", "hero_tier", "hero_rank", "level"})
        worker[key] = hero.At(key);
    const DictionaryRef report = NewReport(owner, activity, pay);
    report["res_node_id"] = DefinitionIdOf(job);
    report["original_amount"] = job.At("size");
    report["amount_gathered"] = pay.amount;
    report["resolved"] = true;
    // A hero who leaves a job without any pay gets no report, so this one is about a job that was gone or taken.
    if (pay.amount == 0)
        report["result"] = Result::TooLate;
    report["heroes"] = DictionaryRef{{hero.At("hero_type").ToString(), worker}};
    report["rewards"] = ListOf({pay});
    SaveReport(owner, gatheringsKey, report, NoticeType::Gathering, /*idKeyInNotice=*/"gathering_instance_id");
}

void ReportGift(const Player& owner, const DictionaryRef& activity, const DictionaryRef& fund, const Reward& gift,
                const std::vector<Reward>& thanks) {
    // The common members describe the gift, and the thanks appear only under "rewards". If the
    // fund had 30 left and the gift is 50, "original_amount" is 30 and "amount_dumped" is 50.
    const DictionaryRef report = NewReport(owner, activity, gift);
    report["reward_dump_id"] = DefinitionIdOf(fund);
    report["original_amount"] = fund.At("size"); // What the fund still accepted before this gift.
    // A fund always takes the whole gift, even if it is larger than this amount.
    report["amount_sent"] = gift.amount;
    report["amount_dumped"] = gift.amount;
    report["rewards"] = ListOf(thanks);
    SaveReport(owner, dumpingsKey, report, NoticeType::Dumping, /*idKeyInNotice=*/"dumping_instance_id");
}

} // namespace LocalServer

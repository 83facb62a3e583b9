/*
 * Drives the list of reports, the report of one drama and the view of its rounds as a player
 * would, and checks the texts and the calls to the server. Most tests start from one report in
 * JSON, which is parsed afresh and changed for the case at hand. Notices make rows in the list,
 * and the data for a row comes either from the store or from an answer that the test gives to a
 * call. Each opened view replaces the model from which later values are read, so a view must be
 * opened before a value is asked for. The last test also checks the arithmetic of reward tiers
 * without a screen.
 */
#include "game/chat/model/notice_store.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "runtime/fields.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using Texts = EncounterReportUIUtility;

constexpr const char* list = "Realm/ReportListDialog";
constexpr const char* detail = "Realm/EncounterReportDialog";
constexpr const char* rounds = "Realm/RoundBreakdownDialog";

constexpr const char* reportsCall = "game/encounter/get_encounter_reports";
constexpr const char* viewedCall = "game/encounter/mark_user_encounters_as_viewed";

/// The player's Mabel and a crewmate's Otto fight against a stranger's Juniper. There are two rounds, and the stranger
/// acts in the second one.
constexpr const char* drama = R"({
    "instance_id": 7, "conflict_type": 0, "site_type": 1, "x": 12, "y": 40, "end_time": 1000, "result": 1, "attacker_victory": true,
    "attacker_id": 1, "attacker_name": "Tester", "defender_id": 9, "defender_name": "<b>Ha{0}zel",
    "encounter_participants": {"9": null,
      "10": {"id": 10, "owner_id": 1, "owner_name": "Tester", "side": 0, "encounter_heroes": {"8": null,
        "1": {"id": 1, "participant_id": 10, "hero_type": 1, "hero_tier": 1, "hero_level": 1, "hero_health": 100,
              "hero_stats": {"max_health": {"value": 200}}}}},
      "11": {"id": 11, "owner_id": 2, "owner_name": "Mate", "side": 0, "encounter_heroes": {
        "2": {"id": 2, "participant_id": 11, "hero_type": 2, "hero_tier": 1, "hero_level": 1, "hero_health": 50,
              "hero_stats": {"max_health": {"value": 100}}}}},
      "20": {"id": 20, "owner_id": 9, "owner_name": "<b>Ha{0}zel", "side": 1, "encounter_heroes": {
        "3": {"id": 3, "participant_id": 20, "hero_type": 3, "hero_tier": 1, "hero_level": 1, "hero_health": 30,
              "hero_stats": {"max_health": {"value": 60}}}}}},
    "encounter_turns": [
      {"acting_participant_id": 10, "target_participant_id": 20, "acting_hero_stat": "wits", "target_hero_stat": "luck"},
      {"turn_index": 1, "acting_participant_id": 20, "target_participant_id": 10, "acting_hero_stat": "charm", "target_hero_stat": "style"}],
    "encounter_turn_heroes": {
      "0": {"10": [{"hero_id": 1, "hero_stat": "wits", "hero_attack_rating": 60, "hero_health_loss": 20}],
            "20": [{"hero_id": 3, "hero_stat": "luck", "hero_attack_rating": 40, "hero_health_loss": 10}]},
      "1": {"10": [{"hero_id": 1, "hero_stat": "style", "hero_attack_rating": 90, "hero_health_loss": 0}, {"hero_id": 99}],
            "20": [{"hero_id": 3, "hero_stat": "charm", "hero_attack_rating": 10, "hero_health_loss": 25}]}},
    "encounter_turn_contributions": {"0": {"20": {"3": [{"hero_id": 3, "math_type": 1, "value": 0.25}]}}},
    "encounter_loot": [{"reward_type": 2, "reward_id": 1, "amount": 30, "owner_id": 1},
                       {"reward_type": 2, "reward_id": 2, "amount": -5, "owner_id": 1},
                       {"reward_type": 11, "reward_id": 2, "amount": -3, "owner_id": 1}]})";

// The fixture keeps the model of the view opened last. A test can therefore read values by key
// with Shown, and look for visible texts through the player, but both concern whatever was opened
// most recently.
class ReportScreens : public WithInterface<RealmTest> {
protected:
    using Notices = std::vector<std::pair<NoticeType, DictionaryRef>>;

    /// Makes the client receive these notices. The first one is the oldest.
    void SendNotices(const Notices& notices) {
        // Ids come from the position in the list: the first notice gets id 1 and timestamp 101,
        // the second id 2 and timestamp 102. The last one is therefore the newest, and its id
        // equals the number of notices. Tests rely on this when they check the last viewed id.
        const ListRef noticeRecords;
        for (const auto& [type, data] : notices) {
            const int id = noticeRecords.Count() + 1;
            noticeRecords.Add(DictionaryRef{{"id", id},
                                            {"type", type},
                                            {"category", NoticeCategory::COMBAT},
                                            {"timestamp", 100 + id},
                                            {"data", data}});
        }
        Receive(DictionaryRef{{"notices_map", DictionaryRef{{"1", noticeRecords}}}});
    }

    // Parses the JSON again on each call, so a change made for one case can't leak into the next.
    // The change is optional, and runs before the report is handed out.
    static Ref<EncounterReport> Report(const std::function<void(EncounterReport&)>& change = {}) {
        const auto report = FromJson<Ref<EncounterReport>>(drama);
        if (change)
            change(*report);
        return report;
    }

    void Open(const char* view, const ListRef& args = {}) {
        // Replaces the model of the view opened before, so Shown reads from the new view from here
        // on.
        model = Present({view, "dialog"}, args)->GetComponent<WidgetModel>();
    }
    Value Shown(std::string_view key) {
        // Lets frames pass first, so that data received just before has reached the model when the
        // key is read.
        RunFrames();
        return model->Item(key);
    }
    /// Opens the screen of a report, and returns its caption.
    std::string OpenAndReadCaption(const Ref<EncounterReport>& report) {
        // The report is the only argument of this view. It is passed directly, so it needn't be in
        // the store.
        Open(detail, {report});
        return Shown("result_cap_txt").ToString();
    }

    // Set by Open. Shown uses it without a check, so a test must call Open first.
    Handle<WidgetModel> model;
};

// There are 54 notices: 51 of combat and one each of gathering, dumping and scouting. The count of
// combat notices is one more than fits into a request for 50 reports, so it takes two requests.
TEST_F(ReportScreens, TheListAsksForWhatItLacksInBatchesAndCountsEveryNoticeAsSeen) {
    Open(list);
    EXPECT_TRUE(player.Sees("No reports yet. Send a Razeze out into the city!"));
    CloseAllViews();

    Notices notices(51, {NoticeType::COMBAT, {}});
    // The 51 copies start with the same empty data. Each needs its own id here, or the list would
    // have nothing to ask for.
    for (int id = 1; id <= 51; ++id)
        notices[id - 1].second = {{"combat_instance_id", id}};
    notices.push_back({NoticeType::GATHERING, {{"gathering_instance_id", 4}}});
    notices.push_back({NoticeType::DUMPING, {{"dumping_instance_id", 5}}});
    notices.push_back({NoticeType::SCOUT, {}});
    SendNotices(notices);
    Open(list);
    // The newest notice is the scout's with id 54. It gets no row, but still counts as seen.
    EXPECT_EQ(TakeCall("game/message/set_notices_last_viewed_id/").Field("last_viewed_id"), "54");
    // The newest reports are asked for first. The first request takes the ids 51 down to 2, which
    // leaves only id 1, the oldest, for the second.
    EXPECT_EQ(TakeCall(reportsCall).Field("limit"), "50");
    EXPECT_EQ(TakeCall(reportsCall).Field("encounter_ids"), "1");
    EXPECT_EQ(TakeCall("game/world/get_resource_gatherings").Field("instance_ids"), "4");
    // 51 combats, one gathering and one dumping make 53 rows. The scout notice adds none.
    EXPECT_EQ(Shown("reports").AsList().Count(), 53);
    // A row without data leads nowhere, so the tap must leave the player in the list.
    player.Tap("Loading report...");
    EXPECT_TRUE(player.SeesView(list));

    // The client receives the data of two reports, but can't show them yet. In one, the hero is still working at the
    // job. The other is about a fund that isn't in the tables. So the list still says that both are loading.
    const SentCall dumpings = TakeCall("game/world/get_reward_dumpings");
    Receive(R"({"resource_gatherings": {"4": {"instance_id": 4, "res_node_id": 1}}})");
    dumpings.Answer(R"({"reward_dumpings": {"5": {"instance_id": 5, "reward_dump_id": 777, "completed": true}}})");
    // The newest notice comes first and the scout has no row, so row 0 is the dumping and row 1
    // the gathering.
    EXPECT_EQ(Shown("reports").AsList()[0].Get("report_title"), "Loading report...");
    EXPECT_EQ(Shown("reports").AsList()[1].Get("report_title"), "Loading report...");
    Receive(
        R"({"resource_gatherings": {"4": {"instance_id": 4, "res_node_id": 1, "resolved": true, "last_update_time": 2}}})");
    EXPECT_EQ(Shown("reports").AsList()[1].Get("report_title"), "Serving was a fail!");
}

// Three outcomes must look different: a refused request can be tried again, a report missing from
// a successful answer is gone for good, and a gathering that isn't resolved is still loading.
TEST_F(ReportScreens, ARowSaysWhetherItsReportCanStillCome) {
    constexpr const char* gatheringsCall = "game/world/get_resource_gatherings";
    SendNotices(
        {{NoticeType::COMBAT, {{"combat_instance_id", 7}}}, {NoticeType::GATHERING, {{"gathering_instance_id", 4}}}});
    Open(list);
    // This record lacks "resolved", so the gathering goes on and its row must keep saying that it
    // loads.
    TakeCall(gatheringsCall).Answer(R"({"resource_gatherings": {"4": {"instance_id": 4, "res_node_id": 1}}})");
    TakeCall(reportsCall).Refuse("Busy");
    player.Settle();
    EXPECT_FALSE(player.Sees("Loading report..."));
    // The tap on the failed row asks the server again. Both calls go out once more, also the one
    // for the gathering, whose data has arrived but isn't final.
    player.Tap("This report couldn't be loaded.");
    TakeCall(gatheringsCall).Answer();
    // The request succeeds but report 7 isn't in the answer. This is how the client learns that
    // the report has been deleted, as opposed to a refusal, which says nothing about it.
    TakeCall(reportsCall).Answer(R"({"encounter_reports": []})");
    player.WaitFor("This report has been deleted.");
    EXPECT_TRUE(player.Sees("Loading report...")) << "of a gathering that goes on";
}

TEST_F(ReportScreens, ARowSaysHowItWentAndLeadsToItsReport) {
    using Result = EncounterReport::Result;
    // One row of the list: the change that is made to the common report, and the two texts that
    // must come out of it.
    struct Case {
        const char *title, *subtitle;
        std::function<void(EncounterReport&)> change;
    };
    // Makes the player the defender. The ids and names must be swapped together with the sides of
    // the participants, or the report would contradict itself. The victory stays with the
    // attacker, so the player has now lost.
    const auto swapSides = [](EncounterReport& report) {
        std::swap(report.attackerId, report.defenderId);
        std::swap(report.attackerName, report.defenderName);
        // Side 0 becomes 1 and side 1 becomes 0. The loop uses each participant without a null
        // check, so it relies on parsing to leave out the null entry "9".
        for (const auto& [id, participant] : report.encounterParticipants)
            participant->side = EncounterParticipantSide(1 - static_cast<int>(participant->side));
    };
    // The stranger's name contains a tag and a format placeholder. It must come out unchanged in
    // titles and subtitles, so the text code may neither interpret the tag nor fill the
    // placeholder. The subtitle names the stranger on whichever side the player is.
    const std::vector<Case> cases{
        {"You caused drama and won!", "with <b>Ha{0}zel", [](EncounterReport&) {}},
        {"You were in drama and lost!", "with <b>Ha{0}zel", swapSides},
        {"You caused crew drama and lost!", "with <b>Ha{0}zel",
         [](EncounterReport& report) { report.isRally = true, report.attackerVictory = false; }},
        {"<b>Ha{0}zel chickened out on drama!", "with <b>Ha{0}zel",
         [&](EncounterReport& report) { swapSides(report), report.result = Result::VpWithdraw; }},
        {"Drama did not go through!", "with <b>Ha{0}zel",
         [](EncounterReport& report) { report.result = Result::VpShield; }},
        {"You chickened out on collaboration!", "with <b>Ha{0}zel",
         [](EncounterReport& report) {
             // The conflict type stays as it is in the common report, so the title can speak of
             // collaboration only because of the result or the PVE defender.
             report.result = Result::PveWithdraw, report.defenderType = EncounterParticipantType::PVE;
         }},
        {"Collaboration was a success!", "with <b>Ha{0}zel", [](EncounterReport& report) {
             // The attacker's victory is left at true, which makes this one a success.
             report.conflictType = ConflictType::COLLABORATIVE, report.defenderType = EncounterParticipantType::PVE;
         }}};
    Notices notices;
    for (const Case& sample : cases) {
        const int id = static_cast<int>(notices.size()) + 1;
        const Ref<EncounterReport> report = Report(sample.change);
        report->instanceId = id;
        // The reports are in the store before the list opens, so the rows have their final texts
        // at once and no answer from the server is needed.
        RealmActivityReportStore::Instance().encounterReportsByInstanceId.Put(id, report);
        // Each notice goes to the front, because the list shows the newest first. The first case
        // has instance id 1 but ends up last among the seven notices, so it gets notice id 7 and
        // row 0. This keeps the rows in the order of the cases.
        notices.insert(notices.begin(), {NoticeType::COMBAT, {{"combat_instance_id", id}}});
    }
    SendNotices(notices);
    Open(list);
    const ListRef rows = Shown("reports").AsList();
    for (int index = 0; index < rows.Count(); ++index) {
        EXPECT_EQ(rows[index].Get("report_title"), cases[index].title);
        EXPECT_EQ(rows[index].Get("report_subtitle"), cases[index].subtitle);
    }
    EXPECT_EQ(rows[0].Get("enable_reward_icon"), true);
    EXPECT_EQ(rows[0].Get("viewd_colour"), "#ffffff");

    // The client tells the server only once that the player has viewed the report. In the list of reports, this report
    // is darker from then on.
    for (int time = 0; time < 2; ++time) {
        player.Tap("You caused drama and won!");
        player.WaitForView(detail);
        EXPECT_TRUE(player.Sees("You caused drama with <b>Ha{0}zel and won!"));
        EXPECT_TRUE(player.Sees("42 without bonuses")) << "whatever talents the player's own hero has";
        player.PressBack();
        player.WaitForView(list);
    }
    // The report was opened twice. One call is taken here, and the next line makes sure that no
    // second one is left.
    EXPECT_EQ(TakeCall(viewedCall).Field("encounter_ids"), "1");
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(viewedCall)));
    EXPECT_EQ(Shown("reports").AsList()[0].Get("viewd_colour"), "#e4e3e7");
}

// The caption depends on the result, on who led the attack and on whether anyone defended. Each
// step opens a new screen with a fresh report, so the changes don't add up.
TEST_F(ReportScreens, TheCaptionSaysWhoCausedTheDramaAndWhoWasThere) {
    // The stranger stays a participant and only the heroes are taken away. That is a home without
    // defenders, and not a report with a missing side.
    const auto withoutDefenders = [](EncounterReport& report) {
        report.encounterParticipants.At(20)->encounterHeroes.Clear();
    };
    // Both conditions hold at once here. The shield must win: as the drama never began, the player
    // can't know that the home was empty.
    OpenAndReadCaption(Report([&](EncounterReport& report) {
        withoutDefenders(report);
        report.result = EncounterReport::Result::VpShield;
    }));
    EXPECT_FALSE(player.Sees("No Razeze from this home could fight")) << "nobody went in to look";
    EXPECT_EQ(OpenAndReadCaption(Report(withoutDefenders)),
              "You caused drama with <b>Ha{0}zel and they had no one defending!");
    EXPECT_TRUE(player.Sees("No Razeze from this home could fight"));
    EXPECT_EQ(OpenAndReadCaption(Report([](EncounterReport& report) { report.isRally = true; })),
              "You caused crew drama with <b>Ha{0}zel and won!");
    // The player still takes part as participant 10, but the attacker is now the crewmate. So the
    // caption must say that the player joined, and not that the player caused it.
    EXPECT_EQ(OpenAndReadCaption(Report([](EncounterReport& report) {
                  report.isRally = true, report.attackerId = mateId, report.attackerName = "Mate";
              })),
              "You joined Mate's crew drama against <b>Ha{0}zel and won!");
    EXPECT_EQ(
        OpenAndReadCaption(Report([](EncounterReport& report) { report.result = EncounterReport::Result::VpShield; })),
        "There was no drama, because nobody could disturb <b>Ha{0}zel at that time.");
    // Reads from the screen with the shield that was opened just before. Without a drama there is
    // no balance of sides to show, although the report still holds its rounds.
    EXPECT_EQ(Shown("enable_adversarial_meter"), false);
    // The crewmate's Otto has not fought, so his health is the same as before.
    EXPECT_EQ(Shown("your_participants_list").AsList()[1].Get("hp_amount"), 50);
    // Only the rounds differ between the two passes, so the meter must depend on them and not on
    // the outcome alone.
    for (const bool hasRounds : {true, false}) {
        OpenAndReadCaption(Report([&](EncounterReport& report) {
            if (!hasRounds)
                report.encounterTurns.clear();
        }));
        EXPECT_EQ(Shown("enable_adversarial_meter"), hasRounds);
    }
}

// In the first round the player acts with wits against luck. In the second the stranger acts with
// charm, and the player answers with style. A view that mixed up "acting" with "yours" would pass
// the first round and fail in the second.
TEST_F(ReportScreens, EachRoundShowsWhatEitherSideUsedWhoeverActed) {
    const Ref<EncounterReport> report = Report();
    Open(detail, {report});
    // The same button shows and hides its tip. The second tap is followed by a wait, because the
    // tip may take a few frames to disappear.
    for (const auto& [button, tip] : {std::pair{"About Taken From You", "The winner carried these home."},
                                      {"About Destroyed", "These were destroyed in the drama. Nobody got them."}}) {
        player.ScrollTo("Report", button);
        player.Tap(button);
        player.ScrollTo("Report", tip);
        player.Tap(button);
        player.Settle();
        EXPECT_FALSE(player.Sees(tip));
    }
    player.Scroll("Report", -3000);
    player.ScrollTo("Report", "See All Rounds");
    player.Tap("See All Rounds");
    player.WaitForView(rounds);
    player.Settle();
    // The view starts at the first of the two rounds, so there is none before it.
    EXPECT_FALSE(player.CanTap("Previous Round"));
    EXPECT_TRUE(player.Sees("Wits") && player.Sees("Luck"));
    player.Tap("Next Round");
    // Rounds are counted from 1 on the screen, while the turn_index of this one is 1, counted from
    // 0.
    EXPECT_TRUE(player.Sees("Round 2 of 2"));
    EXPECT_TRUE(player.Sees("Style") && player.Sees("Charm"));
    // The report has two turns, so the second is the end.
    EXPECT_FALSE(player.CanTap("Next Round"));
    EXPECT_TRUE(player.Sees("150 in all"));

    // Further views can be opened from the view of the round. They appear in front of it, and don't close it.
    player.Tap("What is Influence?");
    player.WaitForView("Realm/InfluencePopup");
    player.PressBack();
    player.Tap("Their Performance");
    player.WaitForView("Realm/RoundPerformanceDialog");
    EXPECT_TRUE(player.Sees("<b>Ha{0}zel"));
    // Juniper is hero 3, and its hero_health_loss in the second round is 25. The loss of 10 from
    // the first round must not be added.
    EXPECT_TRUE(player.Sees("-25"));
    player.PressBack();
    player.Settle();
    // Closing the two views must bring back the same round, and not start again at the first.
    EXPECT_TRUE(player.Sees("Round 2 of 2"));
}

// There is little to compare here. What matters is that each view opens, can be used and closes
// again, whatever is absent from the report.
TEST_F(ReportScreens, AReportWithGapsIsShownAsFarAsItGoes) {
    // In order: no rounds, no defender, nobody at all, a hero with another type, two kinds of
    // collaboration, and no conflict type. The first clears the turns and the heroes of the turns
    // together, so they still agree.
    const std::vector<std::function<void(EncounterReport&)>> gaps{
        [](EncounterReport& report) { report.encounterTurns.clear(), report.encounterTurnHeroes.Clear(); },
        [](EncounterReport& report) { report.encounterParticipants.Remove(20); },
        [](EncounterReport& report) { report.encounterParticipants.Clear(); },
        [](EncounterReport& report) { report.encounterParticipants.At(10)->encounterHeroes.At(1)->heroType = 777; },
        [](EncounterReport& report) {
            report.conflictType = ConflictType::COLLABORATIVE;
            report.defenderType = EncounterParticipantType::PVE;
            report.defenderGroupId = 777;
        },
        [](EncounterReport& report) {
            report.conflictType = ConflictType::COLLABORATIVE;
            // The chained assignment gives the report and participant 20 the same id. The gap
            // before this one sets only the report's id, so there the two disagree.
            report.defenderGroupId = report.encounterParticipants.At(20)->ownerTypeId = 1;
        },
        [](EncounterReport& report) { report.conflictType.reset(); }};
    for (size_t index = 0; index < gaps.size(); ++index) {
        SCOPED_TRACE(index);
        const Ref<EncounterReport> report = Report(gaps[index]);
        // A report that has been viewed needs no call to say so, which keeps the calls to the
        // server out of this test.
        report->viewed = true;
        Open(detail, {report});
        // Only the first gap takes away the rounds. The screen must still be usable to its end,
        // but must not offer a list of rounds.
        if (report->encounterTurns.empty()) {
            player.ScrollTo("Report", "Go");
            EXPECT_FALSE(player.Sees("See All Rounds"));
            continue;
        }
        player.ScrollTo("Report", "See All Rounds");
        Open(rounds, {report, 1, -1});
        // Both sides are opened in each case, also when the gap has removed the participants of
        // that side.
        for (const char* side : {"Your Performance", "Their Performance"}) {
            player.Tap(side);
            player.Settle();
            player.PressBack();
        }
        CloseAllViews();
    }
}

// These two views get their data as an argument, as the drama does. Opening one tells the server
// that the result has been seen, with the instance id from the record.
TEST_F(ReportScreens, AGatheringAndADumpingSayWhatTheyBrought) {
    Open("Realm/GatheringReportDialog", {FromJson<Ref<ResourceGathering>>(R"({"instance_id": 4, "res_node_id": 777,
        "x": 3, "y": 5, "reward_type": 2, "reward_id": 1, "amount_gathered": 90, "resolved": true,
        "heroes": {"2": {"hero_type": 2, "hero_tier": 9, "level": 7, "experience_before": 5, "experience_after": 25},
                   "777": {"hero_type": 777}}})")});
    EXPECT_EQ(TakeCall("game/combat/view_gathering_result").Field("instance_id"), "4");
    EXPECT_TRUE(player.Sees("Hangout") && player.Sees("Collection complete!"));
    // The gain is the difference of the two experience values: 25 - 5 = 20. The second hero in the
    // record has only a type, and must not keep the first from being shown.
    EXPECT_TRUE(player.Sees("Level 7/") && player.Sees("+20 XP"));
    Open("Realm/DumpingReportDialog", {FromJson<Ref<RewardDumping>>(R"({"instance_id": 5, "reward_dump_id": 1,
        "reward_type": 2, "reward_id": 1, "amount_dumped": 5000000000, "completed": true})")});
    EXPECT_EQ(TakeCall("game/combat/view_dumping_result").Field("instance_id"), "5");
    // Five billion doesn't fit into 32 bits, so the amount must stay a 64-bit number from the JSON
    // to the model.
    EXPECT_EQ(Shown("dumped_list").AsList()[0].Get("reward_amount_number"), int64_t{5'000'000'000});
}

TEST_F(ReportScreens, ACollaborationIsMeasuredByItsRewardTiers) {
    ReceiveTables(R"({"pves": {"50": {"id": 50, "pve_reward_tiers": {"1": {"reward_tier": 1, "required_score": 100},
        "2": {"reward_tier": 2, "required_score": 300}, "3": {"reward_tier": 3, "required_score": 600}}}}})");
    // Each of the three tiers is worth a third of the bar. Tier 1 is reached, and a score of 200
    // is halfway from 100 to 300, so the ratio is (1 + 0.5) / 3 = 0.5. Plain 200 / 600 would give
    // only a third.
    EXPECT_FLOAT_EQ(Texts::GetCollaborativeEncounterWinRatio(1, 200, 50), 0.5F);
    // Before the first tier the way starts at 0: 50 of 100 is half a tier, and 0.5 / 3 = 1 / 6.
    EXPECT_FLOAT_EQ(Texts::GetCollaborativeEncounterWinRatio(0, 50, 50), 1 / 6.0F);
    // Beyond the last tier the ratio stays at 1, although 700 is more than the 600 required.
    EXPECT_FLOAT_EQ(Texts::GetCollaborativeEncounterWinRatio(3, 700, 50), 1);
    // A score just short of 100 isn't rounded up, so no tier is reached. On the next line, a score
    // of exactly 300 is enough for tier 2.
    EXPECT_EQ(Texts::GetHighestCollaborativePveRewardTierForScore(50, 99.5), 0);
    EXPECT_EQ(Texts::GetHighestCollaborativePveRewardTierForScore(50, 300), 2);
    EXPECT_EQ(Texts::GetMaxRewardTierForCollaborativePve(50), 3);

    const Ref<EncounterReport> report = Report([](EncounterReport& report) {
        report.conflictType = ConflictType::COLLABORATIVE;
        // Both ids must point to the entry 50 of the table above, as that is where the tiers are.
        report.defenderGroupId = report.encounterParticipants.At(20)->ownerTypeId = 50;
    });
    report->viewed = true;
    // The report and its rounds must agree on the score to reach, so both are checked for the 300
    // of tier 2.
    for (const auto& [view, args] : {std::pair(detail, ListRef{report}), {rounds, {report, 0, -1}}}) {
        Open(view, args);
        EXPECT_TRUE(player.Sees("300+")) << view;
    }
}

} // namespace
} // namespace Pellory

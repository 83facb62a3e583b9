/*
 * Checks the rules for quests and their runs without any screen: how rows merge into the store,
 * how cycles and cooldowns are reckoned, when a stage is ready and what outlasts a restart.
 * Definitions come in as tables, runs and history as rows, and the rules read both from the shared
 * stores. Many results depend on the time, so a test either passes a time to a rule or sets the
 * server's time beforehand. Calls are expected and answered one by one, and the rows in an answer
 * change what the same rules say next.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/game/harness/writable.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Rules = StoryQuestExtension;
using StageRules = StoryQuestStageInstanceExtension;
using Queries = StoryQuestStoreUtils;

class StoryQuestTest : public GameTest {
protected:
    static StoryQuestStore& Store() { return StoryQuestStore::Instance(); }
    // Gives write access to the shared table row, so a test can vary one field between two checks
    // without sending the table again. The quest must exist.
    static StoryQuest& Quest(int id) { return Writable(*TechTreeStore::Tables().storyQuests[id]); }
    static StoryQuestStageInstance& StageRun(int id) { return *Store().storyQuestStageInstances.At(id); }
    static std::string Rows(const std::string& members) { return R"({"story_quests": {)" + members + "}}"; }

    // Keeps the order of the quests, so a comparison with ElementsAre checks the sorting as well.
    static std::vector<int> IdsOf(const std::vector<Ref<StoryQuest>>& quests) {
        std::vector<int> ids;
        for (const Ref<StoryQuest>& quest : quests)
            ids.push_back(quest->questId);
        return ids;
    }

    /// Hides the quests of the sample world, so that a test finds only its own.
    static void HideSampleQuests() {
        for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
            Writable(*quest).active = false;
            // Without a view, the quests stay out of queries by view too, whether or not such a
            // query looks at `active`.
            Writable(*quest).uiView.clear();
        }
    }

    // Frames run after the new time has arrived, so that whatever waits for a frame has caught up
    // before the test goes on.
    void SetTime(int timestamp) {
        Receive(DictionaryRef{{"server_time", timestamp}});
        RunFrames();
    }

    // Sends the history of a quest, not a run: the row goes to "results", and no instance is
    // created. Without `ended` the quest has a start and no end.
    void ReceiveRun(int questId, int started, std::optional<int> ended = {}) {
        const DictionaryRef result{{"quest_id", questId}, {"last_started_date", started}, {"last_ended_date", ended}};
        Receive(Rows(Format(R"("results": {{"{0}": {1}}})", questId, Json::Write(result))));
    }

    /// Quest 7 repeats between the times 1000 and 2000: it runs for 60 seconds, and then has a cooldown of 40 seconds.
    /// Quest 8 runs for an hour, and then has a cooldown of 600 seconds.
    void ReceiveCyclingQuests() {
        // One cycle of quest 7 takes 60 + 40 = 100 seconds, so its cycles begin at 1000, 1100,
        // 1200 and so on. Quest 8 has no cycle mode, and its times follow from when it was last
        // started.
        ReceiveTables(R"({"story_quests": {
            "7": {"quest_id": 7, "active": true, "entity_type": "USER", "cycle_mode": "FIXED", "starting_stage_id": 103,
                  "available_start_date": 1000, "available_end_date": 2000, "available_duration": 60, "cooldown_duration": 40},
            "8": {"quest_id": 8, "active": true, "duration": 3600, "cooldown_duration": 600}}})");
    }
};

TEST_F(StoryQuestTest, MergesByRowVersionAndDeletesByNull) {
    Receive(Rows(R"("instances": {"5": {"instance_id": 5, "quest_id": 1, "row_version": 4}},
        "stage_instances": {"9": {"instance_id": 9}},
        "stage_instance_progressions": {"9": {"102": {"amount": 7, "row_version": 2}, "103": {"amount": 1}}})"));
    // Version 3 is older than the stored 4, so the row is dropped and the quest id stays 1.
    Receive(Rows(R"("instances": {"5": {"instance_id": 5, "quest_id": 2, "row_version": 3}})"));
    EXPECT_EQ(Store().storyQuestInstances.At(5)->questId, 1);
    // An equal version does replace the row. The null for "results" stands in place of a whole
    // table and must not disturb the rest of the message.
    Receive(Rows(R"("instances": {"5": {"instance_id": 5, "quest_id": 2, "row_version": 4}}, "results": null)"));
    EXPECT_EQ(Store().storyQuestInstances.At(5)->questId, 2);

    Spy spy(Store().storyQuestStageInstanceProgressions);
    // The stored progress of task 102 has version 2, so this row changes nothing, and observers
    // must not be told of a change.
    Receive(Rows(R"("stage_instance_progressions": {"9": {"102": {"amount": 1, "row_version": 1}}})"));
    EXPECT_EQ(spy.TakeCount(), 0);
    // One message adds task 101 and deletes 103, but observers hear of it once. The keys then
    // stand in the order in which they were added, 102 before 101.
    Receive(Rows(R"("stage_instance_progressions": {"9": {"101": {"amount": 2}, "103": null}})"));
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_THAT(StageRules::GetProgressions(StageRun(9)).Keys(), ElementsAre(102, 101));

    // Deleting a stage's run has to take its progress along, or rows would stay behind that belong
    // to no run.
    Receive(Rows(R"("stage_instances": {"9": null})"));
    EXPECT_TRUE(Store().storyQuestStageInstances.IsEmpty());
    EXPECT_TRUE(Store().storyQuestStageInstanceProgressions.IsEmpty());
}

TEST_F(StoryQuestTest, FixedCyclesAreCutShortByTheEndDate) {
    ReceiveCyclingQuests();
    // At 1255 the third cycle, 1200 to 1300, is open until 1260; at 1265 it is in cooldown. A time
    // before the start, 950, yields the first cycle. With the end date 1380, the next cycle would
    // be cut from 1400 to 1380, and the cases expect the current one to stay open until 1300
    // without a cooldown. The same holds when there is no end date. At 1330 the cycle is the
    // shortened one, 1300 to 1380.
    const struct {
        std::optional<int> endDate;
        int time, start, end, availableUntil;
        bool inCooldown;
    } cases[] = {{2000, 1255, 1200, 1300, 1260, false}, {2000, 1265, 1200, 1300, 1260, true},
                 {2000, 950, 1000, 1100, 1060, false},  {1380, 1265, 1200, 1300, 1300, false},
                 {1380, 1330, 1300, 1380, 1380, false}, {{}, 1265, 1200, 1300, 1300, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(Format("at {0} until {1}", each.time, each.endDate));
        Quest(7).availableEndDate = each.endDate;
        EXPECT_EQ(Rules::GetCurrentCycleStartDate(Quest(7), each.time), each.start);
        EXPECT_EQ(Rules::GetCurrentCycleEndDate(Quest(7), each.time), each.end);
        EXPECT_EQ(Rules::GetCurrentCycleAvailabilityEndDate(Quest(7), each.time), each.availableUntil);
        EXPECT_EQ(Rules::IsCurrentCycleInCooldown(Quest(7), each.time), each.inCooldown);
    }
    // With both durations at zero a cycle has no length, so the number of cycles since the start
    // can't be found by division. The start date itself is expected.
    Quest(7).availableDuration = Quest(7).cooldownDuration = 0;
    EXPECT_EQ(Rules::GetCurrentCycleStartDate(Quest(7), 1265), 1000);
}

TEST_F(StoryQuestTest, ADynamicCooldownCountsFromTheNominalEndOfTheRun) {
    ReceiveCyclingQuests();
    Quest(8).availableEndDate = 90000;
    SetTime(11100);
    // The end equals the start, and such a quest still counts as started. Its displayed end is
    // 10000 + 3600 + 600 = 14200, so it includes the cooldown.
    ReceiveRun(8, 10000, 10000);
    EXPECT_TRUE(Rules::IsAlreadyStarted(Quest(8)));
    EXPECT_EQ(Rules::GetDisplayEndDate(Quest(8)), 14200);

    // Now the run has ended early, at 11000. The start of the cycle moves to that end at 11600,
    // after the 600 seconds of cooldown. The cooldown itself is reckoned from the nominal end,
    // 13600, and so lasts until 14200.
    ReceiveRun(8, 10000, 11000);
    EXPECT_FALSE(Rules::IsAlreadyStarted(Quest(8)));
    EXPECT_EQ(Rules::GetCurrentCycleStartDate(Quest(8), 11599), 10000);
    EXPECT_EQ(Rules::GetCurrentCycleStartDate(Quest(8), 11600), 11000);
    EXPECT_TRUE(Rules::IsCurrentCycleInCooldown(Quest(8), 14199));
    SetTime(14200);
    EXPECT_TRUE(Rules::IsAvailable(Quest(8)));
    // A cooldown that is not set differs from one of zero seconds: the quest has been run once and
    // doesn't become available again.
    Quest(8).cooldownDuration.reset();
    EXPECT_FALSE(Rules::IsAvailable(Quest(8)));
}

TEST_F(StoryQuestTest, AQuestGoesThroughItsChoiceAndCooldownIntoTheNextCycle) {
    ReceiveCyclingQuests();
    SetTime(1210);
    EXPECT_TRUE(Rules::IsAvailable(Quest(7)));
    // The quest's timer runs to the end of the cycle at 1300, not to 1260, when its availability
    // ends.
    EXPECT_EQ(Rules::GetTimerTracker(Quest(7))->FinishTime(), 1300);
    // No quest has the id 404, so this must send nothing. The check for untaken calls at the end
    // of the test would find a stray call.
    StoryQuestService::StartStoryQuest(404, playerId);
    StoryQuestService::StartStoryQuest(7, playerId);
    ExpectCall("game/quests/start_story_quest/", {{"entity_type", "USER"}, {"entity_id", 1}, {"quest_id", 7}})
        .Answer(Rows(R"("results": {"7": {"quest_id": 7, "last_started_date": 1210}},
            "instances": {"5": {"instance_id": 5, "quest_id": 7, "stage_instance_id": 9, "maximum_end_date": 1260}},
            "stage_instances": {"9": {"instance_id": 9, "stage_id": 103}})"));
    EXPECT_FALSE(Rules::IsAvailable(Quest(7)));
    EXPECT_FALSE(Rules::IsUnviewed(Quest(7)));
    // The tracker is kept in a variable, because the run leaves the query once it has ended and
    // the test wants to see what becomes of its timer.
    const auto deadline =
        StoryQuestInstanceExtension::GetTimerTracker(*Queries::InProgressStoryQuestInstancesByQuestId().At(7));
    EXPECT_EQ(deadline->State(), TimerState::STATE_RUNNING);
    EXPECT_EQ(deadline->FinishTime(), 1260);
    // The quest's run has a maximum end date, but the row of the stage's run has no deadline, so
    // its timer is indefinite.
    EXPECT_TRUE(StageRules::GetTimerTracker(StageRun(9))->IsIndefinite());

    // Both API calls below report to this one outcome, which is why two successes are expected at
    // the end.
    Outcome<Ref<RewardCollectingPacket>> outcome;
    StoryQuestAPI::ChooseChoice(5, 1032, false, outcome.Success(), outcome.Failure(), true);
    ExpectCall("game/quests/choose_choice/", {{"quest_instance_id", 5}, {"choice_id", 1032}, {"complete_stage", false}})
        .Answer(Rows(R"("stage_instances": {"9": {"instance_id": 9, "stage_id": 103, "choice_id_chosen": 1032}})"));
    // The choice was sent with complete_stage false, so the stage has its choice but still has to
    // be completed by a call of its own.
    EXPECT_TRUE(StageRules::IsChoiceStageChosenButIncomplete(StageRun(9)));

    SetTime(1230);
    StoryQuestAPI::CompleteStoryQuestStage(5, outcome.Success(), outcome.Failure(), true);
    // The answer gives the run an end date and a result, and the history a last end. The first
    // takes the run out of the progress query and cleans its timer; the quest then waits out the
    // cooldown until its cycle ends at 1300.
    ExpectCall("game/quests/complete_story_quest_stage/", {{"quest_instance_id", 5}})
        .Answer(Rows(R"("results": {"7": {"quest_id": 7, "last_started_date": 1210, "last_ended_date": 1229}},
            "instances": {"5": {"instance_id": 5, "quest_id": 7, "end_date": 1229, "result": 2}})"));
    EXPECT_EQ(outcome.successes, 2);
    EXPECT_EQ(deadline->State(), TimerState::STATE_CLEANED);
    EXPECT_TRUE(Queries::InProgressStoryQuestInstancesByQuestId().IsEmpty());
    EXPECT_FALSE(Rules::IsAvailable(Quest(7)));
    const auto cooldown = Rules::GetCooldownTimerTracker(Quest(7));
    EXPECT_EQ(cooldown->State(), TimerState::STATE_RUNNING);
    EXPECT_EQ(cooldown->FinishTime(), 1300);

    // From 1230 this leads to 1305, into the cycle that begins at 1300. The cooldown's timer goes
    // back to unstarted, and the quest counts as unviewed again although it was viewed in the
    // cycle before.
    RunSeconds(75);
    EXPECT_EQ(cooldown->State(), TimerState::STATE_UNSTARTED);
    EXPECT_TRUE(Rules::IsAvailable(Quest(7)));
    EXPECT_TRUE(Rules::IsUnviewed(Quest(7)));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(StoryQuestTest, AutoStartSendsTheDueUserQuestsAndAnnouncesThemByView) {
    HideSampleQuests();
    // With the sample quests hidden nothing is due, so no call is made and the result is false.
    EXPECT_FALSE(StoryQuestService::AutoStartUserStoryQuests());
    ReceiveTables(R"({"story_quests": {
        "3": {"quest_id": 3, "active": true, "auto_start": true, "entity_type": "USER", "ui_view": "CRISIS"},
        "4": {"quest_id": 4, "active": true, "auto_start": true, "entity_type": "GROUP", "ui_view": "CRISIS"},
        "5": {"quest_id": 5, "active": true, "auto_start": true, "entity_type": "USER"},
        "6": {"quest_id": 6, "auto_start": true, "entity_type": "USER"}}})");
    Spy crisis, succeeded, failed;
    StoryQuestService::ObserveQuestStarted(UIView::CRISIS, crisis.Observer<const Ref<StoryQuestInstance>&>());
    // Starts the due quests, checks that a second attempt is turned down while the call is open,
    // and returns the call for the test to settle. Quests 3 and 5 are due; 4 belongs to a GROUP
    // and 6 is not active.
    const auto start = [&] {
        EXPECT_TRUE(StoryQuestService::AutoStartUserStoryQuests(succeeded.Observer(), failed.Observer()));
        EXPECT_FALSE(StoryQuestService::AutoStartUserStoryQuests()) << "while that call is under way";
        return ExpectCall("game/quests/start_story_quests/",
                          {{"entity_type", "USER"}, {"entity_id", 1}, {"quest_ids", ListRef{3, 5}}});
    };
    // After a refusal the next start must go through, so a failed call may not leave the service
    // blocked.
    start().Refuse("Not yet");
    EXPECT_EQ(failed.TakeCount(), 1);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Remote call failed: Not yet")));
    // Four kinds of run come back: a deleted one, one of quest 3 with the view CRISIS, one of
    // quest 4 with the same view but not among the quests sent, and one of quest 5 without a view.
    // A single announcement for CRISIS is expected.
    start().Answer(Rows(R"("instances": {"1": null, "2": {"quest_id": 3}, "3": {"quest_id": 4}, "4": {"quest_id": 5}},
            "results": {"3": {"quest_id": 3, "last_started_date": 1210}, "5": {"quest_id": 5, "last_started_date": 1210}})"));
    EXPECT_EQ(succeeded.TakeCount(), 1);
    EXPECT_EQ(crisis.TakeCount(), 1);
}

TEST_F(StoryQuestTest, StageOrderSurvivesCyclesAndMissingStages) {
    // Stage 2 leads back to 1, and 3 leads to itself, so the walk must not enter a stage twice.
    // Stage 2 follows both 1 and 3 and is listed after both. Stage 404 has no row in the table,
    // yet its id is listed, since 2 leads to it.
    ReceiveTables(R"({"story_quests": {"3": {"quest_id": 3, "starting_stage_id": 1}}, "story_quest_stages": {
        "1": {"stage_id": 1, "success_next_stage_id": 2, "failure_next_stage_id": 3},
        "2": {"stage_id": 2, "success_next_stage_id": 1, "failure_next_stage_id": 404},
        "3": {"stage_id": 3, "success_next_stage_id": 2, "failure_next_stage_id": 3}}})");
    EXPECT_THAT(Rules::GetOrderedStoryQuestStageIdsForQuest(Quest(3)), ElementsAre(1, 3, 2, 404));
}

TEST_F(StoryQuestTest, ATaskStageIsReadyOnceOneGroupIsDone) {
    // Group 2 consists of task 5, which depends on the history of quest 1 and not on progress.
    // Group 1 has two required tasks, 1 and 2, and two optional ones, 3 and 4.
    ReceiveTables(R"({"story_quest_stages": {"1": {"stage_id": 1, "stage_type": "TASK", "tasks": [
        {"task_id": 5, "task_group_id": 2, "required": true, "sort_rank": 9, "requirements": {"story_quests_completed": {"ge": ["1", 3]}}},
        {"task_id": 1, "task_group_id": 1, "required": true, "amount": 5, "sort_rank": 2},
        {"task_id": 2, "task_group_id": 1, "required": true, "amount": 1, "sort_rank": 1},
        {"task_id": 3, "task_group_id": 1, "amount": 1, "sort_rank": 3},
        {"task_id": 4, "task_group_id": 1, "amount": 1, "sort_rank": 4}]}}})");
    Receive(Rows(R"("stage_instances": {"8": {"instance_id": 8, "stage_id": 1}, "9": {"instance_id": 9, "stage_id": 1}},
        "stage_instance_progressions": {"9": {"1": {"amount": 4}, "2": {"amount": 1}, "4": {"amount": 1}}},
        "results": {"1": {"quest_id": 1, "completed_count": 2}})"));
    const auto stage = StageRules::GetStoryQuestStage(StageRun(9)).Cast<StoryQuestTaskStage>();
    // The optional tasks of a group count as one together, so group 1 needs 2 + 1 = 3 tasks.
    EXPECT_EQ(StoryQuestTaskStageExtension::GetTaskGroups(*stage).at(0).GetRequiredTaskCount(), 3);
    // Task 2 has the lowest rank but is done, so the next one is task 1, which stands at 4 of 5.
    EXPECT_EQ(
        StoryQuestTaskStageExtension::GetNextIncompleteTask(*stage, StageRules::GetProgressions(StageRun(9)))->taskId,
        1);
    // The first task of the stage is task 5. Its count comes from the requirement, 2 of 3
    // completions, so it needs no progress.
    const auto counts = StoryQuestStageTaskExtension::GetTaskRequiredAndCompletedCounts(*stage->tasks[0], nullptr);
    EXPECT_EQ(std::pair(counts.completed, counts.required), std::pair(2, 3));
    EXPECT_TRUE(StageRules::IsOngoing(StageRun(9)));

    // The other progress rows stay as they were. Tasks 1 and 2 are now done, and so is one
    // optional task, 4, which completes group 1 while task 3 and group 2 are still open. Stage run
    // 8 has no progress at all.
    Receive(Rows(R"("stage_instance_progressions": {"9": {"1": {"amount": 5}}})"));
    EXPECT_TRUE(StageRules::IsReadyForCompletion(StageRun(9)));
    EXPECT_FALSE(StageRules::IsReadyForCompletion(StageRun(8)));
    // The third completion of quest 1 finishes group 2, and that alone makes stage run 8 ready.
    Receive(Rows(R"("results": {"1": {"quest_id": 1, "completed_count": 3}})"));
    EXPECT_TRUE(StageRules::IsReadyForCompletion(StageRun(8)));
}

TEST_F(StoryQuestTest, ViewedMarksOutlastARestartAndArePruned) {
    // The storage is filled before the game state arrives, so that the store finds these values
    // when it loads its marks. One names a quest that doesn't exist, and the other isn't JSON,
    // which accounts for the single logged error.
    BaseUserKeyValueStorage::Instance().SetString(StoryQuestStore::KEY_VIEWED_STORY_QUEST_IDS, R"({"404": 1})");
    BaseUserKeyValueStorage::Instance().SetString(StoryQuestStore::KEY_VIEWED_STORY_QUEST_INSTANCE_IDS, "damaged");
    ReceiveGameState(Rows(R"("instances": {"5": {"instance_id": 5}},
        "stage_instances": {"8": {"instance_id": 8, "stage_id": 101}, "9": {"instance_id": 9, "stage_id": 201}})"));
    EXPECT_EQ(log.TakeErrors().size(), 1u);
    Store().MarkStoryQuestInstanceAsViewed(5);
    for (const int id : {8, 9, 404})
        Store().MarkStoryQuestStageInstanceAsViewed(id);
    Store().ViewStoryQuest(1);

    StopApplication();
    SetUp();
    // This game state is empty, so the marks checked below can come only from the storage. Quest
    // 404 is gone, while run 5 keeps its mark although the new state doesn't contain that run.
    ReceiveGameState("{}");
    EXPECT_THAT(Store().viewedStoryQuestIds.Keys(), ElementsAre(1));
    EXPECT_FALSE(Rules::IsUnviewed(Quest(1)));
    EXPECT_THAT(Store().viewedStoryQuestInstanceIds.Keys(), ElementsAre(5));
    // Of the three marks, that of stage run 8 with stage 101 comes back; those of run 9 with stage
    // 201 and of the unknown run 404 don't.
    EXPECT_THAT(Store().viewedStoryQuestStageInstanceIds.Keys(), ElementsAre(8));

    Spy spy(Store().viewedStoryQuestIds);
    // A quest without a start date can be marked as well. Observers are told once, after frames
    // have run.
    Quest(2).availableStartDate.reset();
    Store().ViewStoryQuest(2);
    RunFrames();
    EXPECT_EQ(spy.TakeCount(), 1);
}

TEST_F(StoryQuestTest, PrerequisiteGroupsReadAndNameTheHistory) {
    Spy ages, choices;
    PrerequisiteService::ObservePrerequisiteGroup("story_quest_ages", ages.Observer());
    PrerequisiteService::ObservePrerequisiteGroup("story_quest_choices", choices.Observer());
    // Choices and stages are kept apart from the history of quests, so observers of quest ages
    // must not be told about these rows.
    Receive(Rows(R"("stage_choice_results": {"1032": {"count": 7}},
        "stage_results": {"103": {"started_count": 4, "completed_count": 5, "failed_count": 6}})"));
    EXPECT_EQ(choices.TakeCount(), 1);
    EXPECT_EQ(ages.TakeCount(), 0);
    Receive(Rows(R"("results": {"1": {"quest_id": 1, "started_count": 1, "completed_count": 2, "failed_count": 3}})"));
    // The start lies 100 seconds before the present, which gives the age of 100 in the table
    // below. Each of the two history rows reaches the observer of ages by itself.
    ReceiveRun(2, static_cast<int>(TimeSyncStore::CurrentClientTimestamp()) - 100);
    EXPECT_EQ(ages.TakeCount(), 2);

    // The value is the count from the history, whatever the operand, which goes into the name: 1
    // leaves the number out, and 3 adds "3 times". Quest 1 has a history but no start date, so its
    // age is -1. For the unknown id 404 the count is 0, and the name has an empty title or, for a
    // choice, is empty altogether.
    const struct {
        const char* group;
        int id, operand, value;
        const char* name;
    } cases[] = {
        {"story_quests_started", 1, 1, 1, "Started Story: Housewarming"},
        {"story_quests_completed", 1, 3, 2, "Finished Story: Housewarming 3 times"},
        {"story_quests_failed", 1, 1, 3, "Failed Story: Housewarming"},
        {"story_quests_failed", 404, 1, 0, "Failed Story: "},
        {"story_quest_ages", 1, 9, -1, "Quest: Housewarming started 9 seconds ago"},
        {"story_quest_ages", 2, 9, 100, "Quest: Daily Chores started 9 seconds ago"},
        {"story_quest_choices", 1032, 1, 7, "Chose: A proper feast!"},
        {"story_quest_choices", 404, 1, 0, ""},
        {"story_quest_stages_started", 103, 2, 4, R"(Reach "Party Food" of the "Housewarming" story 2 times)"},
        {"story_quest_stages_completed", 103, 1, 5, "Finished Story Step: Party Food"},
        {"story_quest_stages_failed", 103, 2, 6, "Failed Story Step: Party Food 2 times"},
    };
    for (const auto& each : cases) {
        BasicPrerequisite leaf;
        leaf.prerequisiteId = each.id;
        leaf.operand = each.operand;
        EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteName(leaf, each.group), each.name);
        EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteValue(leaf, each.group), each.value) << each.name;
    }
}

TEST_F(StoryQuestTest, QueriesFilterByViewAndOrderTheList) {
    HideSampleQuests();
    ReceiveTables(R"({"story_quests": {
        "1": {"quest_id": 1, "active": true, "entity_type": "USER", "starting_stage_id": 101, "sort_rank": 1, "tab_id": 1},
        "2": {"quest_id": 2, "active": true, "entity_type": "USER", "ui_view": "DAILY", "starting_stage_id": 201,
              "available_end_date": 2000000000},
        "3": {"quest_id": 3, "active": true, "entity_type": "USER", "ui_view": "DAILY", "ui_view_id": 4, "sort_rank": 9,
              "style": {"is_cumulative_daily": true}},
        "4": {"quest_id": 4, "active": true, "entity_type": "GROUP", "ui_view": "GROWTH"}}})");
    EXPECT_THAT(IdsOf(Queries::GetStoryQuests({"DAILY"}, {"DAILY"}).ToVector()), ElementsAre(2));
    // Quest 3 has the view id 4 and is found with false. With true the query yields the other
    // DAILY quest, 2, which has no view id.
    EXPECT_THAT(IdsOf(Queries::GetStoryQuests("DAILY", 4, false).ToVector()), ElementsAre(3));
    EXPECT_THAT(IdsOf(Queries::GetStoryQuests("DAILY", 4, true).ToVector()), ElementsAre(2));
    // Quest 2 is named in the first argument and is left out. The second query asks for tab 1, to
    // which quest 1 alone belongs.
    EXPECT_THAT(IdsOf(Queries::GetAvailableStoryQuests({2}, {}, {})), ElementsAre(1, 3));
    EXPECT_THAT(IdsOf(Queries::GetAvailableStoryQuests({}, {}, {}, 1)), ElementsAre(1));

    // The query is made while there are no runs and is read again after they have arrived, so it
    // has to follow the store. Both runs belong to quest 4, whose view is GROWTH; run 5 is found
    // because it has a stage run, so the stage and not the quest decides the view.
    const auto inStoryView = Queries::GetStoryQuestInstances({UIView::STORY_QUEST});
    EXPECT_TRUE(inStoryView.IsEmpty());
    Receive(Rows(R"("stage_instances": {"9": {"instance_id": 9, "stage_id": 101}}, "instances": {
        "5": {"instance_id": 5, "quest_id": 4, "stage_instance_id": 9}, "6": {"instance_id": 6, "quest_id": 4}})"));
    const Ref<Object> ready = Store().storyQuestInstances.At(5), stageless = Store().storyQuestInstances.At(6);
    EXPECT_THAT(inStoryView.ToVector(), ElementsAre(ready));

    const Ref<Object> endless = &Quest(1), expiring = &Quest(2), cumulative = &Quest(3);
    // The list begins in exactly the reverse of the first expected order, so no pair is right by
    // chance. The quest with an end date comes before the one without.
    std::vector<Ref<Object>> list{stageless, cumulative, endless, expiring, ready};
    StoryQuestUtils::SortQuestsAndQuestInstances(list, false);
    EXPECT_THAT(list, ElementsAre(ready, expiring, endless, cumulative, stageless));
    // The flag moves the cumulative daily quest from behind the other quests to the very front.
    // The rest keep their order, and the run without a stage stays last.
    StoryQuestUtils::SortQuestsAndQuestInstances(list, true);
    EXPECT_THAT(list, ElementsAre(cumulative, ready, expiring, endless, stageless));
}

} // namespace

} // namespace Pellory

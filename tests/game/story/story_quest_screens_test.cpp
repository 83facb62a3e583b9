/*
 * Plays through the quest list, the stage screens and the strip of the HUD as a player would, and
 * checks what they show and which calls they send. Quests and stages arrive as tables before the
 * runs, which refer to them by id. The screens read both from the shared stores, so a row that
 * arrives while a screen is open has to change it without its being opened again. Tests settle or
 * wait after such a row before they look. A tap that sends a call leaves it open until the test
 * answers or refuses it, so the state in between can be checked too.
 */
#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/reward_service.h"
#include "game/story/ui/quests/abstract_story_quest_stage_populator.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "game/story/ui/quests/task_view_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "tests/game/harness/writable.h"
#include "tests/game/story/story_quest_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::Contains;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

const ViewLayerPair strip{"Hud/BottomHud", "bottom_hud"};

/// The quests of the sample world are inactive, so that a test finds only its own.
class StoryQuestScreens : public WithInterface<StoryQuestScreenTest> {
protected:
    // The base is set up first, because the loop needs the quests of the sample world to be in the
    // tables. The limit of two for STORY QUEST is what the tab test counts on when it expects one
    // of three past quests to be missing.
    void SetUp() override {
        WithInterface::SetUp();
        for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests)
            Writable(*quest).active = false;
        ReceiveConfig(R"({"max_num_of_ended_quests_to_keep_per_ui_view": {"STORY QUEST": 2, "DAILY": 1}})");
    }

    // Returns one member of the quest table without outer braces, so callers join several with
    // commas. The id doubles as the sort rank. `more` follows the fixed members and must begin
    // with a comma. It may name one of them again, as quest 905 does with tab_id and ui_view, and
    // the tests count on the later value winning.
    static std::string QuestJson(int id, const std::string& title, int stageId, const std::string& more = "") {
        return Format(
            R"("{0}": {{"quest_id": {0}, "title": "{1}", "starting_stage_id": {2}, "active": true, "tab_id": 91,
                          "entity_type": "USER", "ui_view": "STORY QUEST", "sort_rank": {0}{3}}})",
            id, title, stageId, more);
    }

    /// Returns a stage with a single task, which must be done once.
    static std::string TaskJson(int id, const std::string& title, const std::string& more = "") {
        // The stage's id is also the id of its task, so FinishTask needs one number for both. The
        // suffix in the task's title lets a test tell the task from the stage: the stage "Tents"
        // has the task "Tents Task".
        return Format(R"("{0}": {{"stage_id": {0}, "stage_type": "TASK", "title": "{1}", "ui_view": "STORY QUEST",
                          "tasks": [{{"task_id": {0}, "title": "{1} Task", "required": true, "amount": 1}}]{2}}})",
                      id, title, more);
    }

    // Progress is filed under the id of the stage's run and then the id of the task. `runId`
    // therefore means the stage's run, which differs from the quest's run once a quest has moved
    // on. The amount of 1 is all that a task from TaskJson needs.
    void FinishTask(int runId, int stageId) {
        ReceiveRows(Format(R"("stage_instance_progressions": {{"{0}": {{"{1}": {{"amount": 1}}}}}})", runId, stageId));
    }

    // The run must already be in the store, because its quest is looked up through it. The wait
    // names the dialog for task stages, so this doesn't suit a quest with the view STORE, which
    // opens a different dialog.
    void PresentStage(int runId) {
        UIStoryQuestService::PresentStoryQuest(Quest(Run(runId)->questId), Run(runId));
        player.WaitForView("Story/StoryQuestTaskStageDialog");
        player.Settle();
    }

    bool ShowsStageScreen() { return player.SeesView("Story/StoryQuestTaskStageDialog"); }
};

TEST_F(StoryQuestScreens, ATabKeepsAsManyAsTheViewAllowsAndItsOwnBadge) {
    ReceiveTables(R"({"story_quest_tabs": {"1": {"tab_id": 1}, "91": {"tab_id": 91, "tab_name": "Tales"},
        "92": {"tab_id": 92, "tab_name": "Chores", "style": {"is_daily": true, "show_past_quests": false}}}})");
    ReceiveQuests(QuestJson(901, "Old", 911) + "," + QuestJson(902, "Older", 911) + "," +
                      QuestJson(903, "Oldest", 911) + "," + QuestJson(904, "Fresh", 911) + "," +
                      QuestJson(905, "Dusting", 912, R"(, "tab_id": 92, "ui_view": "DAILY")"),
                  TaskJson(911, "Digging", R"(, "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}])") + "," +
                      TaskJson(912, "Wiping"));
    // The runs arrive in the order 903, 901, 902 and end at 4097, 4099 and 4098. With room for
    // two, the test expects the first two that arrived, 903 and 901, and not 902, although that
    // one ended later than 903.
    for (const int id : {903, 901, 902})
        ReceiveRun(id, id, 911, {{"result", 2}, {"rewards_collected", true}}, {{"end_date", 5000 - id}, {"result", 2}});
    // All three quests have the same dates here, so this history can't decide which of them is
    // left out.
    ReceiveRows(R"("results": {"901": {"quest_id": 901, "last_started_date": 1, "last_ended_date": 2},
        "902": {"quest_id": 902, "last_started_date": 1, "last_ended_date": 2},
        "903": {"quest_id": 903, "last_started_date": 1, "last_ended_date": 2}})");
    ReceiveRun(5, 905, 912);
    FinishTask(5, 912);

    Present(PelloryViewConstants::Instance().viewStoryQuestListDialog);
    // Opening the list polls for quests, and the poll is answered before the test looks at the
    // rows.
    ExpectCall("game/poll/story_quests/").Answer();
    EXPECT_TRUE(player.Sees("Fresh"));
    player.Tap("Past");
    EXPECT_TRUE(player.Sees("Old"));
    EXPECT_TRUE(player.Sees("Oldest"));
    EXPECT_FALSE(player.Sees("Older")) << "there were two already";
    player.Tap("Old");
    player.Tap("Rewards");
    player.WaitForView("Inventory/SummaryRewardReveal");
    // The amount comes from the reward of stage 911, which the past run has finished and
    // collected.
    EXPECT_TRUE(player.Sees("×5"));
    player.SaveScreenshot("quests_reward_summary");
    player.PressBack();
    player.PressBack();

    EXPECT_TRUE(player.Sees("1")); // Each tab has one quest that waits for the player.
    player.Tap("Chores");
    EXPECT_TRUE(player.Sees("Dusting"));
    // The style of this tab turns show_past_quests off.
    EXPECT_FALSE(player.Sees("Past"));
    player.SaveScreenshot("quests_daily_tab");
    player.Tap("Collect");
    EXPECT_FALSE(player.CanTap("Collect")); // A second tap could complete the next stage unseen.
    // The call has been open since the tap, which is why the button was blocked. A refusal has to
    // reach the player as a message and leave the list usable, so the test returns to the first
    // tab afterwards.
    ExpectCall("game/quests/complete_story_quest_stage/", {{"quest_instance_id", 5}}).Refuse("Not yet");
    player.WaitFor("Not yet");
    player.Tap("Okay");
    player.Tap("Tales");
    EXPECT_TRUE(player.Sees("Fresh"));
}

TEST_F(StoryQuestScreens, AStageScreenGoesOnToTheNextTasksAndClosesForAnythingElse) {
    ReceiveQuests(
        QuestJson(901, "Garden Party", 911),
        TaskJson(
            911, "Tents",
            R"(, "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}], "style": {"reward_reveal_type": 100})") +
            "," + TaskJson(912, "Lamps") + R"(, "913": {"stage_id": 913, "stage_type": "DIALOGUE"})");
    ReceiveRun(5, 901, 911);
    PresentStage(5);
    EXPECT_TRUE(player.Sees("Tents Task"));
    // Presenting a quest also records it as the last one viewed, and the strip turns to the quest
    // recorded there.
    EXPECT_EQ(Store().lastViewedStoryQuestId.Val(), 901);
    FinishTask(5, 911);
    player.Settle();
    // The button reads "Collect" because stage 911 has a reward. Stage 912 has none, so its button
    // reads "Continue".
    player.Tap("Collect");
    // The answer ends stage run 5 and points the quest's run at a new stage run, 6, for stage 912.
    // Its changed rows carry row_version 2, while the stored ones came without a version; a row
    // with a lower version than the stored one would be dropped.
    const std::string next = R"({"story_quests": {
        "instances": {"5": {"instance_id": 5, "quest_id": 901, "stage_instance_id": 6, "row_version": 2}},
        "stage_instances": {"5": {"instance_id": 5, "quest_instance_id": 5, "stage_id": 911, "result": 2, "rewards_collected": true, "row_version": 2},
                            "6": {"instance_id": 6, "quest_instance_id": 5, "stage_id": 912}}},
        "collected_rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}]})";
    TakeCall("game/quests/complete_story_quest_stage/").Answer(next);
    player.Settle();
    EXPECT_TRUE(player.Sees("Lamps Task"));
    EXPECT_THAT(player.ShownTexts(), Each(Not(HasSubstr("Days")))) << "neither has a deadline";

    // The quest's run is still 5, but progress now belongs to stage run 6.
    FinishTask(6, 912);
    player.Settle();
    player.Tap("Continue");
    // Stage 913 is a DIALOGUE, so the dialog for tasks has to close instead of going on to it.
    TakeCall("game/quests/complete_story_quest_stage/").Answer(R"({"story_quests": {
        "instances": {"5": {"instance_id": 5, "quest_id": 901, "stage_instance_id": 7, "row_version": 3}},
        "stage_instances": {"7": {"instance_id": 7, "quest_instance_id": 5, "stage_id": 913}}}})");
    player.Settle();
    EXPECT_FALSE(ShowsStageScreen());
}

TEST_F(StoryQuestScreens, AStageScreenNoticesThatWhatItsTaskWaitsForHasBecomeTrue) {
    // The task has a requirement and no amount, so no progress row will announce that it is done.
    // The screen has to watch the data that the requirement reads.
    ReceiveQuests(QuestJson(901, "Garden Party", 911), R"("911": {"stage_id": 911, "stage_type": "TASK", "tasks": [
        {"task_id": 1, "title": "Read", "required": true, "requirements": {"requirements": {"ge": ["301", 1]}}}]})");
    ReceiveRun(5, 901, 911);
    PresentStage(5);
    EXPECT_FALSE(player.Sees("Continue"));
    // Level 1 just meets the condition, which asks for at least 1 of 301.
    Receive(R"({"user_requirements": {"301": {"requirement_id": 301, "level": 1}}})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Continue"));
}

TEST_F(StoryQuestScreens, AQuestIsBegunOnItsOwnScreen) {
    ReceiveQuests(QuestJson(901, "Garden Party", 911, R"(, "duration": 3600)"), TaskJson(911, "Tents"));
    // There is no run yet, so the screen gets the quest with a null run and offers to start it.
    Present(PelloryViewConstants::Instance().viewStoryQuestTaskStageDialog,
            AbstractStoryQuestStagePopulator::BuildArgs(Quest(901), nullptr));
    player.WaitFor("Tents Task");
    player.SaveScreenshot("quests_unstarted");
    player.Tap("Start");
    TakeCall("game/quests/start_story_quest/").Answer(R"({"story_quests": {
        "instances": {"5": {"instance_id": 5, "quest_id": 901, "stage_instance_id": 5}},
        "stage_instances": {"5": {"instance_id": 5, "quest_instance_id": 5, "stage_id": 911}}}})");
    player.Settle();
    EXPECT_FALSE(player.Sees("Start"));
    // This progress belongs to the run that the answer brought. "Continue" can appear only if the
    // open screen has taken that run over.
    FinishTask(5, 911);
    player.WaitFor("Continue");
}

TEST_F(StoryQuestScreens, AStageScreenClosesWhenItsRunIsDeletedAndTheLogStays) {
    ReceiveQuests(QuestJson(901, "Garden Party", 911), TaskJson(911, "Tents") + R"(,
        "913": {"stage_id": 913, "stage_type": "DIALOGUE", "conversation_stages": [{"stage_id": 913, "stage_message": "Lovely!"}]},
        "914": {"stage_id": 914, "stage_type": "CHOICE", "description": "Soup or cake?", "choices": [
            {"choice_id": 1, "description": "Soup!"}, {"choice_id": 2, "description": "Cake!"}]})");
    ReceiveRun(5, 901, 911);
    // Stage runs 3 and 4 belong to the same quest run as the current one, 5, but have ended. They
    // are the past that the log retells.
    ReceiveRows(R"("stage_instances": {
        "3": {"instance_id": 3, "quest_instance_id": 5, "stage_id": 914, "result": 2, "end_date": 1, "choice_id_chosen": 2},
        "4": {"instance_id": 4, "quest_instance_id": 5, "stage_id": 913, "result": 2, "end_date": 1}})");
    PresentStage(5);
    player.Tap("Story So Far");
    for (const char* line : {"Soup or cake?", "Cake!", "Lovely!"})
        EXPECT_TRUE(player.Sees(line)) << line;
    // A past choice is retold with its question and the chosen answer, here choice 2, without the
    // other one.
    EXPECT_FALSE(player.Sees("Soup!"));
    // The quest's run and its three stage runs vanish together while the log is open. The log must
    // keep the lines it already shows, and the stage screen must close.
    ReceiveRows(R"("instances": {"5": null}, "stage_instances": {"3": null, "4": null, "5": null})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Lovely!"));
    EXPECT_FALSE(ShowsStageScreen());
}

TEST_F(StoryQuestScreens, TheRewardsAheadEndWhereThePathForks) {
    const std::string gives =
        R"(, "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}], "success_next_stage_id": )";
    // The path goes from 911 to 912 to 914, where one choice leads back to 911 and the other to
    // 915. The list includes the reward of the fork itself and nothing from behind it. Stage 915
    // leads back to 911 too, so a walk past the fork would run in a circle.
    ReceiveQuests(QuestJson(901, "Garden Party", 911), TaskJson(911, "Tents", gives + "912") + "," +
                                                           TaskJson(912, "Lamps", gives + "914") + R"(,
                  "914": {"stage_id": 914, "stage_type": "CHOICE", "title": "Music", "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}],
                          "choices": [{"choice_id": 1, "success_next_stage_id": 911}, {"choice_id": 2, "success_next_stage_id": 915}]},)" +
                                                           TaskJson(915, "Secret", gives + "911"));
    ReceiveRun(5, 901, 911);
    PresentStage(5);
    player.Tap("All Rewards");
    EXPECT_TRUE(player.Sees("Music"));
    EXPECT_FALSE(player.Sees("Secret"));
    player.ScrollTo("Rewards Ahead", "The rewards ahead depend on the path you choose — choose wisely!");
    player.SaveScreenshot("quests_rewards_ahead");
}

TEST_F(StoryQuestScreens, TheStripPagesFoldsAndPutsWhatIsReadyFirst) {
    ReceiveQuests(QuestJson(901, "Apples", 911) + "," + QuestJson(902, "Pears", 912) + "," +
                      QuestJson(903, "Plums", 913, R"(, "ui_view": "DAILY")"),
                  TaskJson(911, "Pick") + "," + TaskJson(912, "Peel") + "," + TaskJson(913, "Cook"));
    for (const int id : {1, 2, 3})
        ReceiveRun(id, 900 + id, 910 + id);
    const ViewHash hud = ViewManager::Instance().PresentView(strip);
    player.WaitForView(strip.viewAddress);
    EXPECT_TRUE(player.Sees("Pick Task"));
    // The pages form a ring. "Pick" is the first of three, so the page before it is "Cook", the
    // last; two steps onward from there lead over "Pick" to "Peel".
    player.Tap("Previous Quest");
    EXPECT_TRUE(player.Sees("Cook Task"));
    player.Tap("Next Quest");
    player.Tap("Next Quest");
    EXPECT_TRUE(player.Sees("Peel Task"));

    // "Peel" is showing when the task of run 3 is finished, so the strip has to turn to that quest
    // by itself before "Claim" can be seen.
    FinishTask(3, 913);
    player.Settle();
    EXPECT_TRUE(player.Sees("Claim"));
    // A new last viewed quest turns the page as well, even though run 3 is still ready.
    Store().lastViewedStoryQuestId.SetVal(901);
    player.Settle();
    EXPECT_TRUE(player.Sees("Pick Task"));

    player.Tap("Fold Quests");
    EXPECT_FALSE(player.Sees("Pick Task"));
    // Folded, the strip shows the number of quests instead of a task.
    EXPECT_TRUE(player.Sees("3"));
    // The strip is dismissed and presented again to check that the fold outlasts the view.
    ViewManager::Instance().DismissView(hud);
    player.Settle();
    ViewManager::Instance().PresentView(strip);
    player.WaitForView(strip.viewAddress);
    EXPECT_FALSE(player.Sees("Pick Task"));
}

TEST_F(StoryQuestScreens, TheStripStaysAwayWithoutQuests) {
    ViewManager::Instance().PresentView(strip);
    player.WaitForView(strip.viewAddress);
    // The view loads even when there is nothing to list, so the test looks for its button and not
    // for the view.
    EXPECT_FALSE(player.Sees("All Quests"));
    ReceiveQuests(QuestJson(901, "Apples", 911), TaskJson(911, "Pick"));
    ReceiveRun(1, 901, 911);
    player.Settle();
    EXPECT_TRUE(player.Sees("Pick Task"));
    // Both the quest and its run have to go, since an active quest without a run could still be
    // started. The quest is changed first, so that the strip finds nothing left when the deletion
    // of the run reaches it.
    Writable(*Quest(901)).active = false;
    ReceiveRows(R"("instances": {"1": null}, "stage_instances": {"1": null})");
    player.Settle();
    EXPECT_FALSE(player.Sees("All Quests"));
}

TEST_F(StoryQuestScreens, AStoreQuestLeadsToTheStore) {
    ReceiveQuests(QuestJson(901, "Big Spender", 911, R"(, "ui_view": "STORE")"), TaskJson(911, "Shopping"));
    ReceiveRun(5, 901, 911);
    UIStoryQuestService::PresentStoryQuest(Quest(901), Run(5));
    player.WaitFor("Shopping Task");
    player.SaveScreenshot("quests_store");
    player.Tap("Go to Store");
    player.WaitForView("Store/StoreDialog");
    // The quest's own dialog has to make way for the store.
    EXPECT_FALSE(player.SeesView("Story/StoreQuestTaskStageDialog"));
}

TEST_F(StoryQuestScreens, ThePlainListStartsQuestsAndRetellsThePast) {
    ReceiveQuests(QuestJson(901, "Apples", 911) + "," + QuestJson(902, "Pears", 911), TaskJson(911, "Pick"));
    ReceiveRun(5, 902, 911, {{"result", 2}}, {{"end_date", 5}, {"result", 2}});
    ReceiveRows(R"("results": {"902": {"quest_id": 902, "last_started_date": 1, "last_ended_date": 5}})");
    Present({"Story/StoryQuestTabsDialog", "dialog"});
    player.Tap("Start");
    // A refused start must leave the list open, because the test goes on to the past quests in the
    // same dialog.
    TakeCall("game/quests/start_story_quest/").Refuse("Not yet");
    player.WaitFor("Not yet");
    player.Tap("Okay");
    player.Tap("Past");
    player.Tap("Pears");
    EXPECT_TRUE(player.SeesView("Story/PastStoryQuestDialog"));
}

TEST_F(StoryQuestScreens, ATaskThatLeadsNowhereDoesNoHarm) {
    // The three hooks are broken in different ways: a target that doesn't exist, a deep_link
    // without parameters, and an unknown name.
    ReceiveQuests(QuestJson(901, "Garden Party", 911), R"("911": {"stage_id": 911, "stage_type": "TASK", "tasks": [
        {"task_id": 1, "title": "A", "required": true, "amount": 1, "navigation_hook": {"name": "deep_link", "deep_link_params": ["No/Such", "nor_this"]}},
        {"task_id": 2, "title": "B", "required": true, "amount": 1, "navigation_hook": {"name": "deep_link"}},
        {"task_id": 3, "title": "C", "required": true, "amount": 1, "navigation_hook": {"name": "fly"}}]})");
    ReceiveRun(5, 901, 911);
    PresentStage(5);
    for (const char* task : {"A", "B", "C"}) {
        player.ScrollTo("Stage", task);
        player.TapInCell(task, "Go");
        player.Settle();
        // Errors are taken after each tap, so every hook has to report its own failure.
        EXPECT_THAT(log.TakeErrors(), testing::Not(IsEmpty())) << task;
        // A hook may have closed the stage screen although it led nowhere, and the next task needs
        // it open.
        if (!ShowsStageScreen())
            PresentStage(5);
    }
}

TEST_F(StoryQuestScreens, WhoeverStartsAQuestAgainSeesTheNewRun) {
    ReceiveQuests(QuestJson(901, "Chores", 911), TaskJson(911, "Sweep"));
    StoryQuestService::StartStoryQuest(901, playerId);
    // The answer holds two runs of quest 901: 5 has ended and 6 is in progress. No screen was open
    // before, so the start itself has to open one, and it must not settle on the ended run.
    TakeCall("game/quests/start_story_quest/").Answer(R"({"story_quests": {"instances": {
        "5": {"instance_id": 5, "quest_id": 901, "stage_instance_id": 5, "result": 2, "end_date": 50},
        "6": {"instance_id": 6, "quest_id": 901, "stage_instance_id": 6}}, "stage_instances": {
        "5": {"instance_id": 5, "quest_instance_id": 5, "stage_id": 911, "result": 2},
        "6": {"instance_id": 6, "quest_instance_id": 6, "stage_id": 911}}}})");
    player.Settle();
    EXPECT_TRUE(ShowsStageScreen());
}

} // namespace
} // namespace Pellory

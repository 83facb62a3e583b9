/*
 * Checks the gauntlet, a milestone quest with quests for its days, through the model that gathers
 * them, the HUD and the dialog. The fixture builds the quests and stages as JSON, and the runs
 * received afterwards make the model appear, change and vanish. Tests of the model subscribe the
 * manager before they send runs, then read the model's widget data.
 */
#include "engine/scene/scene_node.h"
#include "game/events/ui/gauntlet/gauntlet_quest_hud_populator.h"
#include "game/events/ui/gauntlet/gauntlet_quest_reactive_model_manager.h"
#include "tests/game/harness/spy.h"
#include "tests/game/harness/writable.h"
#include "tests/game/story/story_quest_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Gauntlets = GauntletQuestReactiveModelManager;

/// Quest 900 has the gauntlet's milestones: the stages 10, 20 and 30, which cost 10, 20 and 30 points. The gauntlet's
/// other quests are groups of tasks. For example, quest 912 is the second group of day 1.
class GauntletTest : public StoryQuestScreenTest {
protected:
    void SetUp() override {
        StoryQuestScreenTest::SetUp();
        // The tables already hold quests, so their view is overwritten to keep them from being
        // taken for gauntlet ones.
        for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests)
            Writable(*quest).uiView = "";
    }

    // Doubled braces make Format write a literal one. The view id is 100 for the milestone quest
    // and the place for the others.
    static std::string QuestJson(int id, int viewId) {
        return Format(R"("{0}": {{"quest_id": {0}, "ui_view": "GAUNTLET", "ui_view_id": {1}}})", id, viewId);
    }

    static std::string StageJson(int id, int questId, const std::string& tasks, const std::string& rewards = "") {
        return Format(R"("{0}": {{"stage_id": {0}, "quest_id": {1}, "stage_type": "TASK", "tasks": [{2}],
                          "rewards": [{3}]}})",
                      id, questId, tasks, rewards);
    }

    // A place is ten times the day plus the group, so 12 gives quest 912 and a stage with the same
    // id. Of the milestone stages, just the last rewards shards.
    void ReceiveGauntlet(const std::vector<int>& places, const std::string& dayTasks = R"({"amount": 5})") {
        const char* points = R"({{"task_id": {0}, "required": true, "amount": {0}}})";
        const char* shards = R"({"reward_type": 8, "reward_id": 4, "amount": 1})";
        std::string quests = QuestJson(900, 100);
        std::string stages = StageJson(10, 900, Format(points, 10)) + "," + StageJson(20, 900, Format(points, 20)) +
                             "," + StageJson(30, 900, Format(points, 30), shards);
        for (const int place : places) {
            quests += "," + QuestJson(900 + place, place);
            stages += "," + StageJson(900 + place, 900 + place, dayTasks, shards);
        }
        ReceiveQuests(quests, stages);
    }

    static DictionaryRef Data() { return Gauntlets::Instance().Model()->ToWidgetData({}); }

    static std::vector<Value> Column(const DictionaryRef& data, const char* list, const char* key) {
        std::vector<Value> column;
        for (const Value& cell : data.At(list).AsList())
            column.push_back(cell.Get(key));
        return column;
    }
};

TEST_F(GauntletTest, TheModelFollowsTheServerFromTheFirstDayToTheEnd) {
    ReceiveGauntlet({12, 11, 21});
    Gauntlets& gauntlets = Gauntlets::Instance();
    gauntlets.Subscribe();
    EXPECT_FALSE(gauntlets.Model());
    Spy started(gauntlets.QuestStarted()), ended(gauntlets.QuestEnded());

    ReceiveRun(1, 900, 20);
    ReceiveRun(2, 911, 911);
    EXPECT_EQ(started.TakeCount(), 1);
    EXPECT_EQ(gauntlets.Model()->HeroId(), 4);
    Spy model(*gauntlets.Model());
    // Stage 10 is over and stage 20 stands at 5, so 10 + 5 of 10 + 20 + 30 points are done: 15/60,
    // or 0.25. Both tables arrive together and may notify just once.
    ReceiveRows(R"("stage_instances": {"3": {"instance_id": 3, "quest_instance_id": 1, "stage_id": 10, "result": 2}},
                   "stage_instance_progressions": {"1": {"20": {"amount": 5}}})");
    EXPECT_EQ(model.TakeCount(), 1);
    const DictionaryRef data = Data();
    EXPECT_EQ(data.At("quest_progress"), Value(0.25f));
    EXPECT_EQ(data.At("text_progress"), Value("15/60"));
    // Thresholds add up, 10 and then 30, and the last cell shows the overall progress text instead
    // of 60.
    EXPECT_THAT(Column(data, "progress_thresholds", "task_progress_required_number"),
                ElementsAre(Value(10), Value(30), Value("15/60")));
    EXPECT_THAT(Column(data, "days_tabs", "is_started"), ElementsAre(Value(true), Value(false)));
    EXPECT_THAT(Column(data, "trials_tabs", "tab_index"), ElementsAre(Value(ListRef{1}), Value(ListRef{2})));

    // The second SetDay changes nothing and is silent, which leaves 2 notifications. Changing the
    // day also puts the group back to 1.
    gauntlets.Model()->SetTrialsGroup(2);
    gauntlets.Model()->SetDay(2);
    gauntlets.Model()->SetDay(2);
    EXPECT_EQ(model.TakeCount(), 2);
    EXPECT_EQ(gauntlets.Model()->SelectedTrialsGroup(), 1);

    ReceiveRows(
        R"("instances": {"1": {"instance_id": 1, "quest_id": 900, "stage_instance_id": 1, "end_date": 9, "result": 3}})");
    EXPECT_EQ(model.TakeCount(), 1) << "though no stage has changed";
    EXPECT_TRUE(gauntlets.Model()->IsFailed());
    EXPECT_EQ(ended.TakeCount(), 0);
    // A failed run keeps its model and doesn't count as ended. That comes when run 4 takes its
    // place, and again when no run is left.
    ReceiveRun(4, 900, 10);
    EXPECT_EQ(ended.TakeCount(), 1) << "since another run has nothing of the last one's progress";
    EXPECT_EQ(Data().At("text_progress"), Value("0/60"));
    ReceiveRows(R"("instances": {"1": null, "4": null})");
    EXPECT_EQ(ended.TakeCount(), 1);
    EXPECT_FALSE(gauntlets.Model());
}

TEST_F(GauntletTest, EachGauntletHasOnlyItsOwnDays) {
    ReceiveGauntlet({11, 21, 31});
    const char* other = R"(, "viewing_prerequisites": {"story_quests_started": {"ge": ["950", 1]}}})";
    const std::string ofOther = QuestJson(931, 31);
    // The closing brace of quest 931 is cut off so that a prerequisite can be appended, which ties
    // the quest to gauntlet 950. Day 3 must then be missing here.
    ReceiveQuests(QuestJson(950, 100) + "," + ofOther.substr(0, ofOther.size() - 1) + other, "");
    Gauntlets::Instance().Subscribe();
    const auto startedDays = [] { return Column(Data(), "days_tabs", "is_started"); };
    ReceiveRun(1, 900, 10, {}, {{"start_date", 100}});
    ReceiveRun(2, 911, 911, {{"result", 2}}, {{"start_date", 100}, {"end_date", 150}});
    ReceiveRun(3, 921, 921, {{"result", 2}}, {{"start_date", 200}, {"end_date", 250}});
    EXPECT_THAT(startedDays(), ElementsAre(Value(true), Value(true)));

    // The first run now ends at 300 and a new one starts at 400. Day 1 gets a run from 400, while
    // day 2's began at 200 and belongs to the past gauntlet.
    ReceiveRun(1, 900, 10, {}, {{"start_date", 100}, {"end_date", 300}});
    ReceiveRun(4, 900, 10, {}, {{"start_date", 400}});
    ReceiveRun(5, 911, 911, {}, {{"start_date", 400}});
    EXPECT_THAT(startedDays(), ElementsAre(Value(true), Value(false)));
}

TEST_F(GauntletTest, TheHudShowsAGauntletUntilItHasEndedOrWasRemoved) {
    ReceiveGauntlet({11});
    const Ref<SceneNode> node = SceneNode::Create("Gauntlet");
    const auto hud = node->AddComponent<GauntletQuestHudPopulator>();
    RunFrames();
    const auto isShown = [&] { return hud->GetData().At("show_gauntlet_hud") == Value(true); };
    EXPECT_FALSE(isShown());
    ReceiveRun(1, 900, 10);
    EXPECT_TRUE(isShown());
    ReceiveRows(R"("instances": {"1": null})");
    EXPECT_FALSE(isShown());
    ReceiveRun(2, 900, 10);
    EXPECT_TRUE(isShown());
    // Unlike the removal above, the row stays here and gets an end date, which must hide the HUD
    // too.
    ReceiveRows(
        R"("instances": {"2": {"instance_id": 2, "quest_id": 900, "stage_instance_id": 2, "end_date": 9, "result": 2}})");
    EXPECT_FALSE(isShown());
}

TEST_F(GauntletTest, AllOptionalTasksAreListedAndAnyOneCounts) {
    // Task 4 waits for quest 900, which is still running, so 3 of 4 tasks are done. That is enough
    // to collect, as both required tasks and one optional one are among them.
    ReceiveGauntlet({11}, R"({"task_id": 1, "required": true}, {"task_id": 2, "required": true},
        {"task_id": 3}, {"task_id": 4, "requirements": {"story_quests_completed": {"ge": ["900", 1]}}})");
    Gauntlets::Instance().Subscribe();
    ReceiveRun(1, 900, 10);
    ReceiveRun(2, 911, 911);
    const Value task = Data().At("task_list").AsList()[0];
    EXPECT_EQ(task.Get("task_progress_completed_number"), Value(3));
    EXPECT_EQ(task.Get("task_progress_required_number"), Value(4));
    EXPECT_EQ(task.Get("can_collect_rewards"), Value(true));
}

TEST_F(GauntletTest, BrokenQuestsAreLeftOut) {
    // Place 5 has no day, day 3 is absent and day 2 has just its second group, so days 1 and 4
    // remain.
    ReceiveGauntlet({11, 22, 41, 5});
    ReceiveQuests("", R"("1": {"stage_id": 1, "quest_id": 911, "stage_type": "DIALOGUE"})");
    // Replacing the milestone stages removes their tasks and shards. Progress must be 0 although
    // the total is 0 too, and there is no hero even though the day stages still reward shards.
    ReceiveQuests("", R"("10": {"stage_id": 10}, "20": {"stage_id": 20}, "30": {"stage_id": 30})");
    Gauntlets::Instance().Subscribe();
    ReceiveRun(1, 900, 10);
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("Stage 1 of the gauntlet's quest 911 has no tasks"),
                            HasSubstr("quest 905 has no place in a day"), HasSubstr("day 3 is missing"),
                            HasSubstr("day 2 lacks its first trials group")));
    const DictionaryRef data = Data();
    EXPECT_EQ(data.At("quest_progress"), Value(0.0f));
    EXPECT_EQ(data.At("has_hero_id"), Value(false));
    EXPECT_THAT(Column(data, "days_tabs", "number"), ElementsAre(Value(1), Value(4)));
    EXPECT_EQ(data.At("task_list").AsList().Count(), 1);
}

using GauntletScreen = WithInterface<GauntletTest>;

TEST_F(GauntletScreen, AFinishedTaskWithoutRewardsCanBeCompleted) {
    ReceiveGauntlet({11});
    // Replaces the day's stage with one that has no rewards, so there is nothing to collect when
    // its task is done.
    ReceiveQuests("", StageJson(911, 911, R"({"task_id": 1, "required": true, "amount": 1})"));
    ReceiveRun(1, 900, 10);
    ReceiveRun(2, 911, 911, {{"result", 1}});
    Present({"Events/GauntletQuestDialog", "dialog"});
    player.Tap("Done");
    // The id sent is that of the day's run, 2, not of the gauntlet's run 1.
    EXPECT_THAT(TakeCall("game/quests/complete_story_quest_stage/").Body(), HasSubstr("quest_instance_id=2"));
}

} // namespace
} // namespace Pellory

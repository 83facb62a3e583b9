/*
 * The tests fill display dictionaries from quest tables and player progress, then compare single
 * keys with the values the widgets should get. Each test first receives quests and stages, then
 * runs and progress rows, and then calls the populator, because a card is worked out from what has
 * been received by that moment. Some tests fill the same dictionary again to see what changes and
 * which list objects are kept. Others start with a fresh one, so that nothing left from an earlier
 * call can hide a missing value.
 */
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "runtime/codec.h"
#include "tests/game/story/story_quest_fixture.h"

namespace Pellory {
namespace {

using Populator = StoryQuestWidgetDataPopulator;
using testing::ElementsAre;
using testing::HasSubstr;

// Adds shortcuts that call the populator for a run, a stage or a task and hand back something
// short enough to compare.
class StoryQuestWidgetData : public StoryQuestScreenTest {
protected:
    // Starts from an empty dictionary on every call. An empty result therefore means that the
    // populator wrote nothing at all for this run.
    DictionaryRef CardOf(int runId) {
        const DictionaryRef card;
        Populator::PopulateStoryQuestInstance(card, Run(runId));
        return card;
    }

    // Reduces the cells of a stage to their identifiers, in order, with " done" after the finished
    // ones. The run may be null, which shows the tasks as they look without any progress.
    std::vector<std::string> TaskCells(int stageId, const Ref<StoryQuestStageInstance>& run) {
        const ListRef cells;
        Populator::PopulateTaskGroups(cells, *Stage(stageId).Cast<StoryQuestTaskStage>(), run, setting, true);
        std::vector<std::string> lines;
        for (const Value& cell : cells) {
            // Either of the two flags marks a cell as done, so that single tasks, subtasks and the
            // head of a group can be compared in the same way.
            const bool isDone = cell.Get("is_task_completed") == true || cell.Get("is_multitask_achieved") == true;
            lines.push_back(cell.Get("cell_identifier").AsText() + (isDone ? " done" : ""));
        }
        return lines;
    }

    // The index is the position in the stage's task list, counted from 0, and not the task id:
    // index 2 of stage 902 is task 3. The null arguments mean that the row is filled without a run
    // or its progress.
    DictionaryRef TaskRow(int stageId, int index) {
        const DictionaryRef row;
        Populator::PopulateTask(row, Stage(stageId).Cast<StoryQuestTaskStage>()->tasks.at(index), nullptr, nullptr,
                                true);
        return row;
    }

    const StoryQuestDisplaySetting setting;
};

/// Stage 901 has one group of tasks. Two of them are required, and the third is optional. Stage 902 has two groups.
constexpr const char* taskStages = R"(
    "901": {"quest_id": 900, "stage_id": 901, "stage_type": "TASK", "title": "Tidy Up",
        "rewards": [{"reward_type": 2, "reward_id": 1, "amount": 5}], "tasks": [
        {"task_id": 1, "title": "Sweep", "required": true, "amount": 1500, "sort_rank": 1},
        {"task_id": 2, "title": "Dust", "description": "Everywhere", "required": true, "amount": 2, "sort_rank": 2,
         "navigation_hook": {"name": "deep_link", "button_text": "Look"}},
        {"task_id": 3, "title": "Whistle", "amount": 1, "sort_rank": 3}]},
    "902": {"quest_id": 900, "stage_id": 902, "stage_type": "TASK", "tasks": [
        {"task_id": 1, "task_group_id": 1, "required": true, "amount": 1, "sort_rank": 1},
        {"task_id": 2, "task_group_id": 1, "required": true, "amount": 1, "sort_rank": 2},
        {"task_id": 3, "task_group_id": 2, "required": true, "requirements": {"story_quests_completed": {"ge": ["1", 1]}},
         "sort_rank": 3}]},
    "903": {"quest_id": 900, "stage_id": 903, "stage_type": "TASK"})";

TEST_F(StoryQuestWidgetData, ACardFollowsItsStageFromTaskToTask) {
    ReceiveQuests(R"("900": {"quest_id": 900, "title": "Spring", "ui_view": "STORY QUEST", "starting_stage_id": 901})",
                  taskStages);
    const DictionaryRef card;
    Populator::PopulateUnstartedStoryQuest(card, Quest(900));
    EXPECT_EQ(card["display_text"], "Spring");
    EXPECT_EQ(card["is_unstarted"], true);
    EXPECT_EQ(card["quest_level"], "1");
    EXPECT_EQ(card["has_quest_level"], false);
    EXPECT_FALSE(card.Find("task_progress"));

    // The arguments are the run, its quest and its stage. Progress rows are then keyed by run id
    // and, inside that, by task id.
    ReceiveRun(5, 900, 901);
    ReceiveRows(R"("stage_instance_progressions": {"5": {"1": {"amount": 300}}})");
    Populator::PopulateStoryQuestInstance(card, Run(5));
    // This handle is kept so that the end of the test can check that later calls refill the same
    // list object.
    const ListRef rewards = card["reward_list"].AsList();
    EXPECT_EQ(rewards.Count(), 1);
    EXPECT_EQ(card["display_text"], "Sweep");
    EXPECT_EQ(card["task_progress_completed_number"], "300");
    EXPECT_EQ(card["task_progress_required_number"], "1,500");
    // 300 of 1500 is 0.2, which leaves 1200.
    EXPECT_EQ(card["task_progress"], 0.2f);
    EXPECT_EQ(card["task_absolute_progress_left"], 1200);
    EXPECT_EQ(card["has_deep_link"], false);
    // The optional task counts here as well: stage 901 has two required tasks and one optional
    // one, which makes 3.
    EXPECT_EQ(card["stage_progress_required_number"], 3);

    // With 1500 of 1500 the first task is finished, so the card moves on to the next one by sort
    // rank. That one has a navigation hook, which supplies the link and the button text.
    ReceiveRows(R"("stage_instance_progressions": {"5": {"1": {"amount": 1500}}})");
    Populator::PopulateStoryQuestInstance(card, Run(5));
    EXPECT_EQ(card["display_text"], "Dust");
    EXPECT_EQ(card["has_deep_link"], true);
    EXPECT_EQ(card["navigate_button_text"], "Look");
    EXPECT_EQ(card["stage_progress_completed_number"], 1);
    EXPECT_EQ(card["can_complete_stage"], false);

    // This message names only tasks 2 and 3, but task 1 must keep its 1500, or the stage could not
    // reach 3 of 3. With no task left to show, the title falls back to that of the stage.
    ReceiveRows(R"("stage_instance_progressions": {"5": {"2": {"amount": 2}, "3": {"amount": 1}}})");
    Populator::PopulateStoryQuestInstance(card, Run(5));
    EXPECT_EQ(card["display_text"], "Tidy Up");
    EXPECT_EQ(card["can_complete_stage"], true);
    EXPECT_EQ(card["can_collect_rewards"], true);
    EXPECT_EQ(card["stage_progress"], 1);
    // The list must be the same object as before, not an equal copy, so a widget that holds it
    // stays connected to the card.
    EXPECT_TRUE(card["reward_list"].AsList().IsSameAs(rewards));

    // Progress is still full here. What takes away the offer to complete the stage is the result
    // of the run.
    ReceiveRun(5, 900, 901, {{"result", QuestResult::RESULT_COMPLETED}, {"rewards_collected", true}});
    Populator::PopulateStoryQuestInstance(card, Run(5));
    EXPECT_EQ(card["is_success"], true);
    EXPECT_EQ(card["can_complete_stage"], false);
}

TEST_F(StoryQuestWidgetData, TaskGroupsAreFramedOnlyWhereThereIsAChoiceOfTasks) {
    ReceiveQuests(R"("900": {"quest_id": 900})", taskStages);
    // Three tasks in a single group get no frame, because there is no other group to choose
    // instead. Without a run none of them is done.
    EXPECT_THAT(TaskCells(901, nullptr), ElementsAre("single_task", "single_task", "single_task"));
    ReceiveRun(5, 900, 902);
    EXPECT_EQ(CardOf(5)["stage_progress_completed_number"], 0);
    // Task 3 of stage 902 has requirements but no amount. It is shown as needing 1, with an empty
    // bar.
    EXPECT_EQ(TaskRow(902, 2)["task_progress_required_number"], 1);
    EXPECT_EQ(TaskRow(902, 2)["task_progress"], 0.0f) << "only what is counted has a bar";
    // Finishing tasks 1 and 2 completes the first group. Its head and both subtasks are marked,
    // while the closing cell carries no mark. The second group has just one task, so it follows
    // the "or" without a frame.
    ReceiveRows(R"("stage_instance_progressions": {"5": {"1": {"amount": 1}, "2": {"amount": 1}}})");
    EXPECT_THAT(TaskCells(902, StageRun(5)),
                ElementsAre("multi_task_top done", "multi_subtask done", "multi_subtask done", "multi_task_bottom",
                            "or", "single_task"));
    // The groups are alternatives, so one finished group is enough: the stage shows 1 of 1,
    // although task 3 is still open.
    EXPECT_EQ(CardOf(5)["stage_progress_completed_number"], 1);
    EXPECT_EQ(CardOf(5)["stage_progress_required_number"], 1);
}

TEST_F(StoryQuestWidgetData, WhatTheTablesLackCostsNoMoreThanItsCard) {
    ReceiveQuests(
        R"("900": {"quest_id": 900, "title": "Lost", "starting_stage_id": 999, "style": {"reward_list": [1]}})",
        taskStages);
    // Run 5 has a known quest but an unknown stage, and run 6 a known stage but an unknown quest.
    // Either gap leaves the card empty.
    ReceiveRun(5, 900, 999);
    ReceiveRun(6, 999, 901);
    EXPECT_TRUE(CardOf(5).IsEmpty());
    EXPECT_TRUE(CardOf(6).IsEmpty());
    const DictionaryRef card;
    Populator::PopulateUnstartedStoryQuest(card, Quest(900));
    EXPECT_EQ(card["display_text"], "Lost");
    // The style of the quest brings a reward list of its own, [1], but the card must show the
    // rewards of the starting stage, and here there are none.
    EXPECT_TRUE(card["reward_list"].AsList().IsEmpty());
    // The style record is shared table data. If the populator cleared the list it found there
    // instead of using another, this value would be lost for later cards too.
    EXPECT_EQ(Quest(900)->style.Get("reward_list"), ListRef{1});

    // A stage without tasks still gets a card, with progress 0 instead of a division by zero. It
    // logs one error, and the missing rows above must not have added any.
    ReceiveRun(7, 900, 903);
    EXPECT_EQ(CardOf(7)["stage_progress"], 0);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("without TaskGroups detected. questId:900 stageId:903")));
}

TEST_F(StoryQuestWidgetData, AChoiceShowsWhatItTakes) {
    // The record is read through its base class, and the stage type decides which class is
    // created. The cast relies on that.
    const auto stage = FromJson<Ref<StoryQuestStage>>(R"({"stage_type": "CHOICE", "choices": [
        {"choice_id": 1, "description": "Wait"},
        {"choice_id": 2, "costs": [{"reward_type": 2, "reward_id": 1, "amount": 5}]},
        {"choice_id": 3, "prerequisites": {"story_quests_completed": {"ge": ["1", 1]}}}]})")
                           .Cast<StoryQuestChoiceStage>();
    const DictionaryRef data;
    Populator::PopulateChoices(data, stage->choices);
    const ListRef cells = data["choice_list"].AsList();
    EXPECT_EQ(cells.Count(), 3);
    // The first choice has neither costs nor prerequisites, so it is open. The second is closed by
    // its cost of 5 and the third by an unmet prerequisite.
    EXPECT_EQ(cells[0].Get("can_choose"), true);
    EXPECT_EQ(cells[0].Get("choose_params"), ListRef{1});
    EXPECT_EQ(cells[1].Get("can_choose"), false);
    EXPECT_EQ(cells[1].Get("cost").Get("cost_require_amount_number"), 5);
    EXPECT_EQ(cells[2].Get("can_choose"), false);

    // An empty list of choices must clear what the previous call left. The check goes through the
    // old handle, so the list has to be emptied in place, not replaced.
    Populator::PopulateChoices(data, {});
    EXPECT_TRUE(cells.IsEmpty());
    EXPECT_EQ(data["has_choices"], false);
}

TEST_F(StoryQuestWidgetData, TheMileageCardAddsUpTheTiers) {
    // Asks for the widget data anew on each call and joins one key of all tiers, with a space
    // after each value. One string thus shows both the order and the number of tiers.
    const auto collect = [](const char* key) {
        std::string text;
        for (const Value& tier : Populator::GetCumulativeDailyWidgetData()->At("tier_list").AsList())
            text += tier.Get(key).ToString() + " ";
        return text;
    };
    ReceiveQuests(
        R"("900": {"quest_id": 900, "starting_stage_id": 911, "active": true, "cooldown_duration": 60,
                             "duration": 60, "style": {"is_cumulative_daily": true}},
                     "1": {"quest_id": 1}, "2": {"quest_id": 2})",
        R"("911": {"stage_id": 911, "stage_type": "TASK", "success_next_stage_id": 912, "tasks": [{"task_id": 1, "amount": 10}]},
                     "912": {"stage_id": 912, "stage_type": "TASK", "success_next_stage_id": 913, "tasks": [{"task_id": 2, "amount": 20}]},
                     "913": {"stage_id": 913, "stage_type": "TASK", "tasks": [{"task_id": 3, "amount": 30}]})");
    // Before the quest has a run, all three tiers count as achieved.
    EXPECT_EQ(collect("is_achieved"), "True True True ");

    // The doubled braces are literal ones for the formatter, and {0} takes the current time, so
    // the quest has only just started.
    ReceiveRows(Format(R"("results": {{"900": {{"quest_id": 900, "last_started_date": {0}}}}})", Now()));
    ReceiveRun(5, 900, 912);
    ReceiveRows(R"("stage_instance_progressions": {"5": {"2": {"amount": 15}}})");
    EXPECT_EQ(collect("is_achieved"), "True False False ");
    EXPECT_EQ(collect("is_collectable"), "False False False ");
    // The tiers follow the chain of stages, and each adds its amount to the sum before it: 10,
    // then 10 + 20 = 30, then 30 + 30 = 60.
    EXPECT_EQ(collect("required_amount"), "10 30 60 ");
    // The run is in the second stage, so the first counts in full: 10 + 15 = 25. That is below 30,
    // so the second tier is not yet achieved.
    EXPECT_EQ(Populator::GetCumulativeDailyWidgetData()->At("collective_progression"), 25);

    // 10 + 20 reaches 30, which makes the second tier collectable. The first is not, since the run
    // has already left that stage, and the quest is not complete while the third is open.
    ReceiveRows(R"("stage_instance_progressions": {"5": {"2": {"amount": 20}}})");
    EXPECT_EQ(collect("is_collectable"), "False True False ");
    EXPECT_EQ(Populator::GetCumulativeDailyWidgetData()->At("cumulative_daily_quest_complete"), false);
}

} // namespace
} // namespace Pellory

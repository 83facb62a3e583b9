/*
 * Fills the dictionaries from which quest cards and choice cells are drawn. `PopulateStoryQuest`
 * writes the part common to started and unstarted quests: it sets defaults, copies the styles, and
 * then lets the type of the current stage fill in its own keys. The two functions for started and
 * unstarted quests call it first and then write their state flags, progress and timer over the
 * result. The same dictionary can be filled again for another quest, so keys that only some cases
 * write have to be reset before those cases run.
 */
#include "game/story/ui/quests/story_quest_widget_data_populator.h"

#include "foundation/collections/list_extension.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_utils.h"

namespace Pellory {
namespace {

using StageType = StoryQuestStage::StageType;

// Completed and required counts of a stage. The default of 0 of 0 stands for a stage without
// measurable progress.
struct Progress {
    int completed = 0;
    int required = 0;

    // The check for zero keeps the default value from dividing by zero: 3 of 4 gives 0.75, and 0
    // of 0 gives 0.
    float Fraction() const {
        return required > 0 ? static_cast<float>(completed) / static_cast<float>(required) : 0.0f;
    }
};

DictionaryRef LinkParamsOf(const StoryQuest& quest) {
    return {{"quest_id", std::to_string(quest.questId)}};
}

// Writes the keys of a single task into the card itself, so the card takes over the task's title,
// progress and link. If there is no incomplete task, the defaults from `PopulateStoryQuest`
// remain.
void PopulateNextTask(const DictionaryRef& data, const StoryQuestTaskStage& stage,
                      const Ref<StoryQuestStageInstance>& stageInstance) {
    const TaskProgressions progressions = StoryQuestStageInstanceExtension::GetProgressions(*stageInstance);
    if (const auto task = StoryQuestTaskStageExtension::GetNextIncompleteTask(stage, progressions))
        StoryQuestWidgetDataPopulator::PopulateTask(data, task, progressions.Get(task->taskId), stageInstance,
                                                    /*showDeepLinks=*/true);
}

/// Writes the widget data about what the player can do in this stage, such as the title of the next task.
void PopulateStageKeys(const DictionaryRef& data, const Ref<StoryQuestStage>& stage,
                       const Ref<StoryQuestStageInstance>& stageInstance) {
    if (const Ref<StoryQuestTaskStage> taskStage = stage.As<StoryQuestTaskStage>()) {
        // Once the stage is ready for completion, no task is written. The task title then stays
        // empty, and `PopulateStoryQuest` shows the title of the stage instead.
        if (stageInstance && !StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance))
            PopulateNextTask(data, *taskStage, stageInstance);
    } else if (stage && stage->stageType == StageType::CHOICE) {
        data["task_title_text"] = LocalizedString("Make a Choice!");
    } else if (stage && stage->stageType == StageType::DIALOGUE) {
        // This is also true if there is a conversation of another quest. `StoryQuestHudPopulator` replaces it with its
        // own value.
        data["can_start_conversation"] = !ConversationStore::Instance().storyQuestConversations.IsEmpty();
    }
}

// Stages that aren't task stages, and task stages without groups, yield 0 of 0. With several
// groups the result is 0 of 1 or 1 of 1. With a single group it counts tasks: if two of three
// required tasks are done and the optional tasks count as completed, the result is 2 + 1 = 3 of 4.
Progress StageProgressOf(const Ref<StoryQuestStage>& stage, const StoryQuestStageInstance& stageInstance) {
    const Ref<StoryQuestTaskStage> taskStage = stage.As<StoryQuestTaskStage>();
    if (!taskStage)
        return {};
    const auto groups = StoryQuestTaskStageExtension::GetTaskGroups(*taskStage);
    if (groups.empty()) {
        Logging::LogError("StoryQuestTaskStage without TaskGroups detected. questId:{0} stageId:{1}", stage->questId,
                          stage->stageId);
        return {};
    }
    // The player needs to complete only one of several groups, so their tasks can't be added up.
    if (groups.size() > 1)
        return {StoryQuestStageInstanceExtension::IsReadyForCompletion(stageInstance) ? 1 : 0, 1};
    const StoryQuestStageTaskGroup& group = groups.front();
    const TaskProgressions progressions = StoryQuestStageInstanceExtension::GetProgressions(stageInstance);
    // All optional tasks together count as one, also in `GetRequiredTaskCount`.
    const bool hasOptionalDone =
        !group.optionalTasks.empty() && StoryQuestTaskStageExtension::AreOptionalTasksCompleted(group, progressions);
    // The bool adds 1 or 0. The check for an empty list above matters because a group without
    // optional tasks must not get this extra point, whatever `AreOptionalTasksCompleted` returns
    // for it.
    return {StoryQuestTaskStageExtension::GetRequiredTasksCompletedCount(group, progressions) + hasOptionalDone,
            group.GetRequiredTaskCount()};
}

void PopulateStageProgress(const DictionaryRef& data, const Progress& progress) {
    data["stage_progress_completed_number"] = progress.completed;
    data["stage_progress_required_number"] = progress.required;
    data["stage_progress"] = progress.Fraction();
}

/// Returns the timer for the deadline of the stage, or else for the deadline of the quest. Null if neither has a
/// deadline.
Ref<AbstractTimerTracker> DeadlineOf(const StoryQuestInstance& instance, const StoryQuestStageInstance& stageInstance) {
    if (!StoryQuestStageInstanceExtension::IsEndless(stageInstance))
        return StoryQuestStageInstanceExtension::GetTimerTracker(stageInstance);
    return StoryQuestInstanceExtension::IsEndless(instance) ? nullptr
                                                            : StoryQuestInstanceExtension::GetTimerTracker(instance);
}

// A null tracker is a valid input and means that there is no deadline. `PopulateWidgetData` is
// still called then, so that "quest_timer" is written again in either case.
void PopulateTimer(const DictionaryRef& data, const Ref<AbstractTimerTracker>& tracker) {
    data["has_quest_timer"] = tracker != nullptr;
    data["quest_timer"] =
        TimerWidgetPopulator::PopulateWidgetData(data.Get("quest_timer").AsOrDefault<DictionaryRef>(), tracker);
}

} // namespace

void StoryQuestWidgetDataPopulator::PopulateStoryQuest(const DictionaryRef& data, const Ref<StoryQuest>& quest,
                                                       const Ref<StoryQuestInstance>& questInstance) {
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(quest, questInstance);
    data["is_story"] = quest->uiView == UIView::STORY_QUEST;
    // These two are defaults for quests whose styles don't name a quest giver. They must be set
    // before the styles are copied, or they would erase the styles' values.
    data["quest_giver_name_text"] = "";
    data["quest_giver_image_address"] = nullptr;
    // The quest's style can replace values of the stage's style.
    if (stage)
        stage->style.CopyTo(data);
    quest->style.CopyTo(data);
    // The titles are written after the styles, so a style that contains one of these keys can't
    // replace them.
    data["quest_title_text"] = quest->title;
    data["stage_title_text"] = stage ? stage->title : "";
    data["stage_description_text"] = stage ? stage->description : "";
    // `PopulateStageKeys` writes only the keys that its case needs. Without this reset, a card
    // that is filled again would keep the task title or the conversation flag of the quest it
    // showed before.
    data["task_title_text"] = "";
    data["has_task_progress"] = false;
    data["has_deep_link"] = false;
    data["can_start_conversation"] = false;
    // Hands over the list that is already in the data to be refilled. A stage that is null passes
    // no rewards, so an unknown stage doesn't keep the rewards of the previous one.
    const ListRef listToRefill = data.Get("reward_list").AsOrDefault<ListRef>();
    data["reward_list"] = RewardDetailWidgetDataFactory::PopulateRewardDescriptions(
        listToRefill, stage ? stage->rewards : std::vector<Ref<StoryQuestStageReward>>(),
        /*shouldRemoveHiddenRewards=*/true, /*useSubCellIdentifiers=*/true);
    PopulateStageKeys(data, stage, stageInstance);

    const std::string level = quest->style.Get("quest_level").AsOrDefault<std::string>();
    // The level falls back to "1", while "has_quest_level" tells whether the quest's style really
    // defines one.
    data["quest_level"] = level.empty() ? "1" : level;
    data["has_quest_level"] = !level.empty();
    // `PopulateStageKeys` may have set this text, for example to the title of the next task.
    const bool hasTaskTitle = !data.Get("task_title_text").AsOrDefault<std::string>().empty();
    // A task title takes precedence over the stage title. A choice stage, for example, shows "Make
    // a Choice!" here, and a dialogue stage, which sets no task title, shows its own title.
    const Value displayText = data.Get(hasTaskTitle ? "task_title_text" : "stage_title_text");
    data["display_text"] = displayText;
    data["navigation_link_params"] = LinkParamsOf(*quest);
}

void StoryQuestWidgetDataPopulator::PopulateStoryQuestInstance(const DictionaryRef& data,
                                                               const Ref<StoryQuestInstance>& questInstance) {
    const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*questInstance);
    const auto [stage, stageInstance] = StoryQuestUtils::GetCurrentStage(quest, questInstance);
    // Leaves before the first write, so the data keeps its former content if something is unknown.
    if (!quest || !stage || !stageInstance)
        return;
    const bool isReady = StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);
    const bool isEnded = StoryQuestInstanceExtension::IsEnded(*questInstance);
    const bool isTask = stage->stageType == StageType::TASK;
    // Must come before the flags below, because it copies the styles into the same dictionary and
    // could otherwise overwrite them.
    PopulateStoryQuest(data, quest, questInstance);
    data["is_unviewed"] = StoryQuestInstanceExtension::IsUnviewed(*questInstance);
    data["is_unstarted"] = false;
    data["is_completed"] = StoryQuestInstanceExtension::IsCompleted(*questInstance);
    data["is_ended"] = isEnded;
    // A stage is ongoing only while it isn't ready and the quest hasn't ended. A quest that ended
    // before its stage was ready is therefore neither ongoing nor completable.
    data["is_stage_ongoing"] = !isReady && !isEnded;
    data["can_complete_stage"] = isReady;
    // Stricter than "can_complete_stage": a stage without rewards, or one whose rewards have been
    // collected, can be ready with nothing to collect.
    data["can_collect_rewards"] = isReady && !stage->rewards.empty() && !stageInstance->rewardsCollected;
    data["is_success"] = isReady || StoryQuestStageInstanceExtension::IsCompleted(*stageInstance);
    data["show_progress_bars"] = isTask;
    data["is_highlighted_task"] = quest->style.Get("highlight").AsOr(false);
    data["has_stage_progress"] = isTask;
    // Also called for stages without tasks, which write 0 of 0 and so replace the numbers of a
    // previous quest. "has_stage_progress" is false for them.
    PopulateStageProgress(data, StageProgressOf(stage, *stageInstance));
    PopulateTimer(data, DeadlineOf(*questInstance, *stageInstance));
}

void StoryQuestWidgetDataPopulator::PopulateUnstartedStoryQuest(const DictionaryRef& data,
                                                                const Ref<StoryQuest>& quest) {
    PopulateStoryQuest(data, quest, /*questInstance=*/nullptr);
    // Replaces the text chosen by `PopulateStoryQuest`, which would be a task or stage title. An
    // unstarted quest is announced by its own title.
    data["display_text"] = quest->title;
    data["is_unviewed"] = StoryQuestExtension::IsUnviewed(*quest);
    data["is_unstarted"] = true;
    // Includes flags that `PopulateStoryQuest` may just have set, such as "can_start_conversation"
    // for a dialogue stage, so this loop must run after it.
    for (const char* key :
         {"can_start_conversation", "is_stage_ongoing", "can_complete_stage", "is_success", "is_completed",
          "can_collect_rewards", "has_deep_link", "has_stage_progress", "has_task_progress"})
        data[key] = false;
    data["show_progress_bars"] = true;
    // An empty `Progress` writes 0 of 0 with a fraction of 0, so the bar enabled above is shown
    // empty.
    PopulateStageProgress(data, /*progress=*/{});
    data["is_highlighted_task"] = quest->style.Get("highlight").AsOr(false);
    PopulateTimer(data, StoryQuestExtension::GetDisplayEndDate(*quest) ? StoryQuestExtension::GetTimerTracker(*quest)
                                                                       : nullptr);
}

// Doesn't touch the timer, the rewards, the choices or the quest's titles. The progress numbers
// become empty texts here, not zeros.
void StoryQuestWidgetDataPopulator::PopulateEmptyStoryQuest(const DictionaryRef& data) {
    for (const char* key : {"task_title_text", "task_progress_completed_number", "task_progress_required_number"})
        data[key] = "";
    data["is_unstarted"] = true;
    for (const char* key : {"is_task_completed", "has_task_progress", "has_stage_progress", "can_start_conversation",
                            "can_complete_stage", "has_location", "has_deep_link", "can_complete"})
        data[key] = false;
}

void StoryQuestWidgetDataPopulator::PopulateChoices(const DictionaryRef& data,
                                                    const std::vector<Ref<StoryQuestStageChoice>>& choices) {
    const auto cells = data.Get("choice_list").AsOrDefault<ListRef>();
    // Adjusts the number of cells to the number of choices, so the index is valid for both lists
    // in the loop below. With no choices the list becomes empty and "has_choices" false.
    ListExtension::SetCount(cells, [] { return Value(DictionaryRef()); }, static_cast<int>(choices.size()));
    for (int index = 0; index < cells.Count(); ++index) {
        const StoryQuestStageChoice& choice = *choices.at(index);
        const DictionaryRef cell = cells[index].AsDictionary();
        PopulateChoiceCost(cell, choice);
        cell["choice_text"] = choice.description;
        // Missing prerequisites count as met. The costs must be affordable as well, so a choice
        // can be visible and yet not selectable.
        cell["can_choose"] = (!choice.prerequisites || choice.prerequisites->AreMet()) &&
                             ICloneableRewardExtensions::CanAfford(choice.costs);
        // Reuses the cell's list if there is one, and otherwise creates it.
        const auto params = cell.Get("choose_params").AsOrDefault<ListRef>();
        // The list may still hold the id of the choice that this cell showed before, so it is
        // cleared to leave exactly one id.
        params.Clear();
        params.Add(choice.choiceId);
        cell["choose_params"] = params;
    }
    data["has_choices"] = !cells.IsEmpty();
    data["choice_list"] = cells;
}

// Builds a new cost list each time and keeps hidden costs in it. For two costs, "cost" holds the
// first and "cost_list" both; for none, "has_cost" is false and "cost" is an empty dictionary.
void StoryQuestWidgetDataPopulator::PopulateChoiceCost(const DictionaryRef& data, const StoryQuestStageChoice& choice) {
    const ListRef costs = RewardDetailWidgetDataFactory::PopulateCosts(/*dataList=*/{}, choice.costs,
                                                                       /*shouldRemoveHiddenRewards=*/false);
    data["has_cost"] = !costs.IsEmpty();
    data["cost"] = costs.Get(0).AsOrDefault<DictionaryRef>();
    // "cost" contains only the first cost. "cost_list" contains all costs, so that the player sees everything that they
    // will pay.
    data["cost_list"] = costs;
}

} // namespace Pellory

/*
 * Splits the tasks of a quest stage into groups and works out how far the player has got with
 * them. `GetTaskGroups` builds the groups, and callers pass one of them to the completion checks
 * together with the player's progressions. Those checks all end in
 * `StoryQuestStageTaskExtension::IsCompleted`, which decides for a single task by its
 * prerequisites or by its counted amount. Nothing is cached here, so a result has to be computed
 * again after the progressions or prerequisites change.
 */
#include "game/story/model/quests/story_quest_stage_extension.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/story/records/story_quest.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

template <class T>
void SortByRank(std::vector<Ref<T>>& items) {
    SortBy(items, [](const Ref<T>& item) { return item->sortRank; });
}

// The returned predicate holds a reference to `progressions`, so use it only while that dictionary
// exists. A task without an entry is passed on with a null progression, which `IsCompleted`
// accepts.
auto IsCompletedIn(const TaskProgressions& progressions) {
    return [&progressions](const Ref<StoryQuestStageTask>& task) {
        return StoryQuestStageTaskExtension::IsCompleted(*task, progressions.Get(task->taskId));
    };
}

// Goes through the groups in the order of the dictionary and stops at the first one that is unmet
// and can be shown. If that one displays 3 with an operand of 5, the result is 3 of 5, whatever
// the later groups need.
StoryQuestStageTaskExtension::TaskCompletion FirstUnmetProgress(const PrerequisiteSet& requirements) {
    for (const auto& [group, rule] : requirements.prerequisites) {
        const Ref<BasicPrerequisite> prerequisite = rule.As<BasicPrerequisite>();
        // Checks this group alone, with a set that contains nothing else.
        PrerequisiteSet onlyThisGroup;
        onlyThisGroup.prerequisites.Set(group, rule);
        // `DisplayPrerequisiteProgress` only says whether views can show the progress.
        const bool hasProgressToShow = prerequisite && onlyThisGroup.IsSupported() &&
                                       BasicPrerequisiteExtension::DisplayPrerequisiteProgress(*prerequisite, group);
        // Groups that are already met are skipped, so the numbers describe something the player
        // still has to do.
        if (hasProgressToShow && !onlyThisGroup.AreMet()) {
            return {.completed = SaturatingCast<int>(
                        BasicPrerequisiteExtension::GetPrerequisiteDisplayValue(*prerequisite, group)),
                    .required = BasicPrerequisiteExtension::GetPrerequisiteDisplayOperand(*prerequisite, group)};
        }
    }
    return {};
}

} // namespace

Ref<StoryQuest> StoryQuestStageExtension::GetStoryQuest(const StoryQuestStage& stage) {
    return TechTreeStore::Tables().storyQuests[stage.questId];
}

// A value that isn't an integer is replaced by null before the conversion, so a string in the
// style also leads to the default.
RewardRevealType StoryQuestStageExtension::GetRewardRevealType(const Ref<StoryQuestStage>& stage) {
    const Value& type = stage ? stage->style.Get("reward_reveal_type") : Value::Null();
    return (type.IsInteger() ? type : Value::Null()).AsOr(RewardRevealType::REWARD_BURSTING);
}

std::vector<StoryQuestStageTaskGroup> StoryQuestTaskStageExtension::GetTaskGroups(const StoryQuestTaskStage& stage) {
    Dictionary<int, StoryQuestStageTaskGroup> byId;
    for (const Ref<StoryQuestStageTask>& task : stage.tasks) {
        // Creates the group when its first task turns up. The reference is used only within this
        // pass, before the next lookup can add another group.
        StoryQuestStageTaskGroup& group = byId[task->taskGroupId];
        group.taskGroupId = task->taskGroupId;
        // The rank of a new group is the largest possible number.
        group.sortRank = std::min(group.sortRank, task->sortRank);
        (task->required ? group.requiredTasks : group.optionalTasks).push_back(task);
    }
    std::vector<StoryQuestStageTaskGroup> groups = byId.Values();
    for (StoryQuestStageTaskGroup& group : groups) {
        SortByRank(group.requiredTasks);
        SortByRank(group.optionalTasks);
    }
    // For example, a group with task ranks 5 and 2 has rank 2, so it comes before a group whose
    // lowest rank is 4.
    SortBy(groups, &StoryQuestStageTaskGroup::sortRank);
    return groups;
}

// Also true for a group without required tasks. Such a group depends on its optional tasks alone.
bool StoryQuestTaskStageExtension::AreRequiredTasksCompleted(const StoryQuestStageTaskGroup& group,
                                                             const TaskProgressions& progressions) {
    return std::ranges::all_of(group.requiredTasks, IsCompletedIn(progressions));
}

bool StoryQuestTaskStageExtension::AreOptionalTasksCompleted(const StoryQuestStageTaskGroup& group,
                                                             const TaskProgressions& progressions) {
    // One optional task is enough.
    return group.optionalTasks.empty() || std::ranges::any_of(group.optionalTasks, IsCompletedIn(progressions));
}

// With two required and three optional tasks, the player needs both required ones and any one of
// the three.
bool StoryQuestTaskStageExtension::IsCompleted(const StoryQuestStageTaskGroup& group,
                                               const TaskProgressions& progressions) {
    return AreRequiredTasksCompleted(group, progressions) && AreOptionalTasksCompleted(group, progressions);
}

// Leaves out optional tasks, while `GetRequiredTaskCount` adds one for them. With two required
// tasks done and an optional one still open, this returns 2 and the other returns 3.
int StoryQuestTaskStageExtension::GetRequiredTasksCompletedCount(const StoryQuestStageTaskGroup& group,
                                                                 const TaskProgressions& progressions) {
    return static_cast<int>(std::ranges::count_if(group.requiredTasks, IsCompletedIn(progressions)));
}

// Looks at the tasks of all groups, optional ones included. So it can still return a task when one
// group is already complete.
Ref<StoryQuestStageTask> StoryQuestTaskStageExtension::GetNextIncompleteTask(const StoryQuestTaskStage& stage,
                                                                             const TaskProgressions& progressions) {
    // Sorts a copy, because the stage must keep its own order.
    std::vector<Ref<StoryQuestStageTask>> tasks = stage.tasks;
    SortByRank(tasks);
    const auto next = std::ranges::find_if_not(tasks, IsCompletedIn(progressions));
    return next == tasks.end() ? nullptr : *next;
}

void StoryQuestTaskStageExtension::ObserveTaskRequirements(const StoryQuestTaskStage& stage,
                                                           const ObserverCallback<>& callback) {
    // The same callback is registered for each task that has prerequisites, and it isn't told
    // which task has changed.
    for (const Ref<StoryQuestStageTask>& task : stage.tasks) {
        if (task->requirements)
            PrerequisiteService::ObserveWithPrerequisiteSet(*task->requirements, callback);
    }
}

bool StoryQuestStageTaskExtension::IsCompleted(const StoryQuestStageTask& task,
                                               const Ref<StoryQuestStageInstanceProgression>& progression) {
    // The progression is ignored here. An achievement task without prerequisites is complete from
    // the start.
    if (IsAchievementTask(task))
        return !task.requirements || task.requirements->AreMet();
    // `amount` has a value of at least 1 here, because `IsAchievementTask` has ruled out the rest.
    // With an amount of 3, a progress of 2 isn't enough, but 3 or 5 is. No progression means not
    // complete.
    return progression && progression->amount >= *task.amount;
}

StoryQuestStageTaskExtension::TaskCompletion StoryQuestStageTaskExtension::GetTaskRequiredAndCompletedCounts(
    const StoryQuestStageTask& task, const Ref<StoryQuestStageInstanceProgression>& progression) {
    if (IsAchievementTask(task))
        return task.requirements ? FirstUnmetProgress(*task.requirements) : TaskCompletion();
    // The completed number isn't capped, so it can exceed the required one. Without a progression
    // it is 0.
    return {progression ? progression->amount : 0, *task.amount};
}

std::vector<Ref<StoryQuestStageChoice>>
StoryQuestChoiceStageExtension::GetSortedChoices(const StoryQuestChoiceStage& stage) {
    std::vector<Ref<StoryQuestStageChoice>> choices = stage.choices;
    SortByRank(choices);
    return choices;
}

// Returns null if the stage has no choice with this id, so callers must check the result.
Ref<StoryQuestStageChoice> StoryQuestChoiceStageExtension::GetChoice(const StoryQuestChoiceStage& stage, int choiceId) {
    const auto found = std::ranges::find(stage.choices, choiceId, [](const auto& choice) { return choice->choiceId; });
    return found == stage.choices.end() ? nullptr : *found;
}

} // namespace Pellory

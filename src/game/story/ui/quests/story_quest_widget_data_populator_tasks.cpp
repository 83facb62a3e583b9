/*
 * Builds the cells for the tasks of a stage and handles the press of a task's button.
 * `PopulateTaskGroups` arranges the groups and leads through `PopulateTaskSection` and
 * `PopulateTaskRow` to `PopulateTask`, which writes the content of one task. For tasks that are
 * still open, that content includes the parameters of the button. `OnDeepLink` later receives
 * these parameters and works out the destination only then, so it uses the state at the time of
 * the press. Writer and reader must agree on their order: first the task, then the id of the stage
 * instance.
 */
#include "foundation/json/json_object_utils.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/equipment/ui/furniture_guide.h"
#include "game/realm/model/realm_service.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/story_quest_display_setting.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"

namespace Pellory {
namespace {

using TaskCompletion = StoryQuestStageTaskExtension::TaskCompletion;
using Hook = StoryQuestWidgetDataPopulator::NavigationHookName;

// Achievement tasks show their count as text and leave both progress values at zero. With 3 of 10,
// the combined text is "(3/10) " followed by the description.
void PopulateAchievement(const DictionaryRef& data, const StoryQuestStageTask& task, const TaskCompletion& count) {
    data["task_progress_completed_number"] = count.completed;
    data["task_progress_required_number"] = count.required;
    data["task_progress"] = 0.0f;
    data["task_progress_left_to_do"] = 0.0f;
    data["task_progress_combined"] = Format("({0}/{1}) {2}", count.completed, count.required, task.description);
}

// Other tasks show a bar and formatted numbers. With 3 of 12, the bar stands at 0.25 and 9 are
// left.
void PopulateCount(const DictionaryRef& data, const TaskCompletion& count) {
    data["task_progress_completed_number"] = LocalizationUtility::FormatDecimal(count.completed);
    data["task_progress_required_number"] = LocalizationUtility::FormatDecimal(count.required);
    // The casts are needed because dividing the two integers would cut every unfinished fraction
    // down to 0.
    data["task_progress"] = static_cast<float>(count.completed) / static_cast<float>(count.required);
    data["task_absolute_progress_left"] = count.required - count.completed;
    data["has_task_progress"] = true;
}

// Null if the hook has no name. `PopulateNavigation` and `DestinationOf` both branch on this
// result, so that the button shown and the place it leads to follow the same distinction.
std::optional<std::string> NavigationHookNameOf(const StoryQuestStageTask& task) {
    return task.navigationHook.Get("name").TryAs<std::string>();
}

void PopulateNavigation(const DictionaryRef& data, const Ref<StoryQuestStageTask>& task,
                        const Ref<StoryQuestStageInstance>& stageInstance, bool showDeepLinks) {
    // Written even if the task turns out to have no link. A stage that hasn't begun is passed as
    // id 0, which is also what `OnDeepLink` reads if the second argument is missing.
    data["deep_link_params"] = ListRef{task, stageInstance ? stageInstance->instanceId : 0};
    // The table can define where the task's button leads. Otherwise, the button can lead to a view that helps with the
    // requirements, but only with `showDeepLinks`.
    const std::optional<std::string> navigationHookName = NavigationHookNameOf(*task);
    if (!navigationHookName) {
        // Checked first so that the requirements are examined only for tasks that may have such a
        // link. The link itself exists only if the service returns parameters for a requirement
        // that isn't met.
        const bool canHaveLink = showDeepLinks && StoryQuestStageTaskExtension::IsAchievementTask(*task);
        data["has_deep_link"] =
            canHaveLink && UIPrerequisiteService::GetPrerequisiteNotMetActionParams(task->requirements).has_value();
        return;
    }
    // Comparing with the optional compares the text of the name. Only the hook for sites sets
    // "has_location", whereas any named hook sets "has_deep_link".
    data["has_location"] = navigationHookName == Hook::LOCATE_INSTANCED_SITE;
    data["has_deep_link"] = true;
    data["navigate_button_text"] = task->navigationHook.Get("button_text");
}

/// The task's button can lead to a site that the server places in the city for a quest instance or a stage instance.
/// Returns which of the two it is, and the id of that instance. The id is null for any other scope, or if the id of the
/// quest instance is unknown. Returns null if the task's `navigationHook` has no member "scope".
std::optional<ScopeInfo> ScopeOf(const StoryQuestStageTask& task, int64_t stageInstanceId) {
    const Value& writtenScope = task.navigationHook.Get("scope");
    if (writtenScope.IsNull())
        return std::nullopt;
    // A scope that is present but can't be read becomes `GENERAL`, which ends in the error below.
    // It is thus kept apart from a missing scope, which returns null without an error.
    const Scope scope = writtenScope.AsOr(Scope::GENERAL);
    if (scope == Scope::STORY_QUEST_STAGE)
        return ScopeInfo{scope, stageInstanceId};
    if (scope == Scope::STORY_QUEST) {
        // The button's parameters hold only the id of the stage instance, so the quest instance
        // has to be found through it. If the stage instance is no longer in the store, the scope
        // is kept and its id is null.
        const Ref<StoryQuestStageInstance> stageInstance =
            StoryQuestStore::Instance().storyQuestStageInstances.Get(stageInstanceId);
        return ScopeInfo{scope, stageInstance ? std::optional(stageInstance->questInstanceId) : std::nullopt};
    }
    Logging::LogError("Unsupported scope {0} when navigating to instanced pve.", scope);
    return ScopeInfo{scope, std::nullopt};
}

void LocateInstancedSite(const StoryQuestStageTask& task, int64_t stageInstanceId) {
    const auto readNumber = [&](const char* key) { return task.navigationHook.Get(key).TryAs<int>(); };
    // The number is read as optional and converted only if it exists. A missing type therefore
    // reaches `GoToInstancedSite` as null and not as the site type with the value 0.
    const std::optional<int> siteType = readNumber("site_type");
    RealmService::GoToInstancedSite(ScopeOf(task, stageInstanceId),
                                    siteType ? std::optional(static_cast<SiteType>(*siteType)) : std::nullopt,
                                    readNumber("site_tech_tree_id"));
}

/// Returns the parameters of the view to which the task leads. Null if it doesn't lead to a view.
std::optional<ListRef> DestinationOf(const StoryQuestStageTask& task) {
    const std::optional<std::string> hook = NavigationHookNameOf(task);
    // Without a hook, the task can lead to a view that helps with its unmet requirements.
    if (!hook)
        return UIPrerequisiteService::GetPrerequisiteNotMetActionParams(task.requirements);
    if (hook == Hook::DEEP_LINK) {
        // The parameters are converted into a new list, so the list in the task's record isn't the
        // one handed to the view.
        const ListRef viewParams;
        JsonObjectUtils::PopulateListWithJson(task.navigationHook.Get("deep_link_params").AsOrDefault<ListRef>(),
                                              viewParams);
        return viewParams;
    }
    // The beginning of the ids of these slots, such as "kitchen_stove".
    const auto preferredSlots = task.navigationHook.Get("preferred_slots").AsOrDefault<std::string>();
    if (hook == Hook::BUY_FURNITURE)
        return FurnitureGuide::WhereToBuy(preferredSlots);
    if (hook == Hook::IMPROVE_FURNITURE)
        return FurnitureGuide::WhereToImprove(preferredSlots);
    // An unknown hook is logged and yields null, so `OnDeepLink` opens nothing.
    Logging::LogError("Unsupported story quest navigation method {0}.", *hook);
    return std::nullopt;
}

} // namespace

void StoryQuestWidgetDataPopulator::PopulateTask(const DictionaryRef& dataItem, const Ref<StoryQuestStageTask>& task,
                                                 const Ref<StoryQuestStageInstanceProgression>& progression,
                                                 const Ref<StoryQuestStageInstance>& stageInstance,
                                                 bool showDeepLinks) {
    const bool isDone = StoryQuestStageTaskExtension::IsCompleted(*task, progression);
    const TaskCompletion count = StoryQuestStageTaskExtension::GetTaskRequiredAndCompletedCounts(*task, progression);
    // The style comes first because the values below must win if both use the same key.
    task->style.CopyTo(dataItem);
    dataItem["task_title_text"] = task->title;
    dataItem["task_description_text"] = task->description;
    dataItem["is_task_completed"] = isDone;
    // This value stands for achievement tasks. For the others, `PopulateCount` sets the key to
    // true afterwards.
    dataItem["has_task_progress"] = count.required > 0;
    if (StoryQuestStageTaskExtension::IsAchievementTask(*task))
        PopulateAchievement(dataItem, *task, count);
    else
        PopulateCount(dataItem, count);
    // `PopulateNavigation` is skipped for tasks that are done or over, and it doesn't write
    // "has_location" for a task without a hook. Both flags therefore need a default first, or a
    // reused cell would keep the button of its previous task.
    dataItem["has_location"] = false;
    dataItem["has_deep_link"] = false;
    // Removes the text of the previous task, because the same button may show several tasks one after the other.
    dataItem["navigate_button_text"] = Value();
    // A missing stage instance doesn't count as over, so the tasks of a stage that hasn't begun
    // can already have a button.
    const bool isOver = stageInstance && StoryQuestStageInstanceExtension::IsEnded(*stageInstance);
    if (!isDone && !isOver)
        PopulateNavigation(dataItem, task, stageInstance, showDeepLinks);
}

void StoryQuestWidgetDataPopulator::PopulateTaskRow(const DictionaryRef& dataItem, const Ref<StoryQuestStageTask>& task,
                                                    const Ref<StoryQuestStageInstanceProgression>& progression,
                                                    bool inMultipleTaskSection,
                                                    const Ref<StoryQuestStageInstance>& stageInstance,
                                                    bool showDeepLinks) {
    PopulateTask(dataItem, task, progression, stageInstance, showDeepLinks);
    // Only rows in the list carry these two keys. The quest card calls `PopulateTask` directly and
    // so keeps its own cell identifier.
    dataItem["task_detail_params"] = ListRef{task};
    dataItem["cell_identifier"] = inMultipleTaskSection ? "multi_subtask" : "single_task";
}

void StoryQuestWidgetDataPopulator::PopulateTaskGroups(const ListRef& dataList, const StoryQuestTaskStage& taskStage,
                                                       const Ref<StoryQuestStageInstance>& stageInstance,
                                                       const StoryQuestDisplaySetting& displaySetting,
                                                       bool showDeepLinks) {
    using Rules = StoryQuestTaskStageExtension;
    // Before the stage has begun there are no progressions, so each lookup by task id below finds
    // nothing and the tasks appear without progress.
    const TaskProgressions progressions =
        stageInstance ? StoryQuestStageInstanceExtension::GetProgressions(*stageInstance) : TaskProgressions();
    const auto groups = Rules::GetTaskGroups(taskStage);
    // Example with two groups: the first has two required tasks and one optional task, the second
    // has one required task. The first adds a top cell, two rows, a bottom cell and a single row.
    // Then come an "or" cell and one single row, which makes seven cells.
    const bool hasAlternatives = groups.size() > 1;
    for (const StoryQuestStageTaskGroup& group : groups) {
        // Recognizes the first group by its address, which works only because the loop takes the
        // groups by reference. With copies, an "or" cell would also appear before the first group.
        if (&group != &groups.front())
            dataList.Add(DictionaryRef{{"cell_identifier", "or"}});
        // Without alternatives, the required tasks need no frame that holds them together.
        if (hasAlternatives) {
            PopulateTaskSection(dataList, group.requiredTasks, progressions, displaySetting.RequiredTasksTitle(),
                                Rules::AreRequiredTasksCompleted(group, progressions), stageInstance, showDeepLinks);
        } else {
            for (const Ref<StoryQuestStageTask>& task : group.requiredTasks) {
                const DictionaryRef row;
                PopulateTaskRow(row, task, progressions.Get(task->taskId), /*inMultipleTaskSection=*/false,
                                stageInstance, showDeepLinks);
                dataList.Add(row);
            }
        }
        // Optional tasks always go through a section, even without alternatives. Two or more of
        // them thus get a frame with their title, and an empty list adds no cells.
        PopulateTaskSection(dataList, group.optionalTasks, progressions, displaySetting.OptionalTasksTitle(),
                            Rules::AreOptionalTasksCompleted(group, progressions), stageInstance, showDeepLinks);
    }
}

void StoryQuestWidgetDataPopulator::PopulateTaskSection(const ListRef& dataList,
                                                        const std::vector<Ref<StoryQuestStageTask>>& tasks,
                                                        const TaskProgressions& progressions,
                                                        const std::string& conditionText, bool isSectionComplete,
                                                        const Ref<StoryQuestStageInstance>& stageInstance,
                                                        bool showDeepLinks) {
    // A frame needs at least two tasks. A single task becomes a plain "single_task" row without
    // the condition text, and no tasks add nothing, not even an empty frame.
    const bool isFramed = tasks.size() > 1;
    if (isFramed)
        dataList.Add(DictionaryRef{{"cell_identifier", "multi_task_top"},
                                   {"task_condition_text", conditionText},
                                   {"is_multitask_achieved", isSectionComplete}});
    for (const Ref<StoryQuestStageTask>& task : tasks) {
        const DictionaryRef row;
        PopulateTaskRow(row, task, progressions.Get(task->taskId), isFramed, stageInstance, showDeepLinks);
        // Each framed row repeats the state of the whole section, which can differ from
        // "is_task_completed" of the row itself. It is set after `PopulateTaskRow`, so the task's
        // style can't replace it.
        if (isFramed)
            row["is_multitask_achieved"] = isSectionComplete;
        dataList.Add(row);
    }
    if (isFramed)
        dataList.Add(DictionaryRef{{"cell_identifier", "multi_task_bottom"}});
}

void StoryQuestWidgetDataPopulator::OnDeepLink(const ListRef& args) {
    // Reads the list that `PopulateNavigation` wrote. Without a task, neither branch runs and the
    // press has no effect.
    const auto task = args.Get(0).As<Ref<StoryQuestStageTask>>();
    // Sites are handled apart from the other hooks because `RealmService` moves to them directly.
    // All other destinations are view parameters, which `FollowLink` opens if `DestinationOf`
    // returns some.
    if (task && NavigationHookNameOf(*task) == Hook::LOCATE_INSTANCED_SITE)
        LocateInstancedSite(*task, args.Get(1).AsOrDefault<int64_t>());
    else if (const std::optional<ListRef> viewParams = task ? DestinationOf(*task) : std::nullopt)
        ViewPresentorUtility::FollowLink(*viewParams);
}

} // namespace Pellory

#include "game/story/ui/quests/story_quest_list_populator_utils.h"

#include "engine/scene/scene_node.h"
#include "foundation/collections/list_extension.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_api.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Whether the quest instance belongs to the list of current quests.
bool IsActiveIn(const StoryQuestInstance& instance, const StoryQuestListPopulatorUtils::UIViews& uiViews) {
    return !StoryQuestInstanceExtension::IsEnded(instance) &&
           uiViews.Contains(StoryQuestInstanceExtension::GetCurrentStageUIView(instance));
}

/// Returns the instance's quest. Null if the quest or its current stage is unknown, or if `tabId` is set and isn't the
/// quest's tab.
Ref<StoryQuest> QuestInTab(const Ref<StoryQuestInstance>& instance, std::optional<int> tabId) {
    const Ref<StoryQuest> quest = StoryQuestInstanceExtension::GetStoryQuest(*instance);
    const bool isListed =
        quest && (!tabId || quest->tabId == tabId) && StoryQuestUtils::GetCurrentStage(quest, instance).stage;
    return isListed ? quest : nullptr;
}

/// Returns the cell at this index. If the cell has shown another entry before, its data is removed first.
DictionaryRef PrepareCell(const ListRef& cells, size_t index, const std::string& identifier) {
    const DictionaryRef cell = cells[static_cast<int>(index)].AsDictionary();
    if (cell.Get("data_identifier") != identifier)
        cell.Clear();
    cell["data_identifier"] = identifier;
    return cell;
}

void SetCellCount(const ListRef& cells, size_t count) {
    ListExtension::SetCount(cells, [] { return Value(DictionaryRef()); }, static_cast<int>(count));
}

void Merge(const DictionaryRef& cell, const std::optional<DictionaryRef>& data) {
    for (const auto& [key, value] : data.value_or(DictionaryRef()))
        cell[key] = value;
}

/// Whether the quest is active, and its first stage appears in one of these views.
bool IsListedIn(const StoryQuest& quest, const StoryQuestListPopulatorUtils::UIViews& uiViews) {
    const Ref<StoryQuestStage> firstStage = StoryQuestExtension::GetStartingStage(quest);
    return quest.active && firstStage && uiViews.Contains(firstStage->uiView);
}

} // namespace

void StoryQuestListPopulatorUtils::StartRuntimePopulating(ObservationSet& observations,
                                                          const ObserverCallback<>& callback) {
    ObserveStoryQuestData(observations, callback);
    ObserveStoryQuestRequirements(callback);
    StoryQuestAPI::PollStoryQuests();
    callback();
}

void StoryQuestListPopulatorUtils::ObserveStoryQuestData(ObservationSet& observations,
                                                         const ObserverCallback<>& callback) {
    StoryQuestStore& store = StoryQuestStore::Instance();
    observations.Observe(store.storyQuestInstances, callback);
    observations.Observe(store.storyQuestStageInstances, callback);
    observations.Observe(store.storyQuestStageInstanceProgressions, callback);
    // Callers also pass `callback` to `ObserveStoryQuestRequirements`. That observation ends when `observations` is
    // cleared, too.
    const auto stopObservingRequirements = [callback] { PrerequisiteService::RemoveObservation(callback); };
    observations.Add(stopObservingRequirements);
}

void StoryQuestListPopulatorUtils::ObserveStoryQuestRequirements(const ObserverCallback<>& callback) {
    PrerequisiteService::RemoveObservation(callback);
    ObserveStartStoryQuestRequirements(callback);
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances()) {
        const Ref<StoryQuestStage> stage = StoryQuestUtils::GetCurrentStage(instance).stage;
        if (const auto taskStage = stage.As<StoryQuestTaskStage>())
            StoryQuestTaskStageExtension::ObserveTaskRequirements(*taskStage, callback);
    }
}

void StoryQuestListPopulatorUtils::ObserveStartStoryQuestRequirements(const ObserverCallback<>& callback) {
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        // The prerequisites of an available quest may still be unmet.
        if (!StoryQuestExtension::IsAvailable(*quest, /*treatAutoStartingQuestsAsAvailable=*/true))
            continue;
        for (const Ref<PrerequisiteSet>& prerequisites : {quest->startingPrerequisites, quest->viewingPrerequisites}) {
            if (prerequisites)
                PrerequisiteService::ObserveWithPrerequisiteSet(*prerequisites, callback);
        }
    }
}

void StoryQuestListPopulatorUtils::ObserveEarliestCooldown(ObservationSet& cooldown, const UIViews& uiViews,
                                                           const ObserverCallback<>& callback) {
    cooldown.Clear();
    if (const Ref<AbstractTimerTracker> tracker = GetEarliestEndingCooldownTimerTracker(uiViews))
        TimerObservations::ObserveState(cooldown, *tracker, IgnoringArguments<TimerState>(callback));
}

Ref<AbstractTimerTracker> StoryQuestListPopulatorUtils::GetEarliestEndingCooldownTimerTracker(const UIViews& uiViews) {
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    Ref<StoryQuest> earliest;
    int64_t earliestEnd = 0;
    // Searches all quests, because a quest with fixed cycles has cooldowns even if it was never played.
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        if (!IsListedIn(*quest, uiViews) || !StoryQuestExtension::IsCurrentCycleInCooldown(*quest, now))
            continue;
        // The timer of a cooldown counts down to the end of the cycle.
        const std::optional<int64_t> end = StoryQuestExtension::GetCurrentCycleEndDate(*quest, now);
        if (end && (!earliest || *end < earliestEnd)) {
            earliest = quest;
            earliestEnd = *end;
        }
    }
    return earliest ? StoryQuestExtension::GetCooldownTimerTracker(*earliest) : nullptr;
}

void StoryQuestListPopulatorUtils::OnStoryQuestDataUpdate(const UIViews& uiViews, Entries& activeAndAvailableQuests,
                                                          const ListRef& activeAndAvailableQuestDataList,
                                                          PastEntries& pastQuestInstances,
                                                          const ListRef& pastQuestInstanceDataList,
                                                          std::optional<int> tabId, bool putCumulativeDailyOnTop) {
    activeAndAvailableQuests = GetActiveAndAvailableQuests(uiViews, tabId, putCumulativeDailyOnTop);
    RefreshActiveAndAvailableQuestData(activeAndAvailableQuests, activeAndAvailableQuestDataList);
    pastQuestInstances = GetPastQuestInstances(uiViews, tabId);
    RefreshPastQuestData(pastQuestInstanceDataList, pastQuestInstances);
}

StoryQuestListPopulatorUtils::Entries
StoryQuestListPopulatorUtils::GetActiveAndAvailableQuests(const UIViews& uiViews, std::optional<int> tabId,
                                                          bool putCumulativeDailyOnTop) {
    Entries entries;
    HashSet<int> activeQuestIds;
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances()) {
        if (QuestInTab(instance, tabId) && IsActiveIn(*instance, uiViews)) {
            activeQuestIds.Add(instance->questId);
            entries.push_back(instance);
        }
    }
    // An available quest is listed where its first stage will appear.
    for (const Ref<StoryQuest>& quest : StoryQuestStoreUtils::GetAvailableStoryQuests(
             /*excludedQuestIds=*/activeQuestIds, /*questUIViews=*/StoryQuestStoreUtils::anyView,
             /*firstStageUIViews=*/uiViews, tabId))
        entries.push_back(quest);
    // The cumulative daily quest, which adds up the progress of all its stages, can come first.
    StoryQuestUtils::SortQuestsAndQuestInstances(entries, putCumulativeDailyOnTop);
    return entries;
}

StoryQuestListPopulatorUtils::PastEntries
StoryQuestListPopulatorUtils::GetPastQuestInstances(const UIViews& uiViews, std::optional<int> tabId) {
    // The limit of a `uiView` applies to the whole list: once the list is that long, no more quests of this view are
    // added, even if they have ended more recently.
    const auto& maxListLengths = ConfigStore::Config().maxNumOfEndedQuestsToKeepPerUiView;
    PastEntries past;
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances()) {
        const Ref<StoryQuest> quest = QuestInTab(instance, tabId);
        if (quest && uiViews.Contains(quest->uiView) && !IsActiveIn(*instance, uiViews) &&
            std::ssize(past) < maxListLengths.Get(quest->uiView))
            past.push_back(instance);
    }
    // Sort the quests by end date, the latest first. Quests without an end date come before all others: they are still
    // running, but their current stage is shown in another view.
    SortBy(past, [](const auto& instance) { return -instance->endDate.value_or(INT64_MAX); });
    return past;
}

void StoryQuestListPopulatorUtils::RefreshActiveAndAvailableQuestData(const Entries& entries, const ListRef& cells) {
    SetCellCount(cells, entries.size());
    for (size_t index = 0; index < entries.size(); ++index) {
        const Ref<StoryQuestInstance> instance = entries[index].As<StoryQuestInstance>();
        const Ref<StoryQuest> quest =
            instance ? StoryQuestInstanceExtension::GetStoryQuest(*instance) : entries[index].As<StoryQuest>();
        const std::string questId = std::to_string(quest->questId);
        const DictionaryRef cell = PrepareCell(cells, index, questId);
        const ListRef params{entries[index]};
        cell["quest_detail_params"] = params;
        if (instance)
            StoryQuestWidgetDataPopulator::PopulateStoryQuestInstance(cell, instance);
        else
            StoryQuestWidgetDataPopulator::PopulateUnstartedStoryQuest(cell, quest);
        cell["start_quest_params"] = instance ? Value() : Value(params);
        cell["quest_id"] = quest->questId;
        cell["cell_identifier"] = GetCellIdentifier(quest->questId, /*isPast=*/false);
        // Add the tiers of a cumulative daily quest, and replace "cell_identifier", but only if the quest has been
        // started. Quests that the player can start need the normal cell with the start button.
        if (instance && StoryQuestUtils::IsCumulativeDaily(*quest))
            Merge(cell, StoryQuestWidgetDataPopulator::GetCumulativeDailyWidgetData(quest));
    }
}

void StoryQuestListPopulatorUtils::RefreshPastQuestData(const ListRef& cells, const PastEntries& instances) {
    SetCellCount(cells, instances.size());
    for (size_t index = 0; index < instances.size(); ++index) {
        const Ref<StoryQuestInstance>& instance = instances[index];
        const DictionaryRef cell = PrepareCell(cells, index, std::to_string(instance->instanceId));
        cell["cell_identifier"] = GetCellIdentifier(instance->questId, /*isPast=*/true);
        StoryQuestWidgetDataPopulator::PopulateStoryQuestInstance(cell, instance);
        cell["past_quest_params"] = ListRef{instance};
    }
}

std::string StoryQuestListPopulatorUtils::GetCellIdentifier(int questId, bool isPast) {
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    const Ref<StoryQuest> quest = tables.storyQuests[questId];
    const Ref<StoryQuestTab> tab = quest && quest->tabId ? tables.storyQuestTabs[*quest->tabId] : nullptr;
    const std::string defaultIdentifier =
        isPast ? DEFAULT_PAST_QUEST_CELL_IDENTIFIER : DEFAULT_ACTIVE_QUEST_CELL_IDENTIFIER;
    return tab ? tab->style.Get(isPast ? "cell_identifier_past" : "cell_identifier_active").AsOr(defaultIdentifier)
               : defaultIdentifier;
}

void StoryQuestListPopulatorUtils::MarkStoryQuestsAsViewed(const Entries& entries) {
    StoryQuestStore& store = StoryQuestStore::Instance();
    for (const Ref<Object>& entry : entries) {
        if (const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>()) {
            store.MarkStoryQuestInstanceAsViewed(instance->instanceId);
            store.MarkStoryQuestStageInstanceAsViewed(instance->stageInstanceId);
        } else if (const Ref<StoryQuest> quest = entry.As<StoryQuest>()) {
            // This only marks the quest as viewed, too.
            store.ViewStoryQuest(quest->questId);
        }
    }
}

void StoryQuestListPopulatorUtils::OnQuestDetail(const ListRef& args) {
    if (const auto instance = args.Get(0).AsOrDefault<Ref<StoryQuestInstance>>())
        UIStoryQuestService::PresentStoryQuest(StoryQuestInstanceExtension::GetStoryQuest(*instance), instance);
}

void StoryQuestListPopulatorUtils::OnStartQuest(const ListRef& args) {
    if (const auto quest = args.Get(0).AsOrDefault<Ref<StoryQuest>>())
        StoryQuestService::StartStoryQuest(quest->questId, UserStore::Instance().UserId());
}

void StoryQuestListPopulatorUtils::OnCollectQuest(const ListRef& args) {
    const auto instance = args.Get(0).AsOrDefault<Ref<StoryQuestInstance>>();
    if (!instance)
        return;
    const auto presentNextStage = [id = instance->instanceId] {
        const Ref<StoryQuestInstance> currentInstance = StoryQuestStore::Instance().storyQuestInstances.Get(id);
        const Ref<StoryQuest> quest =
            currentInstance ? StoryQuestInstanceExtension::GetStoryQuest(*currentInstance) : nullptr;
        // Opens nothing if the next stage is a task.
        UIStoryQuestService::PresentNonTaskStoryQuestStage(
            quest, currentInstance, StoryQuestUtils::GetCurrentStage(quest, currentInstance).stage);
    };
    const auto tappedButton = args.Get(1).AsOrDefault<Handle<SceneNode>>();
    StoryQuestStageRewards::Collect(*instance, /*burstOrigin=*/tappedButton, presentNextStage);
}

} // namespace Pellory

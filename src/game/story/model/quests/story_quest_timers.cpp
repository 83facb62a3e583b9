#include "game/story/model/quests/story_quest_timers.h"

#include "game/common/timers/timer_observations.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"

namespace Pellory {
namespace {

// Returns the quest, or null if it is unknown or the tables haven't been loaded yet.
Ref<StoryQuest> FindQuest(int64_t id) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->storyQuests[SaturatingCast<int>(id)] : nullptr;
}

} // namespace

std::optional<int64_t> StoryQuestTimerTracker::StartDate() const {
    return StoryQuestExtension::GetDisplayStartDate(*model);
}

std::optional<int64_t> StoryQuestTimerTracker::EndDate() const {
    return StoryQuestExtension::GetDisplayEndDate(*model);
}

void StoryQuestTimerTracker::OnTimerTick() {
    UpdateModel(model);
    StoryTimerTracker::OnTimerTick();
}

bool StoryQuestCooldownTimerTracker::IsStarted() const {
    return model && StoryQuestExtension::IsCurrentCycleInCooldown(*model);
}

std::optional<int64_t> StoryQuestCooldownTimerTracker::StartDate() const {
    return StoryQuestExtension::GetCurrentCycleAvailabilityEndDate(*model);
}

std::optional<int64_t> StoryQuestCooldownTimerTracker::EndDate() const {
    return StoryQuestExtension::GetCurrentCycleEndDate(*model);
}

bool StoryQuestCooldownTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return State() == TimerState::STATE_FINISHED || AbstractTimerTracker::ShouldNotifyTickObservers(timerState);
}

void StoryQuestTimerTrackerManager::StartObserving() {
    observations.Observe(TimerObservations::Ticks, {this, &StoryQuestTimerTrackerManager::CheckAvailability});
}

void StoryQuestTimerTrackerManager::CheckAvailability() {
    std::vector<int> ids;
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables()) {
        for (const auto& [id, quest] : tables->storyQuests) {
            if (quest->active && StoryQuestExtension::IsAvailable(*quest, true))
                ids.push_back(id);
        }
    }
    if (std::exchange(availableQuestIds, ids) != ids)
        StoryQuestStore::Instance().storyQuestInstances.NotifyObservers();
}

void StoryQuestTimerTrackerManager::RefreshTimers() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables)
        return;
    UpdateTimerType(TimerType::STORY_QUEST, tables->storyQuests, &StoryQuest::questId, [](int64_t id) {
        const Ref<StoryQuest> quest = FindQuest(id);
        return quest && !StoryQuestExtension::IsAvailable(*quest);
    });
}

void StoryQuestInstanceTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestInstances);
}

void StoryQuestInstanceTimerTrackerManager::RefreshTimers() {
    const auto& runs = StoryQuestStore::Instance().storyQuestInstances;
    UpdateTimerType(TimerType::STORY_QUEST_INSTANCE, runs, &StoryQuestInstance::instanceId, [&](int64_t id) {
        return runs.Contains(id) && !StoryQuestInstanceExtension::IsEnded(*runs.At(id));
    });
}

void StoryQuestStageInstanceTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestStageInstances);
}

void StoryQuestStageInstanceTimerTrackerManager::RefreshTimers() {
    const auto& runs = StoryQuestStore::Instance().storyQuestStageInstances;
    UpdateTimerType(TimerType::STORY_QUEST_STAGE_INSTANCE, runs, &StoryQuestStageInstance::instanceId, [&](int64_t id) {
        return runs.Contains(id) && !StoryQuestStageInstanceExtension::IsEnded(*runs.At(id));
    });
}

void StoryQuestCooldownTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestResults);
}

void StoryQuestCooldownTimerTrackerManager::RefreshTimers() {
    const auto& results = StoryQuestStore::Instance().storyQuestResults;
    const auto isCoolingDown = [](int64_t id) {
        const Ref<StoryQuest> quest = FindQuest(id);
        return quest && StoryQuestExtension::IsCurrentCycleInCooldown(*quest);
    };
    UpdateTimerType(TimerType::STORY_QUEST_COOLDOWN, results, &StoryQuestResult::questId, isCoolingDown,
                    [](const Ref<StoryQuestResult>& result) { return FindQuest(result->questId); });
}

} // namespace Pellory

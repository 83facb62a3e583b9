/*
 * Supplies the dates of the quest timers and decides which trackers stay valid. The trackers
 * defined here get their dates from `StoryQuestExtension`, and the base class turns them into
 * times and a duration. Each manager names in `StartObserving` what it reacts to, and its
 * `RefreshTimers` hands `UpdateTimerType` the records, the member that holds the id, and a check
 * for existing trackers. The quest manager reacts to ticks instead of a store collection, and its
 * tick handler only announces changed availability through `storyQuestInstances`, which the
 * instance manager watches too.
 */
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
    // Timer ids have 64 bits, but the table is keyed by `int`. The saturating cast keeps an
    // oversized id from wrapping around to the id of an unrelated quest.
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
    // Comes before the base class's tick, so that the tick already works with the updated dates.
    UpdateModel(model);
    StoryTimerTracker::OnTimerTick();
}

bool StoryQuestCooldownTimerTracker::IsStarted() const {
    return model && StoryQuestExtension::IsCurrentCycleInCooldown(*model);
}

// The cooldown fills the rest of the cycle after the quest's availability. If availability ends at
// 1000 and the cycle at 1600, `GetDuration` gives 600 seconds during the cooldown.
std::optional<int64_t> StoryQuestCooldownTimerTracker::StartDate() const {
    return StoryQuestExtension::GetCurrentCycleAvailabilityEndDate(*model);
}

std::optional<int64_t> StoryQuestCooldownTimerTracker::EndDate() const {
    return StoryQuestExtension::GetCurrentCycleEndDate(*model);
}

// Calls `AbstractTimerTracker` directly to skip the rule of `StoryTimerTracker` that also notifies
// while the timer is unstarted. A quest outside its cooldown stays in that state, so that rule
// would notify at every tick.
bool StoryQuestCooldownTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return State() == TimerState::STATE_FINISHED || AbstractTimerTracker::ShouldNotifyTickObservers(timerState);
}

void StoryQuestTimerTrackerManager::StartObserving() {
    observations.Observe(TimerObservations::Ticks, {this, &StoryQuestTimerTrackerManager::CheckAvailability});
}

void StoryQuestTimerTrackerManager::CheckAvailability() {
    std::vector<int> currentIds;
    // Without tables the list stays empty, which counts as a change if quests were available
    // before.
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables()) {
        for (const auto& [id, quest] : tables->storyQuests) {
            if (quest->active && StoryQuestExtension::IsAvailable(*quest, /*treatAutoStartingQuestsAsAvailable=*/true))
                currentIds.push_back(id);
        }
    }
    // The order of the ids matters in this comparison. {3, 7} followed by {3, 7, 9} notifies the
    // observers once, and the next tick with the same list stops here.
    if (currentIds == availableQuestIds)
        return;
    availableQuestIds = currentIds;
    // Lists of quests observe the instances, and also show the available quests.
    StoryQuestStore::Instance().storyQuestInstances.NotifyObservers();
}

void StoryQuestTimerTrackerManager::RefreshTimers() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables)
        return;
    // This runs only once, at the start. If `GetTracker` has already created the tracker of an available quest, a new
    // one replaces it.
    const auto canKeepTracker = [](int64_t id) {
        const Ref<StoryQuest> quest = FindQuest(id);
        return quest && !StoryQuestExtension::IsAvailable(*quest);
    };
    UpdateTimerType(TimerType::STORY_QUEST, tables->storyQuests, &StoryQuest::questId, canKeepTracker);
}

void StoryQuestInstanceTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestInstances);
}

void StoryQuestInstanceTimerTrackerManager::RefreshTimers() {
    const auto& instances = StoryQuestStore::Instance().storyQuestInstances;
    // The id of an existing tracker may belong to an instance that has left the store, so
    // `Contains` must come before `At`.
    UpdateTimerType(TimerType::STORY_QUEST_INSTANCE, instances, &StoryQuestInstance::instanceId, [&](int64_t id) {
        return instances.Contains(id) && !StoryQuestInstanceExtension::IsEnded(*instances.At(id));
    });
}

void StoryQuestStageInstanceTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestStageInstances);
}

void StoryQuestStageInstanceTimerTrackerManager::RefreshTimers() {
    const auto& stageInstances = StoryQuestStore::Instance().storyQuestStageInstances;
    UpdateTimerType(
        TimerType::STORY_QUEST_STAGE_INSTANCE, stageInstances, &StoryQuestStageInstance::instanceId, [&](int64_t id) {
            return stageInstances.Contains(id) && !StoryQuestStageInstanceExtension::IsEnded(*stageInstances.At(id));
        });
}

void StoryQuestCooldownTimerTrackerManager::StartObserving() {
    Watch(StoryQuestStore::Instance().storyQuestResults);
}

// The timer's id is the quest's id, taken from the result, so `isCoolingDown` can look up the
// quest directly.
void StoryQuestCooldownTimerTrackerManager::RefreshTimers() {
    const auto& results = StoryQuestStore::Instance().storyQuestResults;
    const auto isCoolingDown = [](int64_t id) {
        const Ref<StoryQuest> quest = FindQuest(id);
        return quest && StoryQuestExtension::IsCurrentCycleInCooldown(*quest);
    };
    const auto questOf = [](const Ref<StoryQuestResult>& result) { return FindQuest(result->questId); };
    // The trackers receive the quests and not the results, because they need the quest to calculate the dates of the
    // cooldown.
    UpdateTimerType(TimerType::STORY_QUEST_COOLDOWN, results, &StoryQuestResult::questId,
                    /*isTrackerValid=*/isCoolingDown, questOf);
}

} // namespace Pellory

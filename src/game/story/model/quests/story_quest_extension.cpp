#include "game/story/model/quests/story_quest_extension.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest_stage.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using Date = std::optional<int64_t>;

Date Shifted(Date date, int64_t seconds) {
    return date ? Date(WrappingAdd(*date, seconds)) : std::nullopt;
}

struct LastRun {
    Date started;
    Date ended;

    /// Whether the last run is over. While it is still going on, `ended` is null or the end of an earlier run, and so
    /// never later than `started`.
    bool HasEnded() const { return started && ended && *started < *ended; }
};

LastRun LastRunOf(const StoryQuest& quest) {
    const Ref<StoryQuestResult> result = StoryQuestStore::Instance().storyQuestResults.Get(quest.questId);
    return result ? LastRun{result->lastStartedDate, result->lastEndedDate} : LastRun{};
}

bool IsFixed(const StoryQuest& quest) {
    return quest.cycleMode == StoryQuest::CycleMode::FIXED;
}

// A quest with fixed cycles repeats every `availableDuration` plus `cooldownDuration` seconds, for all players at the
// same time. If one of these durations or the start date is missing, there is only one cycle.

std::optional<int64_t> FixedCycleLength(const StoryQuest& quest) {
    if (!quest.availableDuration || !quest.cooldownDuration)
        return std::nullopt;
    return int64_t{*quest.availableDuration} + *quest.cooldownDuration;
}

Date GetCurrentFixedCycleStartDate(const StoryQuest& quest, double time) {
    const int64_t length = FixedCycleLength(quest).value_or(0);
    if (!quest.availableStartDate || length == 0)
        return quest.availableStartDate;
    const int64_t elapsedSeconds = SaturatingCast<int64_t>(time) - *quest.availableStartDate;
    const int64_t pastCycles = elapsedSeconds / length;
    return Shifted(quest.availableStartDate, pastCycles * length);
}

Date GetCurrentFixedCycleEndDate(const StoryQuest& quest, double time) {
    const std::optional<int64_t> length = FixedCycleLength(quest);
    const Date end = length ? Shifted(GetCurrentFixedCycleStartDate(quest, time), *length) : std::nullopt;
    return end ? std::min(*end, quest.availableEndDate.value_or(*end)) : quest.availableEndDate;
}

/// Returns when the quest stops being available in the current cycle. If the quest has an end date, and another whole
/// cycle fits in before that date, this is the beginning of the cooldown. In all other cases, the quest stays available
/// until the end of the cycle.
Date GetCurrentFixedCycleAvailabilityEndDate(const StoryQuest& quest, double time) {
    const Date cycleEnd = GetCurrentFixedCycleEndDate(quest, time);
    const std::optional<int64_t> length = FixedCycleLength(quest);
    if (!cycleEnd || !length || !quest.availableEndDate)
        return cycleEnd;
    const bool isFollowedByWholeCycle = *cycleEnd + *length <= *quest.availableEndDate;
    return isFollowedByWholeCycle ? Shifted(cycleEnd, -int64_t{*quest.cooldownDuration}) : cycleEnd;
}

/// Whether the quest is in cooldown for this player. If the player's last run began and ended in the current cycle, the
/// cooldown begins at the end of that run. Otherwise, it begins when the quest stops being available.
bool IsCurrentFixedCycleStoryQuestInCooldown(const StoryQuest& quest, double time) {
    const Date availabilityEnd = GetCurrentFixedCycleAvailabilityEndDate(quest, time);
    if (!availabilityEnd || !quest.cooldownDuration)
        return false;
    // This is never before the end of the cycle. So `time` can only be past it after the quest's end date.
    const int64_t cooldownEnd = *Shifted(availabilityEnd, *quest.cooldownDuration);
    const LastRun lastRun = LastRunOf(quest);
    const Date cycleStart = StoryQuestExtension::GetCurrentCycleStartDate(quest);
    const bool wasLastRunInThisCycle = cycleStart && lastRun.started && *cycleStart <= *lastRun.started;
    const int64_t cooldownStart = wasLastRunInThisCycle && lastRun.HasEnded() ? *lastRun.ended : *availabilityEnd;
    return cooldownStart <= time && time < cooldownEnd;
}

Date GetCurrentDynamicCycleStartDate(const StoryQuest& quest, double time) {
    const LastRun lastRun = LastRunOf(quest);
    if (!quest.cooldownDuration || !lastRun.started || !lastRun.ended)
        return quest.availableStartDate;
    const bool isCooldownOver = lastRun.HasEnded() && time >= *Shifted(lastRun.ended, *quest.cooldownDuration);
    return isCooldownOver ? lastRun.ended : lastRun.started;
}

/// Returns when the cooldown ends. If the quest has a duration, the cooldown begins at the end of this time, even if
/// the player has finished the quest earlier.
Date EndOfCooldownAfter(const LastRun& run, const StoryQuest& quest) {
    // Without a duration, the end is unknown until the run has ended.
    if (!quest.duration && !run.HasEnded())
        return std::nullopt;
    const Date cooldownStart = quest.duration ? Shifted(run.started, *quest.duration) : run.ended;
    return Shifted(cooldownStart, quest.cooldownDuration.value_or(0));
}

Date GetCurrentDynamicCycleEndDate(const StoryQuest& quest, double time) {
    const LastRun lastRun = LastRunOf(quest);
    const Date cooldownEnd = EndOfCooldownAfter(lastRun, quest);
    // The cycle of a run ends with the cooldown after it. If the quest has a duration, this date is known as soon as
    // the run begins. If the run and its cooldown are over, or if the end of the cooldown is unknown, the quest's end
    // date counts.
    const bool isCycleOfLastRun = cooldownEnd && (!lastRun.HasEnded() || *cooldownEnd > time);
    return isCycleOfLastRun ? cooldownEnd : quest.availableEndDate;
}

Date GetCurrentDynamicCycleAvailabilityEndDate(const StoryQuest& quest, double time) {
    return Shifted(GetCurrentDynamicCycleEndDate(quest, time), -int64_t{quest.cooldownDuration.value_or(0)});
}

/// Whether the quest is in cooldown. This is also true if `time` is before the end of the last run: the server has set
/// that date, and the client's clock may be a little behind.
bool IsDynamicCycleStoryQuestInCooldown(const StoryQuest& quest, double time) {
    const LastRun lastRun = LastRunOf(quest);
    return quest.cooldownDuration && lastRun.HasEnded() && time < *EndOfCooldownAfter(lastRun, quest);
}

/// Updates the quest's timer with the quest's current dates, and returns it.
Ref<AbstractTimerTracker> UpdatedTracker(TimerType type, const StoryQuest& quest) {
    const Ref<AbstractTimerTracker> tracker = TimerTrackingController::Instance().GetTracker(type, quest.questId);
    tracker->UpdateModel(TechTreeStore::Tables().storyQuests[quest.questId]);
    return tracker;
}

} // namespace

Ref<StoryQuestStage> StoryQuestExtension::GetStartingStage(const StoryQuest& quest) {
    return TechTreeStore::Tables().storyQuestStages[quest.startingStageId];
}

Selection<int, StoryQuestStage> StoryQuestExtension::EnumerateStages(const StoryQuest& quest) {
    return {[]() -> auto& { return TechTreeStore::Tables().storyQuestStages.Entries(); },
            [questId = quest.questId](const StoryQuestStage& stage) { return stage.questId == questId; }};
}

std::vector<int> StoryQuestExtension::GetOrderedStoryQuestStageIdsForQuest(const StoryQuest& quest) {
    // A breadth-first search: the list grows while the loop goes through it.
    std::vector<int> ids{quest.startingStageId};
    HashSet<int> foundIds(ids);
    for (size_t index = 0; index < ids.size(); ++index) {
        const Ref<StoryQuestStage> stage = TechTreeStore::Tables().storyQuestStages[ids[index]];
        if (!stage)
            continue;
        for (const std::optional<int>& nextId : {stage->failureNextStageId, stage->successNextStageId}) {
            if (nextId && foundIds.Add(*nextId))
                ids.push_back(*nextId);
        }
    }
    return ids;
}

std::optional<int> StoryQuestExtension::GetStartingStageUIViewId(const StoryQuest& quest) {
    const Ref<StoryQuestStage> stage = GetStartingStage(quest);
    return stage && stage->uiViewId ? stage->uiViewId : quest.uiViewId;
}

bool StoryQuestExtension::CanView(const StoryQuest& quest) {
    return quest.active && (!quest.viewingPrerequisites || quest.viewingPrerequisites->AreMet());
}

bool StoryQuestExtension::CanStart(const StoryQuest& quest) {
    return quest.active && (!quest.startingPrerequisites || quest.startingPrerequisites->AreMet());
}

bool StoryQuestExtension::IsAlreadyStarted(const StoryQuest& quest) {
    const LastRun lastRun = LastRunOf(quest);
    // The player can only start a quest again if it has a cooldown.
    const bool canRepeat = quest.cooldownDuration.has_value();
    return lastRun.started && (!lastRun.HasEnded() || !canRepeat);
}

bool StoryQuestExtension::IsAvailable(const StoryQuest& quest, bool treatAutoStartingQuestsAsAvailable) {
    return IsInAvailableDateRange(quest, Now()) && !IsAlreadyStarted(quest) && !IsCurrentCycleInCooldown(quest) &&
           (treatAutoStartingQuestsAsAvailable || !quest.autoStart);
}

bool StoryQuestExtension::IsInAvailableDateRange(const StoryQuest& quest, double time) {
    return (!quest.availableStartDate || time >= *quest.availableStartDate) &&
           (!quest.availableEndDate || time < *quest.availableEndDate);
}

bool StoryQuestExtension::IsUnviewed(const StoryQuest& quest) {
    const Date* viewedCycleStart = StoryQuestStore::Instance().viewedStoryQuestIds.Find(quest.questId);
    if (!viewedCycleStart)
        return true;
    // If the cycle in which the player saw the quest has no start date, the quest doesn't become new again.
    return *viewedCycleStart && *viewedCycleStart != GetCurrentCycleStartDate(quest);
}

bool StoryQuestExtension::IsCurrentCycleInCooldown(const StoryQuest& quest, double time) {
    return IsFixed(quest) ? IsCurrentFixedCycleStoryQuestInCooldown(quest, time)
                          : IsDynamicCycleStoryQuestInCooldown(quest, time);
}

Date StoryQuestExtension::GetCurrentCycleStartDate(const StoryQuest& quest, double time) {
    return IsFixed(quest) ? GetCurrentFixedCycleStartDate(quest, time) : GetCurrentDynamicCycleStartDate(quest, time);
}

Date StoryQuestExtension::GetCurrentCycleEndDate(const StoryQuest& quest, double time) {
    return IsFixed(quest) ? GetCurrentFixedCycleEndDate(quest, time) : GetCurrentDynamicCycleEndDate(quest, time);
}

Date StoryQuestExtension::GetCurrentCycleAvailabilityEndDate(const StoryQuest& quest, double time) {
    return IsFixed(quest) ? GetCurrentFixedCycleAvailabilityEndDate(quest, time)
                          : GetCurrentDynamicCycleAvailabilityEndDate(quest, time);
}

Ref<AbstractTimerTracker> StoryQuestExtension::GetTimerTracker(const StoryQuest& quest) {
    return UpdatedTracker(TimerType::STORY_QUEST, quest);
}

Ref<AbstractTimerTracker> StoryQuestExtension::GetCooldownTimerTracker(const StoryQuest& quest) {
    return UpdatedTracker(TimerType::STORY_QUEST_COOLDOWN, quest);
}

double StoryQuestExtension::Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

} // namespace Pellory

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

std::optional<int64_t> FixedCycleLength(const StoryQuest& quest) {
    if (!quest.availableDuration || !quest.cooldownDuration)
        return std::nullopt;
    return int64_t{*quest.availableDuration} + *quest.cooldownDuration;
}

Date GetCurrentFixedCycleStartDate(const StoryQuest& quest, double time) {
    const int64_t length = FixedCycleLength(quest).value_or(0);
    if (!quest.availableStartDate || length == 0)
        return quest.availableStartDate;
    const int64_t elapsed = SaturatingCast<int64_t>(time) - *quest.availableStartDate;
    return Shifted(quest.availableStartDate, elapsed / length * length);
}

Date GetCurrentFixedCycleEndDate(const StoryQuest& quest, double time) {
    const std::optional<int64_t> length = FixedCycleLength(quest);
    const Date end = length ? Shifted(GetCurrentFixedCycleStartDate(quest, time), *length) : std::nullopt;
    return end ? std::min(*end, quest.availableEndDate.value_or(*end)) : quest.availableEndDate;
}

// Returns when the quest stops being available in the current cycle. This is normally the beginning of the cooldown.
// But it is the end of the cycle if no whole cycle can follow before the quest's end date, or if the quest has no end
// date.
Date GetCurrentFixedCycleAvailabilityEndDate(const StoryQuest& quest, double time) {
    const Date end = GetCurrentFixedCycleEndDate(quest, time);
    const std::optional<int64_t> length = FixedCycleLength(quest);
    if (!end || !length || !quest.availableEndDate || *quest.availableEndDate < *end + *length)
        return end;
    return Shifted(end, -int64_t{*quest.cooldownDuration});
}

bool IsCurrentFixedCycleStoryQuestInCooldown(const StoryQuest& quest, double time) {
    Date from = GetCurrentFixedCycleAvailabilityEndDate(quest, time);
    if (!from || !quest.cooldownDuration)
        return false;
    const int64_t until = *Shifted(from, *quest.cooldownDuration);
    const LastRun run = LastRunOf(quest);
    const Date cycleStart = StoryQuestExtension::GetCurrentCycleStartDate(quest);
    if (run.HasEnded() && cycleStart && *cycleStart <= *run.started)
        from = run.ended;
    return *from <= time && time < until;
}

Date GetCurrentDynamicCycleStartDate(const StoryQuest& quest, double time) {
    const LastRun run = LastRunOf(quest);
    if (!quest.cooldownDuration || !run.started || !run.ended)
        return quest.availableStartDate;
    return run.HasEnded() && time >= *Shifted(run.ended, *quest.cooldownDuration) ? run.ended : run.started;
}

/// Returns when the cooldown ends. If the quest has a duration, the cooldown begins at the end of this time, even if
/// the player has finished the quest earlier.
Date EndOfCooldownAfter(const LastRun& run, const StoryQuest& quest) {
    const Date runEnd = quest.duration ? Shifted(run.started, *quest.duration) : run.HasEnded() ? run.ended : Date();
    return Shifted(runEnd, quest.cooldownDuration.value_or(0));
}

Date GetCurrentDynamicCycleEndDate(const StoryQuest& quest, double time) {
    const LastRun run = LastRunOf(quest);
    const Date end = EndOfCooldownAfter(run, quest);
    return end && (!run.HasEnded() || *end > time) ? end : quest.availableEndDate;
}

Date GetCurrentDynamicCycleAvailabilityEndDate(const StoryQuest& quest, double time) {
    return Shifted(GetCurrentDynamicCycleEndDate(quest, time), -int64_t{quest.cooldownDuration.value_or(0)});
}

/// Whether the quest is in cooldown. This is also true if `time` is before the end of the last run: the server has set
/// that date, and the client's clock may be a little behind.
bool IsDynamicCycleStoryQuestInCooldown(const StoryQuest& quest, double time) {
    const LastRun run = LastRunOf(quest);
    return quest.cooldownDuration && run.HasEnded() && time < *EndOfCooldownAfter(run, quest);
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
    std::vector<int> ids{quest.startingStageId};
    HashSet<int> listed(ids);
    for (size_t index = 0; index < ids.size(); ++index) {
        const Ref<StoryQuestStage> stage = TechTreeStore::Tables().storyQuestStages[ids[index]];
        if (!stage)
            continue;
        for (const std::optional<int>& next : {stage->failureNextStageId, stage->successNextStageId}) {
            if (next && listed.Add(*next))
                ids.push_back(*next);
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
    const LastRun run = LastRunOf(quest);
    return run.started && (!run.HasEnded() || !quest.cooldownDuration);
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
    const Date* viewedIn = StoryQuestStore::Instance().viewedStoryQuestIds.Find(quest.questId);
    return !viewedIn || (*viewedIn && *viewedIn != GetCurrentCycleStartDate(quest));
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

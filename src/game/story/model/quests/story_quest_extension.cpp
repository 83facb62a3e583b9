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

    /// Equal dates mean that a new run began in the second in which the last one ended.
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

// A cycle ends in a cooldown only when the quest has an end date and another whole cycle fits before it.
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

/// The cooldown counts from the run's nominal end, however early it was finished.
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

/// The time may lie before the run's end, which the server has dated: the client's clock can be a little slow.
bool IsDynamicCycleStoryQuestInCooldown(const StoryQuest& quest, double time) {
    const LastRun run = LastRunOf(quest);
    return quest.cooldownDuration && run.HasEnded() && time < *EndOfCooldownAfter(run, quest);
}

/// Its dates change with the time, and a quest that was never played has no row that would bring them.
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

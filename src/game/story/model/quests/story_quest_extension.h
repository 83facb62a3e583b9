#pragma once

#include "game/core/util/selection.h"
#include "game/story/records/story_quest.h"

namespace Pellory {

class AbstractTimerTracker;
struct StoryQuestStage;

/// What follows from a quest's definition, the player's history with it and the server's clock.
///
/// Fixed cycles cut the time from the quest's start date into an available part and a cooldown, over and over.
/// A dynamic cycle begins when the player starts the quest. `time` is a timestamp of the server's.
class StoryQuestExtension {
public:
    static Ref<StoryQuestStage> GetStartingStage(const StoryQuest& quest);
    /// In the order of the table.
    static Selection<int, StoryQuestStage> EnumerateStages(const StoryQuest& quest);
    /// Breadth first from the starting stage, failure before success, each stage once.
    static std::vector<int> GetOrderedStoryQuestStageIdsForQuest(const StoryQuest& quest);
    static std::optional<int> GetQuestUIViewId(const StoryQuest& quest) { return quest.uiViewId; }
    static std::optional<int> GetStartingStageUIViewId(const StoryQuest& quest);

    /// For these two, absent prerequisites are met.
    static bool CanView(const StoryQuest& quest);
    static bool CanStart(const StoryQuest& quest);
    /// A run is under way, or the quest has no cooldown and so is spent after one.
    static bool IsAlreadyStarted(const StoryQuest& quest);
    static bool IsAvailable(const StoryQuest& quest, bool treatAutoStartingQuestsAsAvailable = false);
    static bool IsInAvailableDateRange(const StoryQuest& quest, double time);
    /// Each cycle makes a quest new again.
    static bool IsUnviewed(const StoryQuest& quest);

    static bool IsCurrentCycleInCooldown(const StoryQuest& quest, double time = Now());
    static std::optional<int64_t> GetCurrentCycleStartDate(const StoryQuest& quest, double time = Now());
    static std::optional<int64_t> GetCurrentCycleEndDate(const StoryQuest& quest, double time = Now());
    static std::optional<int64_t> GetCurrentCycleAvailabilityEndDate(const StoryQuest& quest, double time = Now());
    static std::optional<int64_t> GetDisplayStartDate(const StoryQuest& quest) {
        return GetCurrentCycleStartDate(quest);
    }
    static std::optional<int64_t> GetDisplayEndDate(const StoryQuest& quest) { return GetCurrentCycleEndDate(quest); }

    static Ref<AbstractTimerTracker> GetTimerTracker(const StoryQuest& quest);
    static Ref<AbstractTimerTracker> GetCooldownTimerTracker(const StoryQuest& quest);

private:
    static double Now();
};

} // namespace Pellory

#pragma once

#include "game/core/util/selection.h"
#include "game/story/records/story_quest.h"

namespace Pellory {

class AbstractTimerTracker;
struct StoryQuestStage;

/// Calculates the state of a quest from its definition, the player's earlier runs and the server's clock.
///
/// A quest with fixed cycles repeats at regular intervals, beginning at its start date. Dynamic cycles depend on when
/// the player starts and ends the quest. `time` is a timestamp of the server.
class StoryQuestExtension {
public:
    static Ref<StoryQuestStage> GetStartingStage(const StoryQuest& quest);
    /// Returns all stages of the quest, in the order of the table.
    static Selection<int, StoryQuestStage> EnumerateStages(const StoryQuest& quest);
    /// Returns the ids of the stages that can be reached from the starting stage without a choice of the player. They
    /// are in breadth-first order.
    static std::vector<int> GetOrderedStoryQuestStageIdsForQuest(const StoryQuest& quest);
    static std::optional<int> GetQuestUIViewId(const StoryQuest& quest) { return quest.uiViewId; }
    static std::optional<int> GetStartingStageUIViewId(const StoryQuest& quest);

    /// `CanView` and `CanStart` treat absent prerequisites as met.
    static bool CanView(const StoryQuest& quest);
    static bool CanStart(const StoryQuest& quest);
    /// Whether the quest is running, or was played before and has no cooldown. In both cases, the player can't start
    /// it.
    static bool IsAlreadyStarted(const StoryQuest& quest);
    static bool IsAvailable(const StoryQuest& quest, bool treatAutoStartingQuestsAsAvailable = false);
    static bool IsInAvailableDateRange(const StoryQuest& quest, double time);
    /// Whether the quest counts as new for the player. A quest that they have seen can count as new again in a later
    /// cycle.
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

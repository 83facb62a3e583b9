#pragma once

#include "game/events/records/competition_instance.h"

namespace Pellory {

class AbstractTimerTracker;
struct Competition;

/// Determines the phase of a competition instance from its dates and the server's clock. The phases are upcoming,
/// running, cooldown, reward and past.
class CompetitionInstanceExtension {
public:
    static bool IsStartingWithin(const CompetitionInstance& instance, double seconds);
    static bool HasStarted(const CompetitionInstance& instance) { return IsStartingWithin(instance, 0); }
    static bool IsEndingWithin(const CompetitionInstance& instance, double seconds);
    static bool HasEnded(const CompetitionInstance& instance) { return IsEndingWithin(instance, 0); }
    static bool IsEndless(const CompetitionInstance& instance) { return !instance.progressionEndDate; }
    static bool IsRunning(const CompetitionInstance& instance) { return HasStarted(instance) && !HasEnded(instance); }
    /// Like `IsRunning`, but still true at the exact time at which the competition ends.
    static bool IsInProgress(const CompetitionInstance& instance);
    static bool IsVisible(const CompetitionInstance& instance);
    /// Returns true from the visible start date until the visible end date or the reward end date, whichever is later.
    /// If the instance has neither of these end dates, it stays active forever.
    static bool IsActive(const CompetitionInstance& instance);
    static bool IsInCooldown(const CompetitionInstance& instance);
    static bool CanExpire(const CompetitionInstance& instance) { return instance.rewardEndDate.has_value(); }
    static bool HasExpired(const CompetitionInstance& instance);

    /// Returns the definition of the competition, or null if the tables lack it. The next function returns the player's
    /// progress, or null if the server has sent none.
    static Ref<Competition> GetCompetition(const CompetitionInstance& instance);
    static Ref<UserCompetition> GetUserCompetition(const CompetitionInstance& instance);
    /// Returns the tracker of the current phase, or null if this phase has none.
    static Ref<AbstractTimerTracker> GetTimerTracker(const CompetitionInstance& instance);

    /// Sorts running instances first, then upcoming ones, and ended ones last. Each of these three parts is sorted by
    /// descending sort rank, then by end, then by id.
    static int Compare(const CompetitionInstance& a, const CompetitionInstance& b);
};

} // namespace Pellory

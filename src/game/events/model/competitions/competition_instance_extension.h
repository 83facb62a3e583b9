#pragma once

#include "game/events/records/competition_instance.h"

namespace Pellory {

class AbstractTimerTracker;
struct Competition;

/// The phase of an instance by the server's clock: upcoming, running, cooldown, reward, past.
class CompetitionInstanceExtension {
public:
    static bool IsStartingWithin(const CompetitionInstance& instance, double seconds);
    static bool HasStarted(const CompetitionInstance& instance) { return IsStartingWithin(instance, 0); }
    static bool IsEndingWithin(const CompetitionInstance& instance, double seconds);
    static bool HasEnded(const CompetitionInstance& instance) { return IsEndingWithin(instance, 0); }
    static bool IsEndless(const CompetitionInstance& instance) { return !instance.progressionEndDate; }
    static bool IsRunning(const CompetitionInstance& instance) { return HasStarted(instance) && !HasEnded(instance); }
    /// Unlike `IsRunning`, it still holds at the very moment of the end.
    static bool IsInProgress(const CompetitionInstance& instance);
    static bool IsVisible(const CompetitionInstance& instance);
    /// From when it is shown until the later of the ends that it has for being shown and for rewards.
    static bool IsActive(const CompetitionInstance& instance);
    static bool IsInCooldown(const CompetitionInstance& instance);
    static bool CanExpire(const CompetitionInstance& instance) { return instance.rewardEndDate.has_value(); }
    static bool HasExpired(const CompetitionInstance& instance);

    /// These three may be null.
    static Ref<Competition> GetCompetition(const CompetitionInstance& instance);
    static Ref<UserCompetition> GetUserCompetition(const CompetitionInstance& instance);
    /// The countdown of the present phase.
    static Ref<AbstractTimerTracker> GetTimerTracker(const CompetitionInstance& instance);

    /// Running, upcoming, ended; then by falling sort rank, by end and by id.
    static int Compare(const CompetitionInstance& a, const CompetitionInstance& b);
};

} // namespace Pellory

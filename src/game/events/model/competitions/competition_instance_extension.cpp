#include "game/events/model/competitions/competition_instance_extension.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/records/competition.h"
#include "game/events/records/competition_properties.h"

namespace Pellory {
namespace {

using Instances = CompetitionInstanceExtension;

double Now() {
    return TimeSyncStore::Instance().CurrentServerTimestamp();
}

bool IsNowBetween(int64_t first, std::optional<int64_t> last) {
    return Now() >= first && (!last || Now() <= *last);
}

/// Returns the type of the current phase's timer. After the end of the competition, this is the cooldown, if there is
/// one, and then the time until the rewards expire. Returns nothing if neither is left.
std::optional<TimerType> PhaseTimerType(const CompetitionInstance& instance) {
    if (!Instances::HasStarted(instance))
        return TimerType::COMPETITION_UPCOMING;
    if (!Instances::HasEnded(instance))
        return TimerType::COMPETITION;
    if (Instances::IsInCooldown(instance))
        return TimerType::COMPETITION_COOLDOWN;
    if (Instances::CanExpire(instance) && !Instances::HasExpired(instance))
        return TimerType::COMPETITION_REWARD;
    return std::nullopt;
}

/// Returns the values by which screens sort the instances. Smaller values come first, and false comes before true.
auto DisplayOrderKey(const CompetitionInstance& instance) {
    const Ref<Competition> competition = Instances::GetCompetition(instance);
    const int64_t sortRank = competition && competition->properties ? competition->properties->sortRank.value_or(0) : 0;
    return std::tuple(!Instances::IsRunning(instance), Instances::HasStarted(instance), -sortRank,
                      instance.progressionEndDate.value_or(INT64_MAX), instance.instanceId);
}

} // namespace

bool CompetitionInstanceExtension::IsStartingWithin(const CompetitionInstance& instance, double seconds) {
    return Now() >= instance.progressionStartDate - seconds;
}

bool CompetitionInstanceExtension::IsEndingWithin(const CompetitionInstance& instance, double seconds) {
    return instance.progressionEndDate && Now() >= *instance.progressionEndDate - seconds;
}

bool CompetitionInstanceExtension::IsInProgress(const CompetitionInstance& instance) {
    return IsNowBetween(instance.progressionStartDate, instance.progressionEndDate);
}

bool CompetitionInstanceExtension::IsVisible(const CompetitionInstance& instance) {
    return IsNowBetween(instance.visibleStartDate, instance.visibleEndDate);
}

bool CompetitionInstanceExtension::IsActive(const CompetitionInstance& instance) {
    // If only one of the end dates exists, `std::max` returns it, because an empty optional is less than any date.
    return IsNowBetween(instance.visibleStartDate, std::max(instance.visibleEndDate, instance.rewardEndDate));
}

bool CompetitionInstanceExtension::IsInCooldown(const CompetitionInstance& instance) {
    return instance.cooldownEndDate && instance.progressionEndDate &&
           IsNowBetween(*instance.progressionEndDate, instance.cooldownEndDate);
}

bool CompetitionInstanceExtension::HasExpired(const CompetitionInstance& instance) {
    return instance.rewardEndDate && Now() >= *instance.rewardEndDate;
}

Ref<Competition> CompetitionInstanceExtension::GetCompetition(const CompetitionInstance& instance) {
    return TechTreeStore::Tables().competitions[instance.competitionId];
}

Ref<UserCompetition> CompetitionInstanceExtension::GetUserCompetition(const CompetitionInstance& instance) {
    return CompetitionStore::Instance().competitionProgresses.Get(instance.instanceId);
}

Ref<AbstractTimerTracker> CompetitionInstanceExtension::GetTimerTracker(const CompetitionInstance& instance) {
    const std::optional<TimerType> timerType = PhaseTimerType(instance);
    return timerType ? TimerTrackingController::Instance().GetTracker(*timerType, instance.instanceId) : nullptr;
}

int CompetitionInstanceExtension::Compare(const CompetitionInstance& a, const CompetitionInstance& b) {
    const auto order = DisplayOrderKey(a) <=> DisplayOrderKey(b);
    if (order == 0)
        return 0;
    return order < 0 ? -1 : 1;
}

} // namespace Pellory

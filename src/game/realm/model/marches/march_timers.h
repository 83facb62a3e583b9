#pragma once

#include "game/realm/model/alerts/realm_timer_tracker_manager.h"
#include "game/realm/records/march.h"

namespace Pellory {

/// Counts down to a march's arrival. While the march is stationed, counts up from the arrival.
class MarchTimerTracker : public TimerTrackerOf<March> {
public:
    MarchTimerTracker(int64_t id, TimerType timerType, Ref<March> march);

    int GetDuration() const override;
    int64_t FinishTime() const override { return model ? model->arrivalTime : 0; }
    bool IsStarted() const override { return model && !model->IsStationing(); }
    bool IsIndefinite() const override { return model && model->IsStationing(); }
    int GetTimeRemaining() const override;

protected:
    bool ShouldNotifyTickObservers(TimerState timerState) const override;
};

/// Counts down to the moment when a march with a delayed departure, such as a rally, starts walking.
class MarchDepartureDelayTimerTracker : public MarchTimerTracker {
public:
    using MarchTimerTracker::MarchTimerTracker;

    int GetDuration() const override { return model ? model->DepartureDelay() : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->sourceTime : 0; }
    bool IsStarted() const override { return model && model->IsOutbound() && model->HasDepartureDelay(); }
};

/// Keeps a tracker for each march of the realm store. While a rally or an attack on a wonder waits for its departure, a
/// second tracker counts down to the departure.
class MarchTimerTrackerManager : public RealmTimerTrackerManager {
public:
    static const Dictionary<MarchType, TimerType> marchTypeToTimerType;

    MarchTimerTrackerManager();

    /// Throws `KeyNotFoundError` if marches of this type have no timer.
    static TimerType ConvertMarchTypeToTimerType(MarchType type) { return marchTypeToTimerType.At(type); }

    void StartObserving() override;
    void RefreshTimers() override;

protected:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) override;
    void OnRealmStorePaused() override;
    void OnRealmStoreResumed() override;

private:
    void OnMarchUpdate(const Dictionary<RealmKey, Ref<March>>& diff);
    void DropOutdatedTrackers(const March& knownMarch, const Ref<March>& current);
    void UpdateOrCreateTracker(const Ref<March>& march);
};

} // namespace Pellory

#pragma once

#include "game/common/timers/abstract_timer_tracker.h"
#include "observation/aggregated_transactional.h"
#include "observation/observable_dictionary.h"
#include "observation/observation_set.h"

#include <functional>

namespace Pellory {

/// The trackers of one timer type. The keys are the ids of the trackers.
using TimerTrackerMap = ObservableDictionary<int64_t, Ref<AbstractTimerTracker>>;

/// Describes the thing that is timed, such as a research, for the speed-up screen.
struct TimerModelAssetInfo {
    std::string name;
    std::optional<DictionaryRef> widgetData;
    /// The sound event that the speed-up screen plays when the timer ends, or empty.
    std::string timerCompleteAudioString;
};

/// Owns the timer trackers of a feature, and updates them when the feature's store changes. The store's constructor
/// passes the manager to `TimerTrackingController::RegisterTimerTrackerManager`. Derive new classes from
/// `TimerTrackerManagerOf`.
class AbstractTimerTrackerManager : public Object {
public:
    const std::vector<TimerType>& ManagedTimerTypes() const { return managedTimerTypes; }

    virtual void Initialize();
    /// Starts to observe the stores, usually with `Watch`.
    virtual void StartObserving() = 0;
    /// Removes the observers that `Watch` and `observations` have added.
    virtual void StopObserving() { observations.Clear(); }
    /// Updates the trackers from the store's current records, usually with `UpdateTimerType`.
    virtual void RefreshTimers() = 0;

    /// Whether this timer type counts as available, which subclasses can define. For example, research is available
    /// while no research is running or waiting to be completed, and a shield while it protects the player's home.
    virtual bool GetCurrentAvailableState(TimerType) const { return true; }
    virtual std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType, int64_t /*id*/) { return {}; }

    /// Returns the trackers of this type, or null if this manager isn't responsible for the type.
    virtual Ref<TimerTrackerMap> GetObservableTimerTrackerMap(TimerType timerType) const;
    /// Returns the tracker with this id. If there is none yet, calls `InstantiateTracker` without a model.
    Ref<AbstractTimerTracker> GetTracker(TimerType timerType, int64_t id);

    /// Makes every tracker update its state, for example after a pause of the application.
    void OnResume();

protected:
    struct TimedModel {
        int64_t id;
        Ref<Object> model;
    };
    using TrackerTest = std::function<bool(int64_t id)>;

    explicit AbstractTimerTrackerManager(std::vector<TimerType> timerTypes);

    /// Creates a tracker for `model`, which may be null. If this returns null, the model gets no tracker.
    virtual Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) = 0;

    /// Calls `RefreshTimers` whenever `source` notifies its observers.
    void Watch(IObservable<>& source);

    /// Makes the trackers of this type match `models`: removes outdated trackers, updates the others, and creates
    /// missing ones. By default, a tracker is outdated if its id isn't in `models`. If `isTrackerValid` is set, this
    /// function decides instead.
    void UpdateTimerType(TimerType timerType, const std::vector<TimedModel>& models,
                         const TrackerTest& isTrackerValid = {});

    /// Updates the trackers of this type from the records of a dictionary. `idOf` and `modelOf` return the id and the
    /// model of a record. Both may be pointers to members.
    template <class Records, class IdOf, class ModelOf = std::identity>
        requires(!std::is_same_v<Records, std::vector<TimedModel>>)
    void UpdateTimerType(TimerType timerType, const Records& records, IdOf idOf, const TrackerTest& isTrackerValid = {},
                         ModelOf modelOf = {}) {
        std::vector<TimedModel> models;
        for (const auto& [key, record] : records) {
            if (record)
                models.push_back({static_cast<int64_t>(std::invoke(idOf, record)), std::invoke(modelOf, record)});
        }
        UpdateTimerType(timerType, models, isTrackerValid);
    }

    /// Updates the stored result of `GetCurrentAvailableState`, which is false at first. If it has changed, returns
    /// true, and notifies the observers of `Trackers(timerType)` unless a transaction is open.
    bool UpdateTrackerAvailability(TimerType timerType);

    /// Returns the trackers of this type. Throws `KeyNotFoundError` if this manager isn't responsible for the type.
    TimerTrackerMap& Trackers(TimerType timerType) const { return *managedTimers.At(timerType); }
    /// Ends and removes the tracker, if there is one.
    void RemoveTracker(TimerType timerType, int64_t id);
    /// Passes `model`, the record of a timer, to the tracker with this id. If there is no such tracker, creates one.
    /// Returns true only if an existing tracker has changed its state.
    bool UpdateOrAddTracker(TimerType timerType, int64_t id, const Ref<Object>& model);

    ObservationSet observations;
    /// A transaction that includes the tracker maps of all types.
    AggregatedTransactional managerTrx;

private:
    void RemoveStaleTrackers(TimerType timerType, const std::vector<TimedModel>& models,
                             const TrackerTest& isTrackerValid);

    std::vector<TimerType> managedTimerTypes;
    Dictionary<TimerType, Ref<TimerTrackerMap>> managedTimers;
    Dictionary<TimerType, bool> managedTimerAvailability;
};

/// Base of the managers whose trackers all have the type `Tracker`. The constructor of `Tracker` must take (id, model)
/// or (id, timer type, model).
///
///     class ShieldTimerTrackerManager : public TimerTrackerManagerOf<ShieldTimerTracker> {
///     public:
///         ShieldTimerTrackerManager() : TimerTrackerManagerOf({TimerType::SHIELD_EXPIRY}) {}
///
///         void StartObserving() override { Watch(ShieldStore::Instance().shields); }
///         void RefreshTimers() override {
///             UpdateTimerType(TimerType::SHIELD_EXPIRY, ShieldStore::Instance().shields, &Shield::id);
///         }
///     };
template <class Tracker>
class TimerTrackerManagerOf : public AbstractTimerTrackerManager {
protected:
    using AbstractTimerTrackerManager::AbstractTimerTrackerManager;

    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) override {
        using Model = std::remove_cvref_t<decltype(std::declval<Tracker>().Model())>;
        const Model typed = model.As<typename Model::Target>();
        if constexpr (std::is_constructible_v<Tracker, int64_t, TimerType, Model>)
            return New<Tracker>(id, timerType, typed);
        else
            return New<Tracker>(id, typed);
    }
};

} // namespace Pellory

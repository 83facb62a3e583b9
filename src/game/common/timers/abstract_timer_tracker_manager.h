#pragma once

#include "game/common/timers/abstract_timer_tracker.h"
#include "observation/aggregated_transactional.h"
#include "observation/observable_dictionary.h"
#include "observation/observation_set.h"

#include <functional>

namespace Pellory {

/// The trackers of one timer type, by the id of what they time.
using TimerTrackerMap = ObservableDictionary<int64_t, Ref<AbstractTimerTracker>>;

/// How the speed-up screen presents what a timer is for.
struct TimerModelAssetInfo {
    std::string name;
    std::optional<ValueDictionary> widgetData;
    /// A sound event, or empty.
    std::string timerCompleteAudioString;
};

/// Owns a feature's trackers and keeps them in step with its store, whose constructor hands it to
/// `TimerTrackingController::RegisterTimerTrackerManager`. Derive through `TimerTrackerManagerOf`.
class AbstractTimerTrackerManager : public Object {
public:
    const std::vector<TimerType>& ManagedTimerTypes() const { return managedTimerTypes; }

    virtual void Initialize();
    /// Begins observing the stores, usually with `Watch`.
    virtual void StartObserving() = 0;
    /// Ends what `Watch` and `observations` began.
    virtual void StopObserving() { observations.Clear(); }
    /// Brings the trackers in step with the store, usually with `UpdateTimerType`.
    virtual void RefreshTimers() = 0;

    /// Whether the player could have a timer of this type now.
    virtual bool GetCurrentAvailableState(TimerType) const { return true; }
    virtual std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType, int64_t /*id*/) { return {}; }

    /// Null for a type that this manager does not serve.
    virtual Ref<TimerTrackerMap> GetObservableTimerTrackerMap(TimerType timerType) const;
    /// An id that has no tracker is given one without a model.
    Ref<AbstractTimerTracker> GetTracker(TimerType timerType, int64_t id);

    /// Has every tracker look at the clock again.
    void OnResume();

protected:
    struct TimedModel {
        int64_t id;
        Ref<Object> model;
    };
    using TrackerTest = std::function<bool(int64_t id)>;

    explicit AbstractTimerTrackerManager(std::vector<TimerType> timerTypes);

    /// `model` may be null. A null result leaves the model without a tracker.
    virtual Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) = 0;

    /// Refreshes the timers whenever `source` notifies.
    void Watch(IObservable<>& source);

    /// Gives each model to the tracker of its id, or to a new one, as one change of the type's map. Before
    /// that, trackers that fail `isTrackerValid` are cleaned and removed; without the test, those that have no model.
    void UpdateTimerType(TimerType timerType, const std::vector<TimedModel>& models,
                         const TrackerTest& isTrackerValid = {});

    /// The same for the records of any dictionary. `idOf` and `modelOf` take a record, and may be pointers to members.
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

    /// Tells the observers of the type's map when its availability has changed, and returns whether it has.
    bool UpdateTrackerAvailability(TimerType timerType);

    /// Throws `KeyNotFoundError` for a type that this manager does not serve.
    TimerTrackerMap& Trackers(TimerType timerType) const { return *managedTimers.At(timerType); }
    /// Cleans and removes the tracker, if there is one.
    void RemoveTracker(TimerType timerType, int64_t id);
    /// Returns whether there was a tracker already and its state changed.
    bool UpdateOrAddTracker(TimerType timerType, int64_t id, const Ref<Object>& model);

    ObservationSet observations;
    /// Holds every tracker map.
    AggregatedTransactional managerTrx;

private:
    void RemoveStaleTrackers(TimerType timerType, const std::vector<TimedModel>& models,
                             const TrackerTest& isTrackerValid);

    std::vector<TimerType> managedTimerTypes;
    Dictionary<TimerType, Ref<TimerTrackerMap>> managedTimers;
    Dictionary<TimerType, bool> managedTimerAvailability;
};

/// A manager of one class of tracker, which is constructed from (id, model) or (id, timer type, model).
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

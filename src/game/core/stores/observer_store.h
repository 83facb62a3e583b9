#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Lets screens that don't know each other exchange values and events. Observers are notified immediately, and not only
/// once a frame as in other stores.
class ObserverStore : public BaseStore<ObserverStore> {
public:
    /// A callback that receives the old value and the new one.
    using Observer = ObserverCallback<Value, Value>;

    /// Sets a value and notifies its observers. If the value has not changed, they are only notified if `forceDiff` is
    /// true.
    void SetObservableData(std::string_view key, Value data, bool forceDiff = false) {
        observableDictionary.Put(key, std::move(data), forceDiff);
    }
    void ClearObservableData(std::string_view key) { observableDictionary.Remove(key); }

    /// Observes a key, and returns its current value. The callback doesn't run for this value.
    Value Observe(std::string_view key, const Observer& callback) {
        observableDictionary.ObserveKey(key, callback);
        return observableDictionary.Get(key);
    }
    /// Observes a key until `observations` is cleared, and returns its current value.
    Value Observe(ObservationSet& observations, const std::string& key, const Observer& callback) {
        observations.ObserveKey(observableDictionary, key, callback);
        return observableDictionary.Get(key);
    }
    void RemoveObserver(std::string_view key, const Observer& callback) {
        observableDictionary.RemoveObservationOnKey(key, callback);
    }
    void ClearObservation(std::string_view key) { observableDictionary.ClearKeyObservation(key); }

private:
    ObservableDictionary<std::string, Value> observableDictionary;
};

} // namespace Pellory

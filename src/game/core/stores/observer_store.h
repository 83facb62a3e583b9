#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"
#include "observation/observation_set.h"

namespace Pellory {

/// A blackboard through which screens that do not know each other pass values and events.
/// It is outside the frame's transaction, so observers hear of a change at once.
class ObserverStore : public BaseStore<ObserverStore> {
public:
    /// Gets the old value and the new one.
    using Observer = ObserverCallback<Value, Value>;

    /// An unchanged value is announced only with `forceDiff`.
    void SetObservableData(std::string_view key, Value data, bool forceDiff = false) {
        observableDictionary.Put(key, std::move(data), forceDiff);
    }
    void ClearObservableData(std::string_view key) { observableDictionary.Remove(key); }

    /// Returns the key's present value; the callback hears only of later ones.
    Value Observe(std::string_view key, const Observer& callback) {
        observableDictionary.ObserveKey(key, callback);
        return observableDictionary.Get(key);
    }
    /// The same, until `observations` is cleared.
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

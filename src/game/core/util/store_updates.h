#pragma once

#include "observation/observable_dictionary.h"

namespace Pellory {

/// A null record removes its key, and the keys that are not named stay.
template <class K, class UpdateK, class Record>
void ApplyPartialUpdate(ObservableDictionary<K, Ref<Record>>& target, const Dictionary<UpdateK, Ref<Record>>& update) {
    for (const auto& [key, record] : update) {
        if (record)
            target.Put(key, record);
        else
            target.Remove(key);
    }
}

/// The same, but the keys that are not named go.
template <class K, class Record>
void ApplyFullUpdate(ObservableDictionary<K, Ref<Record>>& target, const Dictionary<K, Ref<Record>>& update) {
    ApplyPartialUpdate(target, update);
    for (const K& key : target.Keys()) {
        if (!update.Contains(key))
            target.Remove(key);
    }
}

} // namespace Pellory

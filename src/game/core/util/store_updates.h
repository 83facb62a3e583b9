#pragma once

#include "observation/observable_dictionary.h"

namespace Pellory {

/// Applies an update that may contain only some of the rows. If a record is null, its row is removed.
template <class K, class UpdateK, class Record>
void ApplyPartialUpdate(ObservableDictionary<K, Ref<Record>>& target, const Dictionary<UpdateK, Ref<Record>>& update) {
    for (const auto& [key, record] : update) {
        if (record)
            target.Put(key, record);
        else
            target.Remove(key);
    }
}

/// Applies an update that contains all rows. Rows that the update lacks are removed.
template <class K, class Record>
void ApplyFullUpdate(ObservableDictionary<K, Ref<Record>>& target, const Dictionary<K, Ref<Record>>& update) {
    ApplyPartialUpdate(target, update);
    for (const K& key : target.Keys()) {
        if (!update.Contains(key))
            target.Remove(key);
    }
}

} // namespace Pellory

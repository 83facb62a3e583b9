#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "runtime/console.h"

namespace Pellory {

/// Reads a dictionary with the player's progress in the story from the device. Returns null if it is absent or damaged,
/// so that the player can still log in.
template <class V, class K = int>
std::optional<Dictionary<K, V>> ReadStoredDictionary(const IPersistentKeyValueStorage& storage, std::string_view key) {
    std::optional<Dictionary<K, V>> dictionary;
    if (storage.HasKey(key))
        RunAndLogErrors(/*context=*/nullptr, [&] { dictionary = storage.GetDict<K, V>(key); });
    return dictionary;
}

} // namespace Pellory

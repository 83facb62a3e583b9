#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "runtime/console.h"

namespace Pellory {

/// Reads what the device remembers of the player's way through the story. Nothing when the key is
/// absent, or when its value is damaged, which is logged: losing marks must not stop the login.
template <class V, class K = int>
std::optional<Dictionary<K, V>> ReadStoredMarks(const IPersistentKeyValueStorage& storage, std::string_view key) {
    std::optional<Dictionary<K, V>> marks;
    if (storage.HasKey(key))
        RunLogged(nullptr, [&] { marks = storage.GetDict<K, V>(key); });
    return marks;
}

} // namespace Pellory

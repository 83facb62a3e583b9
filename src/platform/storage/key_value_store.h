#pragma once

#include "platform/storage/storage_medium.h"
#include "runtime/time_span.h"

namespace Engine {

/// Maps keys to small values, such as numbers and texts, and saves them in a `StorageMedium`. The values are loaded
/// when they are first needed. Only for the main thread.
class KeyValueStore {
public:
    /// `saveDelay` is the time between a change and saving it, so that several changes are saved together. If it is
    /// zero, each change is saved at once.
    KeyValueStore(std::unique_ptr<StorageMedium> medium, TimeSpan saveDelay);
    ~KeyValueStore() { Save(); }

    /// Loads the values if they aren't loaded yet. Throws if the medium can't load them. Callers can then try again.
    void Open() { Values(); }
    /// Asks the player for everything that loading needs, such as a password. The future is ready when the player has
    /// answered. If there is nothing to ask, it may be a deferred future, which never becomes ready by itself.
    std::future<void> Unlock() { return medium->Unlock(); }
    /// Loads only the values that can be read.
    void Salvage() { values = medium->Salvage(); }

    /// Returns null if the key is missing.
    Value Get(std::string_view key) { return Values().Get(key); }
    bool Contains(std::string_view key) { return Values().Contains(key); }
    void Set(std::string_view key, Value value);
    void Remove(std::string_view key);
    /// Renames all keys that begin with `oldPrefix`, so that they begin with `newPrefix` instead. If a new key is
    /// already in use, its old value isn't lost: it moves to the key that `SecretVault::NameOfNextValue` returns.
    void ReplaceKeyPrefix(std::string_view oldPrefix, const std::string& newPrefix);

    /// Saves all changes. If this fails, logs the error, and the next `Save` tries it again.
    void Save();
    bool HasUnsavedChanges() const { return hasChanges; }
    void SaveIfDue();

private:
    const DictionaryRef& Values();
    void OnChanged();

    std::unique_ptr<StorageMedium> medium;
    TimeSpan saveDelay;
    std::optional<DictionaryRef> values;
    bool hasChanges = false;
    /// The monotonic time at which `SaveIfDue` saves the changes. Empty if there are none, or if saving them has
    /// failed.
    std::optional<TimeSpan> saveTime;
};

} // namespace Engine

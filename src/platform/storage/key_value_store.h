#pragma once

#include "platform/storage/storage_medium.h"
#include "runtime/time_span.h"

namespace Engine {

/// Small values that outlast the program: numbers and texts by key. The medium is read on first
/// use. Main thread only.
class KeyValueStore {
public:
    /// Changes are gathered for `saveDelay` before they are saved; with none, each is saved at once.
    KeyValueStore(std::unique_ptr<StorageMedium> medium, TimeSpan saveDelay);
    ~KeyValueStore() { Save(); }

    /// Reads the medium now, and throws what that throws. May be repeated.
    void Open() { Values(); }
    /// Asks the player for what that needs. Ends when they have answered.
    std::future<void> Unlock() { return medium->Unlock(); }
    /// Goes on without what the medium cannot read.
    void Salvage() { values = medium->Salvage(); }

    /// Null when absent.
    Value Get(std::string_view key) { return Values().Get(key); }
    bool Contains(std::string_view key) { return Values().Contains(key); }
    void Set(std::string_view key, Value value);
    void Remove(std::string_view key);
    /// For all keys that begin with `former`. What has the new key already is the later one; see
    /// `SecretVault::NameOfOther`.
    void Rename(std::string_view former, const std::string& beginning);

    /// A failure is logged, and the changes wait for the next save.
    void Save();
    bool HasUnsavedChanges() const { return hasChanges; }
    void SaveIfDue();

private:
    const ValueDictionary& Values();
    void OnChanged();

    std::unique_ptr<StorageMedium> medium;
    TimeSpan saveDelay;
    std::optional<ValueDictionary> values;
    bool hasChanges = false;
    /// In monotonic time.
    std::optional<TimeSpan> saveTime;
};

} // namespace Engine

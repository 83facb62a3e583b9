#include "platform/storage/key_value_store.h"

#include "platform/storage/secret_vault.h"
#include "runtime/clock.h"
#include "runtime/console.h"
#include "runtime/format.h"

namespace Engine {
namespace {

/// The maximum length of a text in bytes. Without this limit, a server could send a huge text that slows down every
/// start of the game, even when the game is then played on another server.
constexpr size_t longestText = 1'000'000;

/// Sets a value. The key's previous value isn't lost, because it may be the login to another home. It moves on to a key
/// such as "other token", and so on.
void SetAndRenameOldEntry(const DictionaryRef& values, std::string key, Value value) {
    for (; !value.IsNull(); key = SecretVault::NameOfNextValue(key)) {
        Value existing = values.Get(key);
        values.Set(key, value);
        value = std::move(existing);
    }
}

} // namespace

KeyValueStore::KeyValueStore(std::unique_ptr<StorageMedium> medium, TimeSpan saveDelay)
    : medium(std::move(medium)), saveDelay(saveDelay) {}

void KeyValueStore::Set(std::string_view key, Value value) {
    if (value.IsText() && value.AsText().size() > longestText)
        return Console::LogWarning(Format("{0} is too long to be kept", key));
    if (Get(key) == value)
        return;
    Values().Set(key, std::move(value));
    OnChanged();
}

void KeyValueStore::Remove(std::string_view key) {
    if (Values().Remove(key))
        OnChanged();
}

void KeyValueStore::ReplaceKeyPrefix(std::string_view oldPrefix, const std::string& newPrefix) {
    const DictionaryRef& allValues = Values();
    bool isChanged = false;
    for (const std::string& key : allValues.Keys()) {
        if (!key.starts_with(oldPrefix))
            continue;
        const Value value = allValues.Get(key);
        allValues.Remove(key);
        SetAndRenameOldEntry(allValues, newPrefix + key.substr(oldPrefix.size()), value);
        isChanged = true;
    }
    if (isChanged)
        OnChanged();
}

void KeyValueStore::Save() {
    saveTime.reset();
    if (hasChanges)
        hasChanges = !RunAndLogErrors(/*context=*/nullptr, [&] { medium->Save(*values); });
}

void KeyValueStore::SaveIfDue() {
    if (saveTime && Clock::Current().Monotonic() >= *saveTime)
        Save();
}

const DictionaryRef& KeyValueStore::Values() {
    if (!values)
        values = medium->Load();
    return *values;
}

void KeyValueStore::OnChanged() {
    hasChanges = true;
    if (!saveTime)
        saveTime = Clock::Current().Monotonic() + saveDelay;
    SaveIfDue();
}

} // namespace Engine

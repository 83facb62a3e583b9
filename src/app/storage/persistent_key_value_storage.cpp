#include "app/storage/persistent_key_value_storage.h"

#include "platform/storage/device_storage.h"
#include "runtime/format.h"

namespace Nuvo {

Value IPersistentKeyValueStorage::Require(std::string_view key) const {
    Value value = Read(key);
    if (value.IsNull())
        throw KeyNotFoundError(Format("The key {0} does not exist in the storage", key));
    return value;
}

void PreferencesKeyValueStorage::DeleteKey(std::string_view key) {
    DeviceStorage::Preferences().Remove(key);
}

Value PreferencesKeyValueStorage::Read(std::string_view key) const {
    return DeviceStorage::Preferences().Get(key);
}

void PreferencesKeyValueStorage::Write(std::string_view key, Value value) {
    DeviceStorage::Preferences().Set(key, std::move(value));
}

Value SecureKeyValueStorage::Read(std::string_view key) const {
    return DeviceStorage::Secrets().Get(key);
}

void SecureKeyValueStorage::Write(std::string_view key, Value value) {
    DeviceStorage::Secrets().Set(key, std::move(value));
}

} // namespace Nuvo

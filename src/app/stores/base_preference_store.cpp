#include "app/stores/base_preference_store.h"

namespace Nuvo {

BasePreferenceStore::BasePreferenceStore() {
    InitializeStringCache(LOCALE_KEY);
}

void BasePreferenceStore::InitializeStringCache(std::string_view key, const std::optional<std::string>& defaultValue) {
    const std::optional<std::string> stored = storage.FindString(key);
    cache.Set(key, stored ? stored : defaultValue);
}

void BasePreferenceStore::InitializeIntCache(std::string_view key, int defaultValue) {
    cache.Set(key, storage.Read(key).AsOr<int64_t>(defaultValue));
}

void BasePreferenceStore::InitializeFloatCache(std::string_view key, float defaultValue) {
    cache.Set(key, storage.GetFloat(key, defaultValue));
}

void BasePreferenceStore::Update(std::string_view key, const Value& value) {
    cache.Set(key, value);
    storage.Write(key, value);
}

} // namespace Nuvo

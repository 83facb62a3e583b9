#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "foundation/singletons/singleton.h"

namespace Nuvo {

/// The settings on this device. A derived store must initialise each of its keys in its constructor, because the
/// getters only read the cache.
class BasePreferenceStore : public Singleton<BasePreferenceStore> {
public:
    static constexpr std::string_view LOCALE_KEY = "locale";

    BasePreferenceStore();

    std::optional<std::string> Locale() const { return GetString(LOCALE_KEY); }

protected:
    void InitializeStringCache(std::string_view key, const std::optional<std::string>& defaultValue = {});
    void InitializeIntCache(std::string_view key, int defaultValue);
    void InitializeBoolCache(std::string_view key, bool defaultValue) { InitializeIntCache(key, defaultValue); }
    void InitializeFloatCache(std::string_view key, float defaultValue);

    template <class K, class V>
    void InitializeDictCache(std::string_view key, const std::optional<Dictionary<K, V>>& defaultValue = {}) {
        if (storage.HasKey(key))
            cache.Set(key, Value::Box(storage.GetDict<K, V>(key)));
        else
            cache.Set(key, defaultValue ? Value::Box(*defaultValue) : Value());
    }

    void UpdateString(std::string_view key, const std::string& value) { Update(key, value); }
    void UpdateInt(std::string_view key, int value) { Update(key, value); }
    void UpdateLong(std::string_view key, int64_t value) { Update(key, value); }
    void UpdateBool(std::string_view key, bool value) { UpdateInt(key, value); }
    void UpdateFloat(std::string_view key, float value) { Update(key, value); }

    template <class K, class V>
    void UpdateDict(std::string_view key, const Dictionary<K, V>& value) {
        cache.Set(key, Value::Box(value));
        storage.SetDict(key, value);
    }

    std::optional<std::string> GetString(std::string_view key) const { return cache.Get(key).TryAs<std::string>(); }
    int GetInt(std::string_view key) const { return cache.Get(key).AsOrDefault<int>(); }
    int64_t GetLong(std::string_view key) const { return cache.Get(key).AsOrDefault<int64_t>(); }
    bool GetBool(std::string_view key) const { return GetInt(key) > 0; }
    float GetFloat(std::string_view key) const { return cache.Get(key).AsOrDefault<float>(); }

    /// Returns a copy of the dictionary. Returns null if there is none, or if its keys or values have other types.
    template <class K, class V>
    std::optional<Dictionary<K, V>> GetDict(std::string_view key) const {
        return cache.Get(key).TryAs<Dictionary<K, V>>();
    }

private:
    void Update(std::string_view key, const Value& value);

    DictionaryRef cache;
    PreferencesKeyValueStorage storage;
};

} // namespace Nuvo

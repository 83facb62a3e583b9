#pragma once

#include "runtime/fields.h"

namespace Nuvo {

/// Stores small values permanently. The `Get` functions without a default value throw `KeyNotFoundError` if the key is
/// absent. `GetList` and `GetDict` throw `DataError` if the stored value has another type.
class IPersistentKeyValueStorage {
public:
    virtual ~IPersistentKeyValueStorage() = default;

    bool HasKey(std::string_view key) const { return !Read(key).IsNull(); }

    int GetInt(std::string_view key) const { return Require(key).AsOrDefault<int>(); }
    int GetInt(std::string_view key, int defaultValue) const { return Read(key).AsOr(defaultValue); }
    void SetInt(std::string_view key, int value) { Write(key, value); }

    float GetFloat(std::string_view key, float defaultValue) const { return Read(key).AsOr(defaultValue); }
    void SetFloat(std::string_view key, float value) { Write(key, value); }

    std::string GetString(std::string_view key) const { return Require(key).AsOrDefault<std::string>(); }
    std::string GetString(std::string_view key, std::string defaultValue) const {
        return Read(key).AsOr(std::move(defaultValue));
    }
    std::optional<std::string> FindString(std::string_view key) const { return Read(key).TryAs<std::string>(); }
    void SetString(std::string_view key, std::string value) { Write(key, std::move(value)); }

    template <class T>
    std::vector<T> GetList(std::string_view key) const {
        return FromJson<std::vector<T>>(GetString(key), std::string(key));
    }
    template <class T>
    std::vector<T> GetList(std::string_view key, std::vector<T> defaultValue) const {
        return HasKey(key) ? GetList<T>(key) : defaultValue;
    }
    template <class T>
    void SetList(std::string_view key, const std::vector<T>& list) {
        SetString(key, ToJson(list));
    }

    template <class K, class V>
    Dictionary<K, V> GetDict(std::string_view key) const {
        return FromJson<Dictionary<K, V>>(GetString(key), std::string(key));
    }
    template <class K, class V>
    Dictionary<K, V> GetDict(std::string_view key, Dictionary<K, V> defaultValue) const {
        return HasKey(key) ? GetDict<K, V>(key) : defaultValue;
    }
    template <class K, class V>
    void SetDict(std::string_view key, const Dictionary<K, V>& dict) {
        SetString(key, ToJson(dict));
    }

protected:
    /// Returns null if the key is absent.
    virtual Value Read(std::string_view key) const = 0;
    virtual void Write(std::string_view key, Value value) = 0;

private:
    Value Require(std::string_view key) const;
};

/// Stores values in the device's preferences, without encryption.
class PreferencesKeyValueStorage final : public Object, public IPersistentKeyValueStorage {
public:
    void DeleteKey(std::string_view key);

    Value Read(std::string_view key) const override;
    void Write(std::string_view key, Value value) override;
};

/// Stores values in the device's protected storage for credentials.
class SecureKeyValueStorage final : public Object, public IPersistentKeyValueStorage {
private:
    Value Read(std::string_view key) const override;
    void Write(std::string_view key, Value value) override;
};

} // namespace Nuvo

#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "foundation/singletons/singleton.h"

namespace Nuvo {

/// The preferences of the logged-in user. Each account on each server has its own preferences.
class BaseUserKeyValueStorage : public Singleton<BaseUserKeyValueStorage>, public IPersistentKeyValueStorage {
public:
    BaseUserKeyValueStorage(std::string cacheDesignation, int userId);

private:
    Value Read(std::string_view key) const final;
    void Write(std::string_view key, Value value) final;

    std::string InternalKey(std::string_view key) const;

    PreferencesKeyValueStorage backingKeyValueStorage;
    std::string cacheDesignation;
    int userId;
};

} // namespace Nuvo

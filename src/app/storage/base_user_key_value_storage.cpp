#include "app/storage/base_user_key_value_storage.h"

#include "runtime/format.h"

namespace Nuvo {

BaseUserKeyValueStorage::BaseUserKeyValueStorage(std::string cacheDesignation, int userId)
    : cacheDesignation(std::move(cacheDesignation)), userId(userId) {}

Value BaseUserKeyValueStorage::Read(std::string_view key) const {
    return backingKeyValueStorage.Read(InternalKey(key));
}

void BaseUserKeyValueStorage::Write(std::string_view key, Value value) {
    backingKeyValueStorage.Write(InternalKey(key), std::move(value));
}

std::string BaseUserKeyValueStorage::InternalKey(std::string_view key) const {
    return Format("{0}:{1}:{2}", cacheDesignation, userId, key);
}

} // namespace Nuvo

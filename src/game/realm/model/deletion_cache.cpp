/*
 * Holds each deletion twice: `recordMap` finds it by key, and `sortedRecords` keeps the oldest
 * first for expiry. `Add`, `Remove` and `Clear` change both together, so the two always hold the
 * same records. Lookups don't check the age, so old records count until `Update` runs.
 */
#include "game/realm/model/deletion_cache.h"

#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/records/realm_object.h"

#include <tuple>

namespace Pellory {

// The key breaks ties, because the set would otherwise drop a second object's deletion with the
// same timestamp.
bool DeletionCache::CompareTimestampAndRealmkey::operator()(const DeletionRecord& a, const DeletionRecord& b) const {
    return std::tie(a.timestamp, a.key.objectType, a.key.objectId) <
           std::tie(b.timestamp, b.key.objectType, b.key.objectId);
}

void DeletionCache::Add(RealmKey key, int64_t timestamp, uint64_t version) {
    // An earlier record may have another timestamp, and then the insertion wouldn't replace it in
    // the set.
    Remove(key);
    const DeletionRecord record{timestamp, version, key};
    sortedRecords.insert(record);
    recordMap.Add(key, record);
}

bool DeletionCache::Remove(RealmKey key) {
    const std::optional<DeletionRecord> record = recordMap.Take(key);
    return record && sortedRecords.erase(*record) > 0;
}

bool DeletionCache::IsDeletedObject(const RealmObject& object) const {
    const DeletionRecord* record = recordMap.Find(object.Key());
    return record && record->version >= object.rowVersion;
}

void DeletionCache::Update() {
    const auto now = static_cast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp());
    const int64_t oldestToKeep = now - ConfigStore::Config().worldObjectCacheExpiryPeriod;
    while (!sortedRecords.empty() && sortedRecords.begin()->timestamp < oldestToKeep)
        Remove(sortedRecords.begin()->key);
}

void DeletionCache::Clear() {
    recordMap.Clear();
    sortedRecords.clear();
}

} // namespace Pellory

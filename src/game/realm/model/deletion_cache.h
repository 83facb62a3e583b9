#pragma once

#include "game/realm/records/realm_key.h"
#include "runtime/dictionary.h"

#include <set>

namespace Pellory {

struct RealmObject;

struct DeletionRecord {
    int64_t timestamp = 0;
    uint64_t version = 0;
    RealmKey key;
};

/// Remembers recently deleted sites and activities, so that a packet that arrives late doesn't bring them back.
class DeletionCache {
public:
    /// Remembers that the object with this key was deleted. This replaces an earlier deletion of the same object.
    void Add(RealmKey key, int64_t timestamp, uint64_t version);
    /// Forgets that the object with this key was deleted. Returns false if the cache didn't know of a deletion.
    bool Remove(RealmKey key);
    /// Whether `object` was deleted. Returns false if it is newer than the deletion, because then the object exists
    /// again.
    bool IsDeletedObject(const RealmObject& object) const;

    /// Forgets the deletions that are older than `worldObjectCacheExpiryPeriod`.
    void Update();
    void Clear();

private:
    struct CompareTimestampAndRealmkey {
        bool operator()(const DeletionRecord& a, const DeletionRecord& b) const;
    };

    Dictionary<RealmKey, DeletionRecord> recordMap;
    std::set<DeletionRecord, CompareTimestampAndRealmkey> sortedRecords;
};

} // namespace Pellory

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

/// Remembers for a while what was deleted, so that a packet which comes late does not bring it back.
class DeletionCache {
public:
    /// Replaces an earlier record of the key.
    void Add(RealmKey key, int64_t timestamp, uint64_t version);
    /// Whether there was a record.
    bool Remove(RealmKey key);
    /// Whether it was deleted at its own version or a later one.
    bool IsDeletedObject(const RealmObject& object) const;

    /// Drops the records that are older than the configured period.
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

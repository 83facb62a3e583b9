#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// The running construction of a room on a land. It raises the room to `level`.
struct Construction : Object {
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;
    int landId = 0;
    /// The id of the room's `Building` record.
    int levelRegenUnitId = 0;
    int level = 0;

    /// Compares everything except the land.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<Construction>& fields);
};

/// A running exploration of a land.
struct Exploration : Object {
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;
    int landId = 0;

    static void Describe(Fields<Exploration>& fields);
};

class ExplorationExtension {
public:
    /// Compares everything except the land.
    static bool Equals(const Exploration& exploration, const Ref<Exploration>& other);
};

} // namespace Pellory

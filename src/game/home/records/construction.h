#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// A building on its way to `level`.
struct Construction : Object {
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;
    int landId = 0;
    /// The building's id.
    int levelRegenUnitId = 0;
    int level = 0;

    /// The land takes no part.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<Construction>& fields);
};

/// A land being opened up.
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
    /// The land takes no part.
    static bool Equals(const Exploration& exploration, const Ref<Exploration>& other);
};

} // namespace Pellory

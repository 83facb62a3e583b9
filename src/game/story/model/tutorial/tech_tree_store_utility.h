#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// Caches results that are calculated from the tables, until the version of the tables changes.
class TechTreeStoreUtility {
public:
    /// Returns the tutorial tracks that this client can run: their first stage is active, and the client supports
    /// everything in it.
    static const HashSet<int>& ValidTutorialTracks();
};

} // namespace Pellory

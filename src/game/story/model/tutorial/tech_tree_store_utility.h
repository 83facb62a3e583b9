#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// Facts derived from the tables, and kept until their version changes.
class TechTreeStoreUtility {
public:
    /// The tracks whose first stage is active and one that this client can run.
    static const HashSet<int>& ValidTutorialTracks();
};

} // namespace Pellory

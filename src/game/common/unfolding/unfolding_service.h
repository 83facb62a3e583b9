#pragma once

#include "game/common/records/unfolding.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Whether the player has reached a feature yet. The keys that the client knows are in `UnfoldingStep`.
class UnfoldingService {
public:
    /// An override in the server's configuration decides alone, even for a key that the tables lack.
    static bool IsUnfolded(const std::string& key, int level = 1, bool respectOverrides = true,
                           bool isUnfoldedIfKeyMissing = true);

    /// The highest level whose own prerequisites are met, whatever those of lower levels say.
    static int DetermineUserUnfoldingLevel(const std::string& key);

    /// The features that depend on a group of prerequisites.
    static HashSet<std::string> GetUnfoldingStepsByPrerequisiteGroupType(const std::string& groupType);
};

} // namespace Pellory

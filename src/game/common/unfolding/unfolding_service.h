#pragma once

#include "game/common/records/unfolding.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Finds out which features the player has unlocked. `UnfoldingStep` contains the keys of the features.
class UnfoldingService {
public:
    /// Whether the player has unlocked the feature up to this level, or `isUnfoldedIfKeyMissing` if the tables lack the
    /// feature. If `respectOverrides` is true, `GameConfig::unfoldingOverrides` takes precedence.
    static bool IsUnfolded(const std::string& key, int level = 1, bool respectOverrides = true,
                           bool isUnfoldedIfKeyMissing = true);

    /// A feature can have several levels, each with its own prerequisites. Returns the highest level whose
    /// prerequisites are met, even if those of a lower level are not. Returns 0 if there is none.
    static int DetermineUserUnfoldingLevel(const std::string& key);

    /// Returns the keys of the features whose prerequisites use this prerequisite group, such as "hero_levels".
    static HashSet<std::string> GetUnfoldingStepsByPrerequisiteGroupType(const std::string& groupType);
};

} // namespace Pellory

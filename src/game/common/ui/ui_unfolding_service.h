#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Tells the player which prerequisites must be met before a feature unfolds.
class UIUnfoldingService {
public:
    /// Returns whether the feature is still locked. If it is, calls `DisplayUnfoldingPrereqView`, and the caller must
    /// not open the feature.
    static bool DisplayViewIfNotUnfolded(const std::string& key, int level = 1, bool isUnfoldedIfKeyMissing = true);

    /// Tells the player why this level of the feature is locked. Shows nothing if all its prerequisites are met.
    static void DisplayUnfoldingPrereqView(const std::string& key, int level = 1);
    static std::optional<ListRef> GetUnfoldingPrereqViewParams(const std::string& key, int level = 1);
};

} // namespace Pellory

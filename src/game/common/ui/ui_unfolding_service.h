#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Tells the player what a feature that is still folded is waiting for.
class UIUnfoldingService {
public:
    /// True when the feature is folded and the caller must stop.
    static bool DisplayViewIfNotUnfolded(const std::string& key, int level = 1, bool isUnfoldedIfKeyMissing = true);

    /// Shows nothing when the prerequisites of that level are met, as when only an override keeps it folded.
    static void DisplayUnfoldingPrereqView(const std::string& key, int level = 1);
    static std::optional<ValueList> GetUnfoldingPrereqViewParams(const std::string& key, int level = 1);
};

} // namespace Pellory

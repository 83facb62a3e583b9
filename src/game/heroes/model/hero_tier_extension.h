#pragma once

#include "game/inventory/model/resource.h"

namespace Pellory {

struct HeroTier;

/// What follows from a tier's catalogue record.
class HeroTierExtension {
public:
    /// What the tier-up to this tier costs of one resource.
    static int GetResourceCost(const HeroTier& tier, ResourceInfo::Type type);
};

} // namespace Pellory

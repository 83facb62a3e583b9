#include "game/heroes/model/hero_tier_extension.h"

#include "game/heroes/model/hero_tier.h"

namespace Pellory {

int HeroTierExtension::GetResourceCost(const HeroTier& tier, ResourceInfo::Type type) {
    switch (type) {
    case ResourceInfo::Type::RES1: return tier.costRes1;
    case ResourceInfo::Type::RES2: return tier.costRes2;
    case ResourceInfo::Type::RES3: return tier.costRes3;
    case ResourceInfo::Type::RES4: return tier.costRes4;
    }
    return 0;
}

} // namespace Pellory

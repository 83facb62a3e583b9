#include "game/heroes/model/hero_attribute_utils.h"

#include <utility>

namespace Pellory {
namespace {

using enum AttributeSourceType;

/// Decides whether an attribute source counts in a query about certain heroes. `isGivenHero` says whether the source id
/// is the type of one of them. `includePlayerWideSources` adds what affects the player as a whole, such as research and
/// other heroes, but no furniture.
bool IsIncluded(AttributeSourceType type, int64_t sourceId, bool isGivenHero, bool includeEquipment,
                bool includePlayerWideSources) {
    switch (type) {
    case SOURCE_TYPE_HERO:
    case SOURCE_TYPE_HERO_ABILITY: return isGivenHero;
    case SOURCE_TYPE_GLOBAL_HERO:
    case SOURCE_TYPE_GLOBAL_HERO_ABILITY: return includePlayerWideSources || isGivenHero;
    // Furniture with a global effect counts for every hero.
    case SOURCE_TYPE_EQUIPMENT_HERO_GLOBAL:
    case SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL: return includeEquipment;
    case SOURCE_TYPE_EQUIPMENT_HERO: return includeEquipment && isGivenHero;
    default: return includePlayerWideSources && AttributeSourceUtils::IsGlobalSource(type, sourceId);
    }
}

} // namespace

AttributeSourceFilter HeroAttributeUtils::GetAttributeSourceFilterFn(int heroType, bool includeEquipmentSources,
                                                                     bool includeNonHeroSources,
                                                                     HashSet<int> supportingHeroTypes) {
    return [=, supporters = std::move(supportingHeroTypes)](AttributeSourceType type, int64_t sourceId) {
        // Heroes can have skills that support others in the same building.
        if (type == SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL)
            return std::in_range<int>(sourceId) && supporters.Contains(static_cast<int>(sourceId));
        // If the source is a hero or a hero's furniture, `sourceId` is the hero type. For other sources, `IsIncluded`
        // ignores `isGivenHero`.
        return IsIncluded(type, sourceId, /*isGivenHero=*/sourceId == heroType, includeEquipmentSources,
                          includeNonHeroSources);
    };
}

AttributeSourceFilter HeroAttributeUtils::GetAttributeSourceFilterFnMany(HashSet<int64_t> heroTypes,
                                                                         bool includeEquipmentSources,
                                                                         bool includeNonHeroSources) {
    return [=, heroTypes = std::move(heroTypes)](AttributeSourceType type, int64_t sourceId) {
        // If the source is a hero or a hero's furniture, `sourceId` is the hero type. For other sources, `IsIncluded`
        // ignores `isGivenHero`.
        return IsIncluded(type, sourceId, /*isGivenHero=*/heroTypes.Contains(sourceId), includeEquipmentSources,
                          includeNonHeroSources);
    };
}

} // namespace Pellory

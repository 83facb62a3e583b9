#include "game/heroes/model/hero_attribute_utils.h"

#include <utility>

namespace Pellory {
namespace {

using enum AttributeSourceType;

/// `isGivenHero` says whether the attribute source belongs to a hero for whom the filter was made.
bool IsIncluded(AttributeSourceType type, int64_t id, bool isGivenHero, bool includeEquipment, bool includeNonHero) {
    switch (type) {
    case SOURCE_TYPE_HERO:
    case SOURCE_TYPE_HERO_ABILITY: return isGivenHero;
    case SOURCE_TYPE_GLOBAL_HERO:
    case SOURCE_TYPE_GLOBAL_HERO_ABILITY: return includeNonHero || isGivenHero;
    case SOURCE_TYPE_EQUIPMENT_HERO_GLOBAL:
    case SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL: return includeEquipment;
    case SOURCE_TYPE_EQUIPMENT_HERO: return includeEquipment && isGivenHero;
    default: return includeNonHero && AttributeSourceUtils::IsGlobalSource(type, id);
    }
}

} // namespace

AttributeSourceFilter HeroAttributeUtils::GetAttributeSourceFilterFn(int heroType, bool includeEquipmentSources,
                                                                     bool includeNonHeroSources,
                                                                     HashSet<int> multisiteSupportHeroTypes) {
    return [=, supporters = std::move(multisiteSupportHeroTypes)](AttributeSourceType type, int64_t id) {
        if (type == SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL)
            return std::in_range<int>(id) && supporters.Contains(static_cast<int>(id));
        return IsIncluded(type, id, id == heroType, includeEquipmentSources, includeNonHeroSources);
    };
}

AttributeSourceFilter HeroAttributeUtils::GetAttributeSourceFilterFnMany(HashSet<int64_t> heroTypes,
                                                                         bool includeEquipmentSources,
                                                                         bool includeNonHeroSources) {
    return [=, heroTypes = std::move(heroTypes)](AttributeSourceType type, int64_t id) {
        return IsIncluded(type, id, heroTypes.Contains(id), includeEquipmentSources, includeNonHeroSources);
    };
}

} // namespace Pellory

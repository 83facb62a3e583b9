#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Creates filters that decide which attributes count in a query about one or several heroes. The attributes that these
/// heroes get from their tiers and ranks always count.
///
/// `includeEquipmentSources` adds the attributes of these heroes' furniture, and all other attributes of furniture that
/// affect the player as a whole.
///
/// `includeNonHeroSources` adds all other attributes that affect the player as a whole, such as those from research. In
/// spite of the name, some of them come from other heroes.
///
/// `supportingHeroTypes` adds the skills with which the heroes in this set support others in the same building.
class HeroAttributeUtils {
public:
    static AttributeSourceFilter GetAttributeSourceFilterFn(int heroType, bool includeEquipmentSources = true,
                                                            bool includeNonHeroSources = true,
                                                            HashSet<int> supportingHeroTypes = {});
    static AttributeSourceFilter GetAttributeSourceFilterFnMany(HashSet<int64_t> heroTypes,
                                                                bool includeEquipmentSources = true,
                                                                bool includeNonHeroSources = true);
};

} // namespace Pellory

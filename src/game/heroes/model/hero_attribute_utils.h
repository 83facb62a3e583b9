#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Creates filters for attribute queries about one hero or several. The sources of these heroes always count.
/// `includeEquipmentSources` adds the equipment that they wear and all equipment with global effects.
/// `includeNonHeroSources` adds all other global sources, including those of other heroes. `multisiteSupportHeroTypes`
/// adds the support skills of the heroes that it names.
class HeroAttributeUtils {
public:
    static AttributeSourceFilter GetAttributeSourceFilterFn(int heroType, bool includeEquipmentSources = true,
                                                            bool includeNonHeroSources = true,
                                                            HashSet<int> multisiteSupportHeroTypes = {});
    static AttributeSourceFilter GetAttributeSourceFilterFnMany(HashSet<int64_t> heroTypes,
                                                                bool includeEquipmentSources = true,
                                                                bool includeNonHeroSources = true);
};

} // namespace Pellory

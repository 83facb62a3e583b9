#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Says which attribute sources count for a hero or for several. Their own always do. The first flag adds what
/// they wear and all global equipment; the second adds the other global sources, other heroes' among them.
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

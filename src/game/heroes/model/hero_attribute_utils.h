#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Creates filters for attribute queries about one hero or several. A filter selects the attribute sources that count.
/// The heroes' own sources always do.
///
/// `includeEquipmentSources` adds the equipment that these heroes wear, and all equipment that affects the player as a
/// whole. `includeNonHeroSources` adds all other sources that affect the player as a whole, including those of other
/// heroes. `multisiteSupportHeroTypes` adds the support skills of the heroes that it contains.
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

/*
 * Searches a short fixed list for the source type; a type that isn't listed counts as not global.
 */
#include "game/research/records/attribute_source.h"

#include <algorithm>

namespace Pellory {

bool AttributeSourceUtils::IsGlobalSource(AttributeSourceType sourceType, int64_t) {
    return std::ranges::find(GLOBAL_SOURCE_TYPES, sourceType) != GLOBAL_SOURCE_TYPES.end();
}

} // namespace Pellory

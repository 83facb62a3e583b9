#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The categories of buildings, by their use. The minimap can show the buildings of one category.
NAMED_ENUM(InteriorTypeCategory, None, GYM, BOOKS, CAFE, VINTAGE, ARCADE, COURT, DANCE);

} // namespace Pellory

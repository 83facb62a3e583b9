#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// What a building is for. The minimap can show where those of one kind are.
NAMED_ENUM(InteriorTypeCategory, None, GYM, BOOKS, CAFE, VINTAGE, ARCADE, COURT, DANCE);

} // namespace Pellory

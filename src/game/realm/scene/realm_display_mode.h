#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// How the city is shown: in the tilted view, or as the minimap from straight above.
NAMED_ENUM(RealmDisplayMode, DEFAULT, MINIMAP);

} // namespace Pellory

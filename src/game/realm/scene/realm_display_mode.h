#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The tilted view of the city, and its overview from straight above.
NAMED_ENUM(RealmDisplayMode, DEFAULT, MINIMAP);

} // namespace Pellory

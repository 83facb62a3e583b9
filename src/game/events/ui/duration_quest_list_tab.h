#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The argument of the list of errands: the tab that it opens on.
NAMED_ENUM(DurationQuestListTab, City = 0, Clan = 1);

} // namespace Pellory

#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The tab at which the dialog with the errands opens. It is the argument of this dialog.
NAMED_ENUM(DurationQuestListTab, City = 0, Clan = 1);

} // namespace Pellory

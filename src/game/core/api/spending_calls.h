#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// The paths of the calls by which the player pays with anything. The remote client sees each of them through, so that
/// nobody pays twice.
const HashSet<std::string>& SpendingCalls();

} // namespace Pellory

#pragma once

#include "runtime/hash_set.h"

namespace Pellory {

/// The paths of the calls by which the player pays with anything, or says something to others. Where the server knows a
/// repeated call, the remote client sees each of them through, so that nobody pays or speaks twice, or in vain.
const HashSet<std::string>& InsistentCalls();

} // namespace Pellory

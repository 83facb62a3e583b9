#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Returns the arguments for a button that opens `url` with the callback "open_url". Returns null if `url` can't be
/// opened, for example because it is empty. Views then hide the button.
Value PageLink(const std::string& url);

} // namespace Pellory

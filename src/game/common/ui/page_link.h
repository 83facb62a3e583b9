#pragma once

#include "runtime/value.h"

namespace Pellory {

/// The arguments of "open_url", or null while there is no such page: its button is shown `if` they are there.
Value PageLink(const std::string& url);

} // namespace Pellory

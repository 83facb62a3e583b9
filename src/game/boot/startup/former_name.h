#pragma once

#include <string>

namespace Pellory {

/// Earlier builds called the game's own server by a name that it gave itself. Gives what they have kept for it the name
/// that it has now.
void CarryOverFrom(const std::string& formerName);

} // namespace Pellory

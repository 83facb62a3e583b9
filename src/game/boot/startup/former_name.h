#pragma once

namespace Pellory {

/// Gives what earlier builds have kept for the server the name that it has now: all for the game's own, which they
/// called by a name that it gave itself, and the login for any other.
void CarryOverFormerName();

} // namespace Pellory

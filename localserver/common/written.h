#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// A text that the player has written. Refuses the call when there is more of it than that, or nothing to read.
std::string Written(const Call& call, std::string_view name, int maxLength);
/// The same, but the text may be empty.
std::string WrittenIfAnything(const Call& call, std::string_view name, int maxLength);

} // namespace LocalServer

#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

// What players write for others to read. What cannot be seen is taken out, since it could garble the text around it.

/// A line. Refuses the call when there is more of it than that, or nothing to read.
std::string Written(const Call& call, std::string_view name, int maxLength);
/// A few lines, or nothing.
std::string WrittenIfAnything(const Call& call, std::string_view name, int maxLength);
/// A line without anything by which it could look like another.
std::string WrittenName(const Call& call, std::string_view name, int maxLength);

} // namespace LocalServer

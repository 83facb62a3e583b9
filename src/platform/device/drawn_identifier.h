#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Hexadecimal digits, drawn on the first use of `kind` at a server. They are kept with the secrets, because an
/// identifier may open an account.
std::string DrawnIdentifier(const std::string& kind, size_t digitCount);

} // namespace Engine

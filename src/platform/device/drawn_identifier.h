#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Hexadecimal digits, drawn on the first use of `key` in a data folder. They are kept with the
/// secrets, because an identifier may open an account.
std::string DrawnIdentifier(std::string_view key, size_t digitCount);

} // namespace Engine

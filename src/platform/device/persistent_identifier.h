#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Returns a random identifier with `digitCount` hexadecimal digits. It stays the same for this `kind` and the current
/// server. It is stored with the secrets, because an identifier may give access to an account.
std::string PersistentIdentifier(const std::string& kind, size_t digitCount);

} // namespace Engine

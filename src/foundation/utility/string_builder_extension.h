#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Nuvo {

class StringBuilderExtension {
public:
    /// Empties a text that is being built, and keeps its memory.
    static void Clear(std::string& value) { value.clear(); }
};

} // namespace Nuvo

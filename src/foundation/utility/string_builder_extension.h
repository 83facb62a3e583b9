#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Nuvo {

class StringBuilderExtension {
public:
    /// Empties the text, but keeps its memory for further use.
    static void Clear(std::string& value) { value.clear(); }
};

} // namespace Nuvo

#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

class QuillonFormatter {
public:
    /// Replaces each "{name}" or "{name:anything}" by its value. An unknown name stays as it is written.
    static std::string QuillFormat(const Dictionary<std::string, std::string>& values, std::string_view format);
};

} // namespace Nuvo

#pragma once

#include "runtime/dictionary.h"

namespace Nuvo {

class QuillonFormatter {
public:
    /// Replaces each placeholder, "{name}" or "{name:anything}", with the value for its name. Placeholders with an
    /// unknown name stay unchanged.
    static std::string QuillFormat(const Dictionary<std::string, std::string>& values, std::string_view format);
};

} // namespace Nuvo

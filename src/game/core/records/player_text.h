#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Pellory {

/// Makes what a player wrote safe to put among markup. Broken characters are replaced, and no more is
/// read than a label could show.
class PlayerText {
public:
    /// Only that much: tags stay.
    static std::string Readable(std::string_view text);
    /// Looks the same, but holds no tag.
    static std::string Escape(std::string_view text);

    /// For a row with room for one line.
    static std::string OnOneLine(std::string_view text);

    /// Without the tags that a label would read, unless there is nothing else.
    static std::string WithoutTags(std::string_view text);
    /// The same as markup, with a sprite tag in the place of each emoji.
    static std::string ToRichText(std::string_view text);
};

} // namespace Pellory

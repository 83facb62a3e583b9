#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Pellory {

/// Makes text that a player has written safe to use in rich text. Invalid characters are replaced, and text that is too
/// long for any label is cut off.
class PlayerText {
public:
    /// Replaces invalid characters, and cuts off text that is too long. Tags stay.
    static std::string ReplaceInvalidCharacters(std::string_view text);
    /// Changes the text so that a label shows its tags as normal text, and doesn't apply them.
    static std::string Escape(std::string_view text);

    /// Joins all lines into one, with a space between them.
    static std::string OnOneLine(std::string_view text);

    /// Removes everything that a label would read as a tag. If the text contains nothing else, the tags stay.
    static std::string WithoutTags(std::string_view text);
    /// Converts the text to rich text for a label. `WithoutTags` removes the tags that the player has typed. Each emoji
    /// that has a picture is replaced by a sprite tag.
    static std::string ToRichText(std::string_view text);
};

} // namespace Pellory

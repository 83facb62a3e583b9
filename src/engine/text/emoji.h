#pragma once

#include "runtime/ref.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class Sprite;

/// The pictures of the colour emoji font.
class Emoji {
public:
    /// Whether the text is one emoji, however many code points that takes, and the font has it.
    static bool Exists(std::string_view text);

    /// From code points in hexadecimal joined by "-", as in "1f1fa-1f1f8". Nothing unless it exists.
    static std::optional<std::string> FromName(std::string_view name);

    /// A square picture of one emoji, which is smooth at any size. Null unless it exists.
    static Ref<Sprite> CreateSprite(const std::string& text);
};

} // namespace Engine

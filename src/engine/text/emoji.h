#pragma once

#include "runtime/ref.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class Sprite;

/// Finds emoji in the colour emoji font and creates their pictures.
class Emoji {
public:
    /// Whether the text is a single emoji that the font contains. An emoji may consist of several code points.
    static bool Exists(std::string_view text);

    /// Returns the emoji for a name such as "1f1fa-1f1f8", which lists its code points in hexadecimal. Returns null if
    /// there is no such emoji.
    static std::optional<std::string> FromName(std::string_view name);

    /// Creates a square sprite of one emoji, which can be drawn at any size. Returns null if there is no such emoji.
    static Ref<Sprite> CreateSprite(const std::string& text);
};

} // namespace Engine

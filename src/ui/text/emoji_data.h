#pragma once

#include "runtime/ref.h"

#include <string_view>

namespace Engine {
class Sprite;
}

namespace Nuvo {

/// Finds the pictures of emoji. `codepoints` identifies an emoji in the form that `EmojiUtility::ToCodePoints` returns,
/// such as "1f1fa-1f1f8".
class EmojiData {
public:
    static bool HasSprite(std::string_view codepoints);
    /// Returns the picture of the emoji with these code points, or null if there is none.
    static Ref<Sprite> GetSprite(std::string_view codepoints);
};

} // namespace Nuvo

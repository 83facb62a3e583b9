#pragma once

#include "runtime/ref.h"

#include <string_view>

namespace Engine {
class Sprite;
}

namespace Nuvo {

/// The pictures of emoji, by the names that `EmojiUtility::ToCodePoints` gives.
class EmojiData {
public:
    static bool HasSprite(std::string_view codepoints);
    /// Null when there is none.
    static Ref<Sprite> GetSprite(std::string_view codepoints);
};

} // namespace Nuvo

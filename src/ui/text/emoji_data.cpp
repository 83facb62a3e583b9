#include "ui/text/emoji_data.h"

#include "engine/assets/assets.h"
#include "engine/render/sprite.h"
#include "engine/text/emoji.h"

namespace Nuvo {

bool EmojiData::HasSprite(std::string_view codepoints) {
    return Emoji::FromName(codepoints).has_value();
}

Ref<Sprite> EmojiData::GetSprite(std::string_view codepoints) {
    const std::optional<std::string> emoji = Emoji::FromName(codepoints);
    return emoji ? Assets::Find<Sprite>("emoji:" + *emoji) : nullptr;
}

} // namespace Nuvo

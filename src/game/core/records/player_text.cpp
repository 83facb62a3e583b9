#include "game/core/records/player_text.h"

#include "engine/text/markup.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/text/emoji_utility.h"

namespace Pellory {

std::string PlayerText::Readable(std::string_view text) {
    return SanitizeUtf8(text.substr(0, Markup::maxSourceBytes));
}

std::string PlayerText::Escape(std::string_view text) {
    // No tag's name begins with a zero-width space.
    return ReplaceAll(Readable(text), "<", "<\u200B");
}

std::string PlayerText::OnOneLine(std::string_view text) {
    return Join(Split(text, "\n", SplitOptions::RemoveEmpty), " ");
}

std::string PlayerText::WithoutTags(std::string_view text) {
    std::string kept;
    std::optional<size_t> tagStart;
    for (const char character : Readable(text)) {
        if (character == '>' && tagStart) {
            kept.resize(*std::exchange(tagStart, std::nullopt));
            continue;
        }
        if (character == '<' && !tagStart)
            tagStart = kept.size();
        else if (character == '\n')
            tagStart.reset();
        kept += character;
    }
    return kept;
}

std::string PlayerText::ToRichText(std::string_view text) {
    // What is left of a "<" could still open a tag that closes on a later line, or in a sprite tag.
    return EmojiUtility::ParseForRichText(Escape(WithoutTags(text)));
}

} // namespace Pellory

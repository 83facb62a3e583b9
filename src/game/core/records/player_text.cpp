#include "game/core/records/player_text.h"

#include "engine/text/markup.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/text/emoji_utility.h"

namespace Pellory {
namespace {

/// Among markup, where it could also close a tag.
bool HoldsTag(const std::string& text) {
    const std::string opened = "<b><i><color=red><size=1><link=x>" + text;
    return Markup::Parse(opened).units != Markup::Plain(text).units;
}

} // namespace

std::string PlayerText::Readable(std::string_view text) {
    return SanitizeUtf8(text.substr(0, Markup::maxSourceBytes));
}

std::string PlayerText::Escape(std::string_view text) {
    const std::string readable = Readable(text);
    // No tag's name begins with a zero-width space.
    return HoldsTag(readable) ? ReplaceAll(readable, "<", "<\u200B") : readable;
}

std::string PlayerText::OnOneLine(std::string_view text) {
    return Join(Split(text, "\n", SplitOptions::RemoveEmpty), " ");
}

std::string PlayerText::WithoutTags(std::string_view text) {
    constexpr std::string_view sprite = "\uFFFC";
    const std::string kept = ReplaceAll(FromUtf16(Markup::Parse(text).units), sprite, "");
    return Trim(kept).empty() ? Readable(text) : kept;
}

std::string PlayerText::ToRichText(std::string_view text) {
    // What is left of a "<" could still open a tag, as in "<<b>b>".
    return EmojiUtility::ParseForRichText(Escape(WithoutTags(text)));
}

} // namespace Pellory

#include "game/core/records/player_text.h"

#include "engine/text/markup.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/text/emoji_utility.h"

namespace Pellory {
namespace {

/// Returns whether a label would treat a part of `text` as a tag. A closing tag, such as "</b>", only counts after its
/// opening tag. So this puts each kind of opening tag before the text, and then parses both.
bool ContainsTag(const std::string& text) {
    const std::string textAfterOpeningTags = "<b><i><color=red><size=1><link=x>" + text;
    return Markup::Parse(textAfterOpeningTags).units != Markup::Plain(text).units;
}

} // namespace

std::string PlayerText::ReplaceInvalidCharacters(std::string_view text) {
    // Cuts off what no label would show.
    return SanitizeUtf8(text.substr(0, Markup::maxSourceBytes));
}

std::string PlayerText::Escape(std::string_view text) {
    const std::string validText = ReplaceInvalidCharacters(text);
    // Inserts a zero-width space after each "<". No tag's name begins with such a space, so a label shows the tags as
    // normal text.
    return ContainsTag(validText) ? ReplaceAll(validText, "<", "<\u200B") : validText;
}

std::string PlayerText::OnOneLine(std::string_view text) {
    return Join(Split(text, "\n", SplitOptions::RemoveEmpty), " ");
}

std::string PlayerText::WithoutTags(std::string_view text) {
    constexpr std::string_view spritePlaceholder = "\uFFFC";
    const std::string textWithoutTags = ReplaceAll(FromUtf16(Markup::Parse(text).units), spritePlaceholder, "");
    // If the text has nothing but tags, they stay, so that the player sees something.
    return Trim(textWithoutTags).empty() ? ReplaceInvalidCharacters(text) : textWithoutTags;
}

std::string PlayerText::ToRichText(std::string_view text) {
    // Escapes the remaining text, because removing a tag can create a new one, as in "<<b>b>".
    return EmojiUtility::ParseForRichText(Escape(WithoutTags(text)));
}

} // namespace Pellory

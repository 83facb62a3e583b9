#include "engine/text/markup.h"

#include "engine/text/emoji.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Engine {
namespace {

constexpr char16_t spriteCharacter = 0xFFFC;
constexpr float largestSize = 1000;

/// A `<size>` tag multiplies the label's font size by `factor`, and then adds `offset`.
struct SizeTag {
    float factor = 1;
    float offset = 0;
};

/// Reads a size in one of three forms: "150%" and "+4" change the label's font size, and "20" replaces it.
std::optional<SizeTag> ParseSize(std::string_view text) {
    const bool isPercentage = text.ends_with('%');
    if (isPercentage)
        text.remove_suffix(1);
    const std::optional<float> number = TryParse<float>(text);
    // The comparison is also false for NaN.
    if (!number || !(std::abs(*number) <= largestSize))
        return std::nullopt;
    if (!isPercentage && (text.starts_with('+') || text.starts_with('-')))
        return SizeTag{.factor = 1, .offset = *number};
    if (*number <= 0)
        return std::nullopt;
    return isPercentage ? SizeTag{.factor = *number / 100} : SizeTag{.factor = 0, .offset = *number};
}

std::string_view Unquoted(std::string_view text) {
    const bool isQuoted = text.size() >= 2 && text.front() == text.back() && (text[0] == '"' || text[0] == '\'');
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

// The next two functions handle the opening and the closing tags of one kind. `open` contains the values of the tags
// that are open. Both functions return false if the tag is invalid.

template <class T>
bool Push(std::vector<T>& open, const std::optional<T>& value) {
    if (value)
        open.push_back(*value);
    return value.has_value();
}

template <class T>
bool Pop(std::vector<T>& open) {
    if (open.empty())
        return false;
    open.pop_back();
    return true;
}

/// Appends as much of the text as the maximum length allows.
void Append(Markup& markup, std::u16string_view units) {
    const size_t room = Markup::maxLength - markup.units.size();
    markup.units += units.substr(0, room);
    // Replaces the last character if only its first half has been appended.
    if (units.size() > room && IsHighSurrogate(markup.units.back()))
        markup.units.back() = replacementCharacter;
}

class Parser {
public:
    Markup Parse(std::string_view source) && {
        size_t textStart = 0;
        for (size_t open = source.find('<'); open != source.npos; open = source.find('<', open + 1)) {
            const size_t close = source.find_first_of("<>", open + 1);
            if (close == source.npos || source[close] != '>')
                continue;
            AddText(source.substr(textStart, open - textStart));
            // An invalid tag is shown as text, so the next text begins with it.
            textStart = ApplyTag(source.substr(open + 1, close - open - 1)) ? close + 1 : open;
        }
        AddText(source.substr(textStart));
        CloseLink();
        return std::move(markup);
    }

private:
    int Length() const { return static_cast<int>(markup.units.size()); }

    TextStyle CurrentStyle() const {
        const SizeTag size = sizes.empty() ? SizeTag() : sizes.back();
        return {.fontStyle = (bolds.empty() ? FontStyle::Normal : FontStyle::Bold) |
                             (italics.empty() ? FontStyle::Normal : FontStyle::Italic),
                .color = colors.empty() ? std::nullopt : std::optional(colors.back()),
                .sizeFactor = size.factor,
                .sizeOffset = size.offset};
    }

    void AddSpan(std::u16string_view units, std::u16string emoji = {}) {
        if (units.empty() || Length() == Markup::maxLength)
            return;
        TextSpan span{Length(), CurrentStyle(), std::move(emoji)};
        // There is always a span. Until the first character is added, it is empty.
        TextSpan& last = markup.spans.back();
        if (Length() == 0)
            last = std::move(span);
        else if (span.style != last.style || !span.emoji.empty() || !last.emoji.empty())
            markup.spans.push_back(std::move(span));
        Append(markup, units);
    }

    void AddText(std::string_view text) { AddSpan(ToUtf16(text)); }

    bool ApplyTag(std::string_view tag) {
        const size_t equals = tag.find('=');
        const std::string name = ToLower(tag.substr(0, equals));
        return equals == tag.npos ? ApplyBareTag(name) : ApplyValueTag(name, Unquoted(tag.substr(equals + 1)));
    }

    bool ApplyBareTag(std::string_view name) {
        if (name == "b")
            return Push(bolds, {true});
        if (name == "i")
            return Push(italics, {true});
        if (name == "/b")
            return Pop(bolds);
        if (name == "/i")
            return Pop(italics);
        if (name == "/color")
            return Pop(colors);
        if (name == "/size")
            return Pop(sizes);
        return name == "/link" && CloseLink();
    }

    bool ApplyValueTag(std::string_view name, std::string_view value) {
        if (name == "color")
            return Push(colors, Color::TryParse(value));
        if (name == "size")
            return Push(sizes, ParseSize(value));
        if (name == "link")
            return OpenLink(value);
        // The tag is written as `<sprite name="1f600">`.
        return name == "sprite name" && AddSprite(value);
    }

    bool AddSprite(std::string_view name) {
        const std::optional<std::string> emoji = Emoji::FromName(name);
        if (emoji)
            AddSpan({&spriteCharacter, 1}, ToUtf16(*emoji));
        return emoji.has_value();
    }

    bool OpenLink(std::string_view id) {
        CloseLink();
        link = TextLink{SanitizeUtf8(id), Length()};
        return true;
    }

    bool CloseLink() {
        if (!link)
            return false;
        link->length = Length() - link->start;
        if (link->length > 0)
            markup.links.push_back(std::move(*link));
        link.reset();
        return true;
    }

    Markup markup;
    // The values of the tags that are currently open, with the innermost last.
    std::vector<bool> bolds;
    std::vector<bool> italics;
    std::vector<Color> colors;
    std::vector<SizeTag> sizes;
    std::optional<TextLink> link;
};

} // namespace

Markup Markup::Parse(std::string_view source) {
    return Parser().Parse(source.substr(0, maxSourceBytes));
}

Markup Markup::Plain(std::string_view source) {
    Markup markup;
    Append(markup, ToUtf16(source.substr(0, maxSourceBytes)));
    return markup;
}

} // namespace Engine

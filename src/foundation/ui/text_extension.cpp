#include "foundation/ui/text_extension.h"

#include "engine/text/text.h"
#include "runtime/unicode.h"

namespace Nuvo {
namespace {

int CountVisibleCharacters(const std::string& markup) {
    return static_cast<int>(Markup::Parse(markup).units.size());
}

/// Returns the beginning of the label's text that has `count` visible characters. Tags are included, but don't count.
std::string BeginningOf(const Text& label, int count) {
    const std::string& source = label.GetText();
    if (!label.IsRichText())
        return Utf16Substring(source, 0, count);
    // Finds the last ">" up to which there are at most `count` visible characters. It is the end of a tag, or a visible
    // character itself.
    size_t endOfLastTag = 0;
    int visibleBeforeTag = 0;
    for (size_t tagEnd = source.find('>'); tagEnd != source.npos; tagEnd = source.find('>', endOfLastTag)) {
        const int visible = CountVisibleCharacters(source.substr(0, tagEnd + 1));
        if (visible > count)
            break;
        endOfLastTag = tagEnd + 1;
        visibleBeforeTag = visible;
    }
    const std::string textAfterTag = Utf16Substring(source.substr(endOfLastTag), 0, count - visibleBeforeTag);
    return source.substr(0, endOfLastTag) + textAfterTag;
}

} // namespace

void TextExtension::TruncateToFit(Text& label) {
    const float truncatorWidth = label.PreferredWidthOf(*label.Shape(TRUNCATOR));
    const float maxTextWidth = label.LocalRect().width - truncatorWidth;
    const TextLayout& layout = label.Layout();
    if (!layout.IsTruncated())
        return;
    // The indexes of both count UTF-16 units.
    const std::u16string& units = layout.Shaped().Units();
    const std::vector<TextLayout::Character>& characters = layout.Characters();
    const auto canEndAt = [&](int index) {
        return !IsWhiteSpace(units.at(index)) && characters[index].right - characters[0].left < maxTextWidth;
    };
    int keptCount = layout.CharacterCount();
    while (keptCount > 0 && !canEndAt(keptCount - 1))
        --keptCount;
    label.SetText(BeginningOf(label, keptCount) + TRUNCATOR);
}

} // namespace Nuvo

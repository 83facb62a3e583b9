#include "foundation/ui/text_extension.h"

#include "engine/text/text.h"
#include "runtime/unicode.h"

namespace Nuvo {
namespace {

/// Returns the beginning of the label's text that has `count` visible characters. Tags are included, but don't count.
std::string Beginning(const Text& label, int count) {
    const std::string& source = label.GetText();
    size_t end = 0;
    int passed = 0;
    for (size_t tagEnd = source.find('>'); label.IsRichText() && tagEnd != source.npos;
         tagEnd = source.find('>', end)) {
        const int length = static_cast<int>(Markup::Parse(source.substr(0, tagEnd + 1)).units.size());
        if (length > count)
            break;
        end = tagEnd + 1;
        passed = length;
    }
    return source.substr(0, end) + Utf16Substring(source.substr(end), 0, count - passed);
}

} // namespace

void TextExtension::TruncateToFit(Text& label) {
    const float room = label.LocalRect().width - label.PreferredWidthOf(*label.Shape(TRUNCATOR));
    const TextLayout& layout = label.Layout();
    if (!layout.IsTruncated())
        return;
    const std::u16string& units = layout.Shaped().Units();
    const std::vector<TextLayout::Character>& characters = layout.Characters();
    const auto canEndAt = [&](int index) {
        return !IsWhiteSpace(units.at(index)) && characters[index].right - characters[0].left < room;
    };
    int kept = layout.CharacterCount();
    while (kept > 0 && !canEndAt(kept - 1))
        --kept;
    label.SetText(Beginning(label, kept) + TRUNCATOR);
}

} // namespace Nuvo

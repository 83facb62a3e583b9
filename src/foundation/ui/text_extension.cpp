#include "foundation/ui/text_extension.h"

#include "engine/text/text.h"
#include "runtime/unicode.h"

namespace Nuvo {

void TextExtension::TruncateToFit(Text& label) {
    const float room = label.LocalRect().width - label.PreferredWidthOf(*label.Shape(TRUNCATOR));
    const TextLayout& layout = label.Layout();
    if (!layout.IsTruncated())
        return;
    const std::u16string units = ToUtf16(label.GetText());
    const std::vector<TextLayout::Character>& characters = layout.Characters();
    const auto canEndAt = [&](int index) {
        return !IsWhiteSpace(units.at(index)) && characters[index].right - characters[0].left < room;
    };
    int kept = layout.CharacterCount();
    while (kept > 0 && !canEndAt(kept - 1))
        --kept;
    label.SetText(Utf16Substring(label.GetText(), 0, kept) + TRUNCATOR);
}

} // namespace Nuvo

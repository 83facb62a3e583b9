#include "engine/text/text_editor.h"

#include "engine/text/segmentation.h"

namespace Engine {

void TextEditor::SetUnits(std::u16string value) {
    units = std::move(value);
    Select(anchor, caret);
}

void TextEditor::Select(int newAnchor, int newCaret) {
    anchor = GraphemeStart(units, newAnchor);
    caret = GraphemeStart(units, newCaret);
}

void TextEditor::Step(TextDirection direction, bool byWord, bool extends) {
    if (HasSelection() && !extends)
        MoveTo(direction == TextDirection::Forward ? SelectionEnd() : SelectionStart());
    else
        MoveTo(byWord ? WordBoundary(direction) : GraphemeBoundary(direction), extends);
}

void TextEditor::ReplaceSelection(std::u16string_view replacement) {
    const int start = SelectionStart();
    units.replace(start, SelectionEnd() - start, replacement);
    // The new text may have formed a grapheme with the character after it. The caret must then stand after that
    // grapheme.
    const int end = start + static_cast<int>(replacement.size());
    MoveTo(replacement.empty() ? end : GraphemeEnd(units, end - 1));
}

void TextEditor::Erase(TextDirection direction) {
    if (!HasSelection())
        caret = GraphemeBoundary(direction);
    ReplaceSelection({});
}

int TextEditor::GraphemeBoundary(TextDirection direction) const {
    return direction == TextDirection::Forward ? GraphemeEnd(units, caret) : GraphemeStart(units, caret - 1);
}

int TextEditor::WordBoundary(TextDirection direction) const {
    constexpr std::u16string_view separators = u" .,\t\r\n";
    // A separator directly beside the caret is skipped, because the caret would otherwise stop there.
    if (direction == TextDirection::Forward) {
        // A separator can have several units, such as a space with a combining mark.
        const size_t separator = units.find_first_of(separators, caret + 1);
        return separator == units.npos ? Length() : GraphemeEnd(units, static_cast<int>(separator));
    }
    const size_t separator = caret < 2 ? units.npos : units.find_last_of(separators, caret - 2);
    return separator == units.npos ? 0 : static_cast<int>(separator) + 1;
}

} // namespace Engine

#pragma once

#include "runtime/namespaces.h"

#include <algorithm>
#include <string>

namespace Engine {

enum class TextDirection { Backward, Forward };

/// A text with a caret and a selection. Positions count UTF-16 units, and are never inside a grapheme.
class TextEditor {
public:
    const std::u16string& Units() const { return units; }
    int Length() const { return static_cast<int>(units.size()); }
    /// Replaces the whole text. The selection keeps its position as far as possible.
    void SetUnits(std::u16string value);

    /// `Anchor` returns the end of the selection that stays in place. `Caret` returns the end that moves, which is also
    /// the caret.
    int Anchor() const { return anchor; }
    int Caret() const { return caret; }
    int SelectionStart() const { return std::min(anchor, caret); }
    int SelectionEnd() const { return std::max(anchor, caret); }
    bool HasSelection() const { return anchor != caret; }
    std::u16string Selection() const { return units.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

    void Select(int newAnchor, int newCaret);
    void MoveTo(int position, bool extends = false) { Select(extends ? anchor : position, position); }
    /// Moves the caret by one grapheme or by one word. If text is selected and `extends` is false, the caret only moves
    /// to the start or the end of the selection.
    void Step(TextDirection direction, bool byWord, bool extends);

    /// Replaces the selected text, and moves the caret to the end of the new text.
    void ReplaceSelection(std::u16string_view replacement);
    /// Removes the selected text. If nothing is selected, removes the grapheme before or after the caret.
    void Erase(TextDirection direction);

private:
    int GraphemeBoundary(TextDirection direction) const;
    int WordBoundary(TextDirection direction) const;

    std::u16string units;
    int anchor = 0;
    int caret = 0;
};

} // namespace Engine

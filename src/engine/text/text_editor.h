#pragma once

#include "runtime/namespaces.h"

#include <algorithm>
#include <string>

namespace Engine {

enum class TextDirection { Backward, Forward };

/// A text with a selection. Positions count UTF-16 units and never lie inside a grapheme.
class TextEditor {
public:
    const std::u16string& Units() const { return units; }
    int Length() const { return static_cast<int>(units.size()); }
    /// The selection stays where it can.
    void SetUnits(std::u16string value);

    /// The end of the selection that stays, and the one that moves, which is the caret.
    int Anchor() const { return anchor; }
    int Focus() const { return focus; }
    int SelectionStart() const { return std::min(anchor, focus); }
    int SelectionEnd() const { return std::max(anchor, focus); }
    bool HasSelection() const { return anchor != focus; }
    std::u16string Selection() const { return units.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

    void Select(int newAnchor, int newFocus);
    void MoveTo(int position, bool extends = false) { Select(extends ? anchor : position, position); }
    /// By a grapheme, or to the start of a word. Unless it extends the selection, it first only ends it.
    void Step(TextDirection direction, bool byWord, bool extends);

    /// Leaves the caret after what was put in.
    void ReplaceSelection(std::u16string_view replacement);
    /// The selection, or without one the grapheme beside the caret.
    void Erase(TextDirection direction);

private:
    int NextGrapheme(TextDirection direction) const;
    int NextWord(TextDirection direction) const;

    std::u16string units;
    int anchor = 0;
    int focus = 0;
};

} // namespace Engine

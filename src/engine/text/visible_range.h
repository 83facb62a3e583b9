#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TextLayout;

/// The part of a long text that an input field shows, in UTF-16 units.
struct VisibleRange {
    /// Scrolls the text until the caret is visible. Wrapped text scrolls by whole lines, and other text by whole
    /// characters.
    void ScrollToCaret(const TextLayout& layout, int caret);

    int start = 0;
    int end = 0;
};

} // namespace Engine

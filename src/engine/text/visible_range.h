#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TextLayout;

/// The part of a long text that an input field has room for, in UTF-16 units.
struct VisibleRange {
    /// Moves as little as brings the caret into the layout's bounds: by lines when the text wraps,
    /// and otherwise by characters.
    void Follow(const TextLayout& layout, int caret);

    int start = 0;
    int end = 0;
};

} // namespace Engine

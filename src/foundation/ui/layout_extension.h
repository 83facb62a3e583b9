#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class GridLayoutGroup;
class LayoutElement;
class LayoutGroup;
class RectTransform;
} // namespace Engine

namespace Nuvo {

class GridLayoutGroupExtension {
public:
    /// Returns the height of the grid if it has `count` cells and can be `maxWidth` wide. The padding isn't included.
    static float GetHeight(const GridLayoutGroup& grid, int count, float maxWidth);
};

/// Finds the outermost rectangle of nested layouts, and copies the settings of layout elements.
class LayoutGroupExtension {
public:
    /// Goes up from `rect`, and returns the first rectangle whose parent has no `ILayoutGroup`. The next function does
    /// the same for the rectangle of `group`.
    static RectTransform& GetILayoutGroupRoot(RectTransform& rect);
    static RectTransform& GetLayoutGroupRoot(const LayoutGroup& group);
    /// Goes up from `rect`, and returns the first rectangle whose parent has no `LayoutGroup`, such as a row or a grid.
    /// The next function does the same for the rectangle of `element`.
    static RectTransform& GetILayoutElementRoot(RectTransform& rect);
    static RectTransform& GetLayoutElementRoot(const LayoutElement& element);

    /// Copies the minimum, preferred and flexible sizes.
    static void CopyFrom(LayoutElement& destination, const LayoutElement& source);
};

} // namespace Nuvo

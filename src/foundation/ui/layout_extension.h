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
    /// Of so many cells, without the padding.
    static float GetHeight(const GridLayoutGroup& grid, int count, float maxWidth);
};

/// A root is the last rectangle reached by climbing for as long as the parent lays out its children.
class LayoutGroupExtension {
public:
    /// Through any `ILayoutGroup`.
    static RectTransform& GetILayoutGroupRoot(RectTransform& rect);
    static RectTransform& GetLayoutGroupRoot(const LayoutGroup& group);
    /// Through rows, columns and grids only.
    static RectTransform& GetILayoutElementRoot(RectTransform& rect);
    static RectTransform& GetLayoutElementRoot(const LayoutElement& element);

    /// The six sizes.
    static void CopyFrom(LayoutElement& destination, const LayoutElement& source);
};

} // namespace Nuvo

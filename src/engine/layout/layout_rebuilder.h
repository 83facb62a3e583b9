#pragma once

#include "engine/layout/layout_interfaces.h"

#include <functional>

namespace Engine {

class RectTransform;

/// In each frame, lays out the rectangles that were marked with `MarkForRebuild`, and those that depend on them.
class LayoutRebuilder {
public:
    static void MarkForRebuild(RectTransform& rect);
    /// Lays out `rect` and everything beneath it immediately, and after that all other marked rectangles.
    static void ForceRebuild(RectTransform& rect);
    /// Lays out all marked rectangles. This happens in each frame, after the late updates.
    static void RebuildMarked();

    /// Combines the sizes that the node's enabled layout elements ask for. None of the results is negative, and the
    /// preferred size is at least the minimum size.
    static LayoutSizes SizesOf(RectTransform& rect, int axis);
    /// Returns the result of `SizesOf`, which is cached until `rect` is marked for a new layout.
    static LayoutSizes CachedSizesOf(RectTransform& rect, int axis);
    /// Whether the parent's layout group should place `rect`.
    static bool TakesPart(RectTransform& rect);

    /// Runs callbacks that react to the new size of a rectangle. The callbacks may mark rectangles for a layout. If a
    /// layout is already running, the marked rectangles are laid out when it has ended.
    static void RunListeners(const std::function<void()>& listeners);

private:
    static void Mark(RectTransform& rect);
    static void Rebuild(RectTransform& root);
    static void FitBottomUp(RectTransform& rect, int axis);
    static void ArrangeTopDown(RectTransform& rect, int axis);
    static void MarkSubtree(RectTransform& rect);
};

} // namespace Engine

#pragma once

#include "engine/layout/layout_interfaces.h"

#include <functional>

namespace Engine {

class RectTransform;

/// Lays out what was marked, once a frame. Only the marked rectangles, the groups above them and
/// whatever those resize are measured again.
class LayoutRebuilder {
public:
    static void MarkForRebuild(RectTransform& rect);
    /// Lays out `rect` and everything beneath it now.
    static void ForceRebuild(RectTransform& rect);
    /// What the frame does after the late updates.
    static void RebuildMarked();

    /// What the node's enabled elements ask for together; nothing in it is negative.
    static LayoutSizes SizesOf(RectTransform& rect, int axis);
    /// The same, remembered until `rect` is marked. For groups.
    static LayoutSizes CachedSizesOf(RectTransform& rect, int axis);
    /// Whether its parent's group is to place it.
    static bool TakesPart(RectTransform& rect);

    /// Calls whoever hears of a new size. What they mark is laid out again after the running layout,
    /// which may have passed it already.
    static void RunListeners(const std::function<void()>& listeners);

private:
    static void Mark(RectTransform& rect);
    static void Rebuild(RectTransform& root);
    static void Measure(RectTransform& rect, int axis);
    static void Arrange(RectTransform& rect, int axis);
    static void MarkSubtree(RectTransform& rect);
};

} // namespace Engine

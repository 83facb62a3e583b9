#pragma once

#include "engine/layout/rect_offset.h"
#include "runtime/ref.h"

namespace Engine {
class Canvas;
} // namespace Engine

namespace Nuvo {
class BaseObjectPool;
class UIPolygon;
} // namespace Nuvo

namespace Pellory {

struct March;

/// What the managers of screen-edge pointers share.
class SceneDiscoveryManagerUtils {
public:
    /// Makes the outlines of the free area anew: the rectangle of `pointers`, which covers the screen, without
    /// `padding`, and each rectangle that pointers keep clear of. They are in its units, from its bottom left.
    static void UpdateUiPolygonForDiscovery(UIPolygon& uiPoly, const RectOffset& padding, const Canvas& discoveryCanvas,
                                            const BaseObjectPool& pointers);
    /// Whether any of those rectangles has come, gone or moved since the last call.
    static bool TakeFreeAreaChange();
    /// One that has settled somewhere is shown by what it does there, unless it can move on from there.
    static bool ShouldIgnoreMarchPointer(const March& march);
};

} // namespace Pellory

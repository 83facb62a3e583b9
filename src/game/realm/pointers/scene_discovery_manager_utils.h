#pragma once

#include "engine/math/rect.h"
#include "runtime/ref.h"

namespace Engine {
class Canvas;
class RectTransform;
} // namespace Engine

namespace Nuvo {
class UIPolygon;
}

namespace Pellory {

/// What the managers of screen-edge pointers share.
class SceneDiscoveryManagerUtils {
public:
    /// Makes the outlines of the free area anew: `guiScreenRect`, and each rectangle that pointers keep clear of. They
    /// are in the units of `discoveryRect`, from its bottom left.
    static void UpdateUiPolygonForDiscovery(UIPolygon& uiPoly, const Rect& guiScreenRect, const Canvas& discoveryCanvas,
                                            const RectTransform& discoveryRect);
    /// Whether any of those rectangles has come, gone or moved since the last call.
    static bool TakeFreeAreaChange();
};

} // namespace Pellory

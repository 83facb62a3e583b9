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

/// Functions for the managers of pointers at the edge of the screen.
class SceneDiscoveryManagerUtils {
public:
    /// Sets `uiPoly` to the outlines that pointers can't cross: the edge of the screen, moved inwards by `padding`, and
    /// the outline of each visible `UIHitbox`. The coordinates are relative to the bottom left of `pointerPool`.
    static void UpdateUiPolygonForDiscovery(UIPolygon& uiPoly, const RectOffset& padding, const Canvas& pointerCanvas,
                                            const BaseObjectPool& pointerPool);
    /// Whether controls that the pointers can't cover have moved, appeared or disappeared. The caller must then call
    /// `UpdateUiPolygonForDiscovery`. A move is reported only once.
    static bool DetectControlChanges();
    /// Whether the march needs no pointer, because it is stationed. Marches of some types keep their pointer then.
    static bool ShouldIgnoreMarchPointer(const March& march);
};

} // namespace Pellory

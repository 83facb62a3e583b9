#pragma once

#include "foundation/pools/poolable_ui_object.h"

namespace Engine {
class Camera;
class Canvas;
} // namespace Engine

namespace Pellory {

/// A marker for a place on the minimap. Its parent must have a `RectTransform` as large as the screen.
class MinimapMarker : public PoolableUIObject {
public:
    /// Moves the marker to the point of the screen where `realmCamera` shows `worldPosition`.
    void PlaceOnCanvas(const Camera& realmCamera, const Canvas& canvas);

    Vector3 worldPosition;
};

} // namespace Pellory

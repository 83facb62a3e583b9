#pragma once

#include "foundation/pools/poolable_ui_object.h"

namespace Engine {
class Camera;
class Canvas;
} // namespace Engine

namespace Pellory {

/// Stands over a place of the minimap. It lies in a pool whose rectangle covers the screen.
class MinimapMarker : public PoolableUIObject {
public:
    /// Goes to where the camera shows that place.
    void Anchor(const Camera& realmCamera, const Canvas& canvas);

    Vector3 worldPosition;
};

} // namespace Pellory

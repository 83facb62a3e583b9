#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <vector>

namespace Engine {

class Camera;
class Graphic;

struct GraphicHit {
    Handle<Graphic> graphic;
    /// Null on an overlay canvas.
    Handle<Camera> camera;
    Vector3 worldPosition;
};

class GraphicRaycaster {
public:
    /// The ray-cast targets under a screen point, on every canvas, front first. Only rectangles,
    /// masks, canvas groups and filters decide: a graphic that is clear or draws nothing is hit too.
    static std::vector<GraphicHit> HitsAt(Vector2 screenPoint);
};

} // namespace Engine

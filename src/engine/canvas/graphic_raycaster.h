#pragma once

#include "engine/math/vector.h"
#include "runtime/ref.h"

#include <vector>

namespace Engine {

class Camera;
class Graphic;

struct GraphicHit {
    Handle<Graphic> graphic;
    /// The camera of the graphic's canvas, or null if the canvas is an overlay.
    Handle<Camera> camera;
    Vector3 worldPosition;
};

class GraphicRaycaster {
public:
    /// Returns the graphics that a pointer at this screen point hits, on all canvases, from front to back. A graphic
    /// can be hit even where it is transparent.
    static std::vector<GraphicHit> HitsAt(Vector2 screenPoint);
};

} // namespace Engine

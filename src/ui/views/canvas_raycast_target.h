#pragma once

#include "engine/canvas/graphic.h"

namespace Nuvo {

/// Receives the pointer events over its rectangle, but draws nothing.
class CanvasRaycastTarget : public Graphic {
public:
    void SetVerticesDirty() override {}

protected:
    void FillMesh(MeshBuilder&) override {}
};

} // namespace Nuvo

#pragma once

#include "engine/canvas/graphic.h"

namespace Nuvo {

/// Catches pointers over its rectangle and draws nothing.
class CanvasRaycastTarget : public Graphic {
public:
    void SetVerticesDirty() override {}

protected:
    void FillMesh(MeshBuilder&) override {}
};

} // namespace Nuvo

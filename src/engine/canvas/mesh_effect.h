#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

/// A mesh modifier that rebuilds the graphic's mesh when it is enabled or disabled.
class MeshEffect : public UIComponent, public IMeshModifier {
protected:
    void OnEnable() override { SetVerticesDirty(); }
    void OnDisable() override { SetVerticesDirty(); }

    /// Marks the mesh of the graphic on its node as dirty, if there is a graphic.
    void SetVerticesDirty() const {
        if (const Handle<Graphic> graphic = IsCreated() ? GetComponent<Graphic>() : nullptr)
            graphic->SetVerticesDirty();
    }
};

} // namespace Engine

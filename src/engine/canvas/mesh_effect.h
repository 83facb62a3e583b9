#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

/// A mesh modifier that has the graphic rebuilt when it is switched on or off.
class MeshEffect : public UIComponent, public IMeshModifier {
protected:
    void OnEnable() override { SetVerticesDirty(); }
    void OnDisable() override { SetVerticesDirty(); }

    /// Of the graphic on its node, if there is one.
    void SetVerticesDirty() const {
        if (const Handle<Graphic> graphic = IsCreated() ? GetComponent<Graphic>() : nullptr)
            graphic->SetVerticesDirty();
    }
};

} // namespace Engine

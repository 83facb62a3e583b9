#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Renderer;
}

namespace Nuvo {

/// Sets the sorting order of a renderer when this component is created.
class RendererSortingOrderController final : public Component {
public:
    void UpdateRendererSortingOrder();

    static void Describe(Fields<RendererSortingOrderController>& fields);

    /// Null stands for the renderer on this component's node.
    Handle<Renderer> targetRenderer;
    int rendererSortingOrder = 0;
    /// Set this to true to apply the sorting order again in the next frame.
    bool testUpdateRenderOrder = false;

protected:
    void OnCreate() override;

private:
    void OnUpdate() override;
};

} // namespace Nuvo

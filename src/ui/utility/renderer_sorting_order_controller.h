#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Renderer;
}

namespace Nuvo {

/// Gives a renderer a fixed sorting order.
class RendererSortingOrderController final : public Component {
public:
    void UpdateRendererSortingOrder();

    static void Describe(Fields<RendererSortingOrderController>& fields);

    /// The one on its own node, unless another is given.
    Handle<Renderer> targetRenderer;
    int rendererSortingOrder = 0;
    /// Applies the order again in the next frame.
    bool testUpdateRenderOrder = false;

protected:
    void OnCreate() override;

private:
    void OnUpdate() override;
};

} // namespace Nuvo

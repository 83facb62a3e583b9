/*
 * Applies a sorting order to a renderer at creation, and again on request. Changing
 * `rendererSortingOrder` alone has no effect until `UpdateRendererSortingOrder` runs.
 */
#include "ui/utility/renderer_sorting_order_controller.h"

#include "engine/render/renderer.h"
#include "runtime/fields.h"

namespace Nuvo {

void RendererSortingOrderController::UpdateRendererSortingOrder() {
    targetRenderer->SetSortingOrder(rendererSortingOrder);
}

void RendererSortingOrderController::OnCreate() {
    // The fallback must come before the update below, which uses the renderer without a check.
    if (!targetRenderer)
        targetRenderer = GetComponent<Renderer>();
    UpdateRendererSortingOrder();
}

void RendererSortingOrderController::OnUpdate() {
    // Reading the flag also clears it, so setting it once applies the order once and not in every
    // frame.
    if (std::exchange(testUpdateRenderOrder, false))
        UpdateRendererSortingOrder();
}

void RendererSortingOrderController::Describe(Fields<RendererSortingOrderController>& fields) {
    fields.Add("targetRenderer", &RendererSortingOrderController::targetRenderer)
        .Add("rendererSortingOrder", &RendererSortingOrderController::rendererSortingOrder)
        .Add("testUpdateRenderOrder", &RendererSortingOrderController::testUpdateRenderOrder);
}

} // namespace Nuvo

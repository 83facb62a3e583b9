/*
 * Applies a layer's config to its canvas: first the sorting order, then the camera if there is
 * one, and last the input mask if the layer needs one. The overload that takes only a number
 * changes the order and leaves camera and mask alone.
 */
#include "ui/views/view_manager_layer_handle.h"

#include "engine/canvas/canvas.h"
#include "engine/data/instantiate.h"
#include "runtime/fields.h"
#include "ui/views/input_mask.h"
#include "ui/views/view_manager_layer_config.h"

namespace Nuvo {

void ViewManagerLayerHandle::Setup(const ViewManagerLayerConfig& config, const Handle<Camera>& viewCamera) {
    Setup(config.sortingOrder);
    if (viewCamera) {
        layerCanvas->SetRenderMode(RenderMode::Camera);
        layerCanvas->SetWorldCamera(viewCamera);
    }
    // With `None`, `inputMask` isn't assigned here, so users of `GetInputMask` must check for
    // null. Otherwise the prefab must be set, since it is dereferenced.
    if (config.inputBlockingType != InputBlockingType::None) {
        inputMask = Instantiate(*inputMaskPrefab, &Node());
        inputMask->Setup(config.key, config.inputBlockingType == InputBlockingType::TapToDismiss);
    }
}

void ViewManagerLayerHandle::Setup(int sortingOrder) {
    layerCanvas->SetSortingOrder(sortingOrder);
}

void ViewManagerLayerHandle::Describe(Fields<ViewManagerLayerHandle>& fields) {
    fields.Add("canvas", &ViewManagerLayerHandle::layerCanvas)
        .Add("inputMask", &ViewManagerLayerHandle::inputMaskPrefab);
}

} // namespace Nuvo

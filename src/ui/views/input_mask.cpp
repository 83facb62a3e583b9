/*
 * Blocks input through a canvas that is switched on and off at a given sorting order, and turns a
 * tap into a request to dismiss a view of its layer.
 */
#include "ui/views/input_mask.h"

#include "engine/canvas/canvas.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void InputMask::OnAttached() {
    CanvasRaycastTarget::OnAttached();
    inputCanvas = Node().GetOrAddComponent<Canvas>();
}

void InputMask::Setup(std::string layerKey, bool addDismissTrigger) {
    layer = std::move(layerKey);
    dismissesOnTap = addDismissTrigger;
}

void InputMask::MaskInput(bool enable, int sortingOrder) {
    // Uses the canvas from `OnAttached` without a check.
    inputCanvas->SetEnabled(enable);
    inputCanvas->SetSortingOrder(sortingOrder);
}

void InputMask::OnPointerClick(const PointerEvent&) {
    if (dismissesOnTap)
        ViewManager::Instance().DismissViewIfNotLoading(layer);
}

} // namespace Nuvo

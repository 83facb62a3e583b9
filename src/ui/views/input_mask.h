#pragma once

#include "engine/input/handlers.h"
#include "ui/views/canvas_raycast_target.h"

namespace Nuvo {

/// Blocks the touches on everything that is drawn beneath it. It has its own canvas, whose sorting order determines
/// what lies beneath.
class InputMask final : public CanvasRaycastTarget, public IClickHandler {
public:
    /// Assigns the mask to a layer. If `addDismissTrigger` is true, a tap on the mask dismisses the layer's top view,
    /// unless that view is still loading.
    void Setup(std::string layerKey, bool addDismissTrigger);
    void MaskInput(bool enable, int sortingOrder);

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnAttached() override;

private:
    Handle<Canvas> inputCanvas;
    std::string layer;
    bool dismissesOnTap = false;
};

} // namespace Nuvo

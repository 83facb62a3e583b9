#pragma once

#include "engine/input/handlers.h"
#include "ui/views/canvas_raycast_target.h"

namespace Nuvo {

/// Swallows the touches meant for whatever is drawn beneath it. It has a canvas of its own.
class InputMask final : public CanvasRaycastTarget, public IClickHandler {
public:
    /// With `addDismissTrigger` a tap dismisses the top view of that layer.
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

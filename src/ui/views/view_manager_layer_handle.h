#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

class InputMask;
struct ViewManagerLayerConfig;

/// The root canvas of one layer, under which its views and its input mask lie.
class ViewManagerLayerHandle final : public UIComponent {
public:
    /// Without a camera the layer is an overlay.
    void Setup(const ViewManagerLayerConfig& config, const Handle<Camera>& viewCamera);
    void Setup(int sortingOrder);

    /// Null when the layer blocks nothing.
    const Handle<InputMask>& GetInputMask() const { return inputMask; }

    static void Describe(Fields<ViewManagerLayerHandle>& fields);

private:
    Handle<Canvas> layerCanvas;
    Ref<InputMask> inputMaskPrefab;
    Handle<InputMask> inputMask;
};

} // namespace Nuvo

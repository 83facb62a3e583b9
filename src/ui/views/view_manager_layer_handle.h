#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

class InputMask;
struct ViewManagerLayerConfig;

/// The root canvas of one layer. It contains the layer's views and its input mask.
class ViewManagerLayerHandle final : public UIComponent {
public:
    /// Sets up the layer's canvas and its input mask. If `viewCamera` is null, the layer is drawn in front of
    /// everything that cameras draw.
    void Setup(const ViewManagerLayerConfig& config, const Handle<Camera>& viewCamera);
    void Setup(int sortingOrder);

    /// Null if touches pass through the layer.
    const Handle<InputMask>& GetInputMask() const { return inputMask; }

    static void Describe(Fields<ViewManagerLayerHandle>& fields);

private:
    Handle<Canvas> layerCanvas;
    Ref<InputMask> inputMaskPrefab;
    Handle<InputMask> inputMask;
};

} // namespace Nuvo

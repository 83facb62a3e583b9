#pragma once

#include "engine/scene/component.h"

namespace Nuvo {
class BaseCameraController;
}

namespace Pellory {

/// Leads from the minimap to the place that was tapped, if it lies in the city.
class MinimapSegmentSelectionHandler final : public Component {
public:
    void HandleSelectionEvent(const Handle<BaseCameraController>& cameraController, Vector3 touchWorldPosition);

    static void Describe(Fields<MinimapSegmentSelectionHandler>&) {}
};

} // namespace Pellory

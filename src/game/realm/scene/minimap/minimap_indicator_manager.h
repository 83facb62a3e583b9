#pragma once

#include "game/realm/scene/minimap/abstract_minimap_manager.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

class MapRoot;
class MinimapZoneLabel;
struct MinimapConfig;

/// Shows the names of the city's parts, and what the player was looking at before the minimap.
class MinimapIndicatorManager final : public AbstractMinimapManager {
public:
    void Preload(const Ref<OperationHandleContainer>& operations) override;

    static void Describe(Fields<MinimapIndicatorManager>& fields);

protected:
    void Start() override;
    void Cleanup() override;
    void OnCameraMoved() override;

private:
    void InstantiateIndicator();
    void InstantiateZoneLabels();

    std::string cameraIndicatorAddress;
    Ref<MapRoot> mapRoot;
    Ref<MinimapConfig> minimapConfig;
    Vector3 cameraIndicatorWorldPosition;
    Handle<RectTransform> cameraIndicatorTransform;
    std::vector<Handle<MinimapZoneLabel>> zoneLabels;
};

} // namespace Pellory

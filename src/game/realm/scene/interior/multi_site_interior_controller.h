#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/records/realm_key.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Camera;
}

namespace Nuvo {
struct ViewManagerLayerConfigGroup;
}

namespace Pellory {

class BaseCameraInputController;
class InteriorCameraController;
class MultiSiteInteriorAgentManager;
class MultiSiteInteriorPopulator;
class MultiSiteInteriorSceneDiscoveryManager;
struct March;
struct MultiSite;

/// Controls the interior of a building: its cameras, its floors and its characters.
class MultiSiteInteriorController final : public Component {
public:
    void Setup(int interiorType, Ref<MultiSite> multiSite, int zone);
    void OnPrepShow();
    /// Turns on the camera, and lets the characters appear. Must be called when the interior has become visible, so
    /// that the player can see the characters walk in.
    void OnShow();
    void OnHide();

    /// Moves the camera to the site on this floor. If this player can't see the floor, because it is another player's
    /// instanced floor, `march` must be a march that goes there. The camera then moves to the place where the
    /// characters from that floor are shown.
    void MoveCameraToSite(int z, const Ref<March>& march = nullptr, Callback<> onDidGainFocus = {});
    /// Moves the camera to the floor to which the march goes. If the march goes to another building, only logs an
    /// error.
    void TrackMarch(const Ref<March>& march);
    /// Moves the camera to the march's character. Does nothing if the march has no character here.
    void MoveCameraToMarch(RealmKey marchKey);

    MultiSiteInteriorAgentManager& GetAgentManager() const;
    InteriorCameraController& GetInteriorCamera() const;
    const Ref<MultiSite>& GetMultiSite() const { return multiSite; }
    RealmCoordinate GetRealmCoordinate() const;

    static void Describe(Fields<MultiSiteInteriorController>& fields);

protected:
    void OnCreate() override;

private:
    void FocusOn(Vector3 position, Callback<> onDidGainFocus = {});
    void OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras);
    void OnFullScreenUpdate();

    Handle<Camera> interiorBaseCamera;
    /// Draws the canvases inside the building, such as the characters' name plates.
    Handle<Camera> interiorUIOverlayCamera;
    Ref<ViewManagerLayerConfigGroup> layerGroupToHide;
    ViewLayerPair interiorHudViewPair;
    Handle<MultiSiteInteriorPopulator> interiorPopulator;
    Handle<MultiSiteInteriorAgentManager> agentManager;
    Handle<MultiSiteInteriorSceneDiscoveryManager> pointerManager;

    Handle<InteriorCameraController> interiorCamera;
    Handle<BaseCameraInputController> cameraInputController;
    uint32_t defaultCullingMask = 0;

    Ref<MultiSite> multiSite;
    int interiorType = 0;
    int zone = 0;
    std::optional<ViewHash> interiorHud;
};

} // namespace Pellory

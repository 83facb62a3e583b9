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

/// The root of one kind of interior: its camera, its floors and who is in it.
class MultiSiteInteriorController final : public Component {
public:
    void Setup(int interiorType, Ref<MultiSite> multiSite, int zone);
    void OnPrepShow();
    /// Once the interior can be seen, so that nobody walks in behind the curtain.
    void OnShow();
    void OnHide();

    /// To where the floor's site, or the march there, has its place.
    void MoveCameraToSite(int z, const Ref<March>& march = nullptr, Callback<> onDidGainFocus = {});
    /// To the floor that the march goes to. One that goes elsewhere is logged.
    void TrackMarch(const Ref<March>& march);
    /// To the character itself; nothing without one.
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
    /// Draws the name plates.
    Handle<Camera> interiorUIOverlayCamera;
    Ref<ViewManagerLayerConfigGroup> managedViewLayerGroupToHide;
    ViewLayerPair interiorHudViewPair;
    Handle<MultiSiteInteriorPopulator> interiorPopulator;
    Handle<MultiSiteInteriorAgentManager> agentManager;
    Handle<MultiSiteInteriorSceneDiscoveryManager> discoveryManager;

    Handle<InteriorCameraController> interiorCamera;
    Handle<BaseCameraInputController> cameraInputController;
    uint32_t defaultCullingMask = 0;

    Ref<MultiSite> multiSite;
    int interiorType = 0;
    int zone = 0;
    std::optional<ViewHash> interiorHudHash;
};

} // namespace Pellory

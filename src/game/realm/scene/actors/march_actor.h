#pragma once

#include "game/realm/records/realm_key.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Engine {
class Camera;
class LineRenderer;
class Text;
} // namespace Engine

namespace Pellory {

struct March;
struct SiteConfig;

/// Shows a march on its way through the city, with a line along its route. If the camera follows one of the player's
/// marches into a building with several floors, the building is opened.
class MarchActor final : public AbstractWidgetPopulator {
public:
    /// Must be called once, after the actor has been created.
    void SetupMarch(const Ref<March>& march);
    /// Destroys the actor. If the camera is focused on it, ends this focus first.
    void DespawnMarch();

    /// Null if the march has been removed from the store. The actor then stands still.
    const Ref<March>& GetMarch() const { return march; }

    void OnWillGainCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseFocusHandler);
    void OnDidLoseCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseFocusHandler);

    static void Describe(Fields<MarchActor>& fields);

private:
    /// How far the actor may be from the march's position, in seconds of walking. If it is further away, it jumps there
    /// instead of walking.
    static constexpr float MARCH_SMOOTH_INTERPOLATION_THRESHOLD = 1;

    void OnUpdate() override;
    void OnMarchUpdate(const Ref<March>& oldValue, const Ref<March>& newValue);
    /// Moves the actor along with `displayedMarch`. This is the march itself or the march that leads its rally.
    void Walk(const March& displayedMarch);
    void UpdateAfterArrival();
    void EnableTrails(bool enabled);
    void UpdateNamePlateVisibility();

    Ref<March> march;
    RealmKey marchKey;
    Ref<SiteConfig> siteConfig;
    Handle<Text> label;
    /// The march's name plate. It is inactive while it is off the screen, because a canvas costs computing time even if
    /// nobody sees it.
    Handle<SceneNode> plate;
    /// `marchTrail` is the part of the route behind the march, and `marchTrailToGo` the part ahead of it.
    Handle<LineRenderer> marchTrail;
    Handle<LineRenderer> marchTrailToGo;
    /// The height of `marchTrail` and `marchTrailToGo` above the ground.
    float distanceOffGround = 1;
    Callback<> releaseCamera;
    bool marchArrived = false;
    bool buildingUiOpened = false;
};

} // namespace Pellory

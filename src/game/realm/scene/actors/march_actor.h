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

/// A hero on the way over the map, with the trail of the way. A camera that follows it is there when it arrives.
class MarchActor final : public AbstractWidgetPopulator {
public:
    /// To be called once, when the actor is made.
    void SetupMarch(const Ref<March>& march);
    /// Destroys it.
    void DespawnMarch();

    /// Null once the march has left the store; the actor then stands still.
    const Ref<March>& GetMarch() const { return march; }

    void OnWillGainCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseFocusHandler);
    void OnDidLoseCameraFocus(const Handle<Camera>& focusCamera, const Callback<>& releaseFocusHandler);

    static void Describe(Fields<MarchActor>& fields);

private:
    /// The gap, in seconds of walking, up to which the actor walks on to where the march is; beyond it, it jumps there.
    static constexpr float MARCH_SMOOTH_INTERPOLATION_THRESHOLD = 1;

    void OnUpdate() override;
    void OnMarchUpdate(const Ref<March>& oldValue, const Ref<March>& newValue);
    /// One that rides in another is shown where that one is.
    void Walk(const March& shown);
    void Arrive();
    void EnableTrails(bool enabled);
    void ShowPlateInView();

    Ref<March> march;
    RealmKey marchKey;
    Ref<SiteConfig> siteConfig;
    Handle<Text> label;
    /// What the label stands on. A canvas costs something even off the screen, so it is there only when it can be seen.
    Handle<SceneNode> plate;
    /// The way behind it, and the way ahead.
    Handle<LineRenderer> marchTrail;
    Handle<LineRenderer> marchTrailToGo;
    /// Of the trails.
    float distanceOffGround = 1;
    Callback<> releaseCamera;
    bool marchArrived = false;
    bool buildingUiOpened = false;
};

} // namespace Pellory

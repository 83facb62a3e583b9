#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "ui/camera/camera_focus_target.h"

namespace Engine {
class Camera;
}

namespace Nuvo {

/// Makes the camera focus on a target when the player taps the collider on this component's node.
class BaseCameraFocusTargetComponent : public Component {
public:
    /// Returns what the camera focuses on. `tappedPoint` is the point that the player has tapped, if any.
    /// Implementations can call `releaseFocus` later to end the focus.
    virtual Ref<CameraFocusTarget> GetFocusTarget(Handle<Camera> focusCamera, Callback<> releaseFocus, bool animated,
                                                  Vector3 tappedPoint) = 0;
};

class CameraFocusTargetComponent final : public BaseCameraFocusTargetComponent {
public:
    /// The arguments are the camera, and a callback that ends the focus.
    using FocusEvent = SceneEvent<Handle<Camera>, Callback<>>;

    Ref<CameraFocusTarget> GetFocusTarget(Handle<Camera> focusCamera, Callback<> releaseFocus, bool animated,
                                          Vector3 tappedPoint) override;

    static void Describe(Fields<CameraFocusTargetComponent>& fields);

    Vector2 screenPosition{0.5f, 0.5f};
    float zoomMultiplier = 1;
    /// The node on which the camera focuses. Null stands for this component's own node.
    Handle<SceneNode> targetTransform;
    bool isStaticPosition = true;
    /// Whether the camera focuses on the tapped point instead of a node.
    bool focusOnPoint = false;

    FocusEvent OnWillGainFocus{this};
    FocusEvent OnDidGainFocus{this};
    FocusEvent OnWillLoseFocus{this};
    FocusEvent OnDidLoseFocus{this};
};

} // namespace Nuvo

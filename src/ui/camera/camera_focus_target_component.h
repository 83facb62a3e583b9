#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "ui/camera/camera_focus_target.h"

namespace Engine {
class Camera;
}

namespace Nuvo {

/// Makes the camera focus when the collider on its node is tapped.
class BaseCameraFocusTargetComponent : public Component {
public:
    /// `target` is the point that was hit.
    virtual Ref<CameraFocusTarget> GetFocusTarget(Handle<Camera> focusCamera, Callback<> releaseFocusHandler,
                                                  bool animated, Vector3 target) = 0;
};

class CameraFocusTargetComponent final : public BaseCameraFocusTargetComponent {
public:
    /// With the camera, and a call that makes it let go.
    using FocusEvent = SceneEvent<Handle<Camera>, Callback<>>;

    Ref<CameraFocusTarget> GetFocusTarget(Handle<Camera> focusCamera, Callback<> releaseFocusHandler, bool animated,
                                          Vector3 target) override;

    static void Describe(Fields<CameraFocusTargetComponent>& fields);

    Vector2 screenPosition{0.5f, 0.5f};
    float zoomMultiplier = 1;
    /// Without one, its own node.
    Handle<SceneNode> targetTransform;
    bool isStaticPosition = true;
    /// On the point that was hit instead.
    bool focusOnPoint = false;

    FocusEvent OnWillGainFocus{this};
    FocusEvent OnDidGainFocus{this};
    FocusEvent OnWillLoseFocus{this};
    FocusEvent OnDidLoseFocus{this};
};

} // namespace Nuvo

#pragma once

#include "engine/input/gesture_recognizer.h"
#include "engine/physics/physics.h"
#include "ui/camera/base_camera_controller.h"

namespace Pellory {

/// Turns taps, drags and pinches into calls on a camera controller. A tap focuses on what it hits,
/// or raises its touch events; a tap on nothing of the kind releases the focus.
class BaseCameraInputController : public Component {
public:
    static void Describe(Fields<BaseCameraInputController>& fields);

    /// The one on its own node, unless another is given.
    Handle<BaseCameraController> cameraController;
    float zoomSpeed = 0.1f;
    float thresholdUnits = 0.15f;
    /// The next tap only releases the focus, and clears this.
    bool releaseOnTap = false;

protected:
    /// What the interface camera sees at a screen point; null for nothing.
    virtual Handle<Collider> GetUiHitCollider2D(Vector2 inputPosition) const;
    virtual void OnTap(const TapRecognizer& gesture);
    virtual void OnSwipe(const PanRecognizer& gesture);
    virtual void OnPinch(const PinchRecognizer& gesture);

    void OnEnable() override;
    void OnDisable() override;

private:
    /// Each returns whether the node had a use for the tap.
    bool FocusOn(const SceneNode& node, Vector3 point);
    bool Touch(const SceneNode& node, Vector3 point);

    Ref<TapRecognizer> tapGesture;
    Ref<PanRecognizer> panGesture;
    Ref<PinchRecognizer> scaleGesture;
};

} // namespace Pellory

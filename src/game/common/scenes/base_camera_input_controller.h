#pragma once

#include "engine/input/gesture_recognizer.h"
#include "engine/physics/physics.h"
#include "ui/camera/base_camera_controller.h"

namespace Pellory {

/// Moves a camera with taps, drags and pinches. A tap on an object can make the camera focus on the object, run the
/// object's touch events, or both. A tap elsewhere can end the camera's focus.
class BaseCameraInputController : public Component {
public:
    static void Describe(Fields<BaseCameraInputController>& fields);

    /// By default, the camera controller on this component's node.
    Handle<BaseCameraController> cameraController;
    float zoomSpeed = 0.1f;
    float thresholdUnits = 0.15f;
    /// If true, the next tap only releases the camera's focus, and sets this to false.
    bool releaseOnTap = false;

protected:
    /// Returns the collider that the interface's camera sees at this position of the screen, or null.
    virtual Handle<Collider> GetUiHitCollider2D(Vector2 inputPosition) const;
    virtual void OnTap(const TapRecognizer& gesture);
    virtual void OnSwipe(const PanRecognizer& gesture);
    virtual void OnPinch(const PinchRecognizer& gesture);

    void OnEnable() override;
    void OnDisable() override;

private:
    /// This and the next function return whether the node has reacted to the tap.
    bool FocusOn(const SceneNode& node, Vector3 point);
    bool CallTouchHandler(const SceneNode& node, Vector3 point);

    Ref<TapRecognizer> tapGesture;
    Ref<PanRecognizer> panGesture;
    Ref<PinchRecognizer> scaleGesture;
};

} // namespace Pellory

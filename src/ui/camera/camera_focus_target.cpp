/*
 * Stores a focus point and its framing, and looks up the position of a followed node only when it
 * is read.
 */
#include "ui/camera/camera_focus_target.h"

namespace Nuvo {

CameraFocusTarget::CameraFocusTarget(Vector3 focusPosition, Vector2 screenPosition, float zoomMultiplier, bool animated,
                                     CameraFocusCallbacks callbacks)
    : CameraFocusCallbacks(std::move(callbacks)), screenPosition(screenPosition), zoomMultiplier(zoomMultiplier),
      animated(animated), focusPosition(focusPosition) {}

CameraFocusTarget::CameraFocusTarget(const SceneNode& focusTransform, Vector2 screenPosition, float zoomMultiplier,
                                     bool isStaticPosition, bool animated, CameraFocusCallbacks callbacks)
    : CameraFocusTarget(focusTransform.Position(), screenPosition, zoomMultiplier, animated, std::move(callbacks)) {
    // A constructor that delegates to another can't have further initializers, so these members
    // are assigned in the body.
    this->isStaticPosition = isStaticPosition;
    this->focusTransform = &focusTransform;
}

Vector3 CameraFocusTarget::FocusPosition() const {
    // Each read stores the node's position. If the node is destroyed, later reads return the
    // position from the last read before that.
    if (!isStaticPosition && focusTransform)
        focusPosition = focusTransform->Position();
    return focusPosition;
}

} // namespace Nuvo

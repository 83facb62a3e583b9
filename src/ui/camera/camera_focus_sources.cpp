/*
 * Turns framing settings and a node into a `CameraFocusTarget`, and lists the fields of the types
 * that hold such settings.
 */
#include "ui/camera/camera_focus_sources.h"

#include "runtime/fields.h"

namespace Nuvo {

// Each call creates a new target with copies of the settings, so later changes to a shared asset
// don't affect existing targets.
Ref<CameraFocusTarget> CameraFraming::On(const SceneNode& node, CameraFocusCallbacks callbacks) const {
    return New<CameraFocusTarget>(node, screenPosition, zoomMultiplier, isStaticPosition, animated,
                                  std::move(callbacks));
}

void CameraFraming::Describe(Fields<CameraFraming>& fields) {
    fields.Add("screenPosition", &CameraFraming::screenPosition)
        .Add("zoomMultiplier", &CameraFraming::zoomMultiplier)
        .Add("isStaticPosition", &CameraFraming::isStaticPosition)
        .Add("animated", &CameraFraming::animated);
}

// Both fields must be set before `GetCameraFocusTarget` is called, as it dereferences them.
void CameraFocusTargetContainer::Describe(Fields<CameraFocusTargetContainer>& fields) {
    fields.Add("settings", &CameraFocusTargetContainer::settings)
        .Add("targetTransform", &CameraFocusTargetContainer::targetTransform);
}

void CameraFocusTargetBehaviour::Describe(Fields<CameraFocusTargetBehaviour>& fields) {
    fields.Inherit<CameraFraming>().Add("targetTransform", &CameraFocusTargetBehaviour::targetTransform);
}

} // namespace Nuvo

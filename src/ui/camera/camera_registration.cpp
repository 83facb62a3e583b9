/*
 * Registers the camera components and the settings asset with the type registry.
 */
#include "ui/camera/camera_registration.h"

#include "engine/data/type_registry.h"
#include "ui/camera/base_camera_controller.h"
#include "ui/camera/camera_focus_sources.h"
#include "ui/camera/camera_focus_target_component.h"
#include "ui/camera/camera_touch_handler.h"

namespace Nuvo {

void RegisterCameraTypes(TypeRegistry& registry) {
    // The controller base is abstract, so it is not added as a type. Only its `Wire` function is
    // registered.
    registry.Wire(&BaseCameraController::Wire);
    registry.Add<CameraFocusTargetComponent>().Add<CameraFocusTargetBehaviour>().Add<CameraFocusTargetSettings>();
    registry.Add<CameraTouchHandler>().Add<ParentCameraTouchHandler>().Add<CameraDragHandler>();
}

} // namespace Nuvo

/*
 * Switches the minimap's markers on and off with the display mode. Each change of mode first stops
 * the manager, and entering the minimap then registers for camera moves and calls `Start`. `Stop`
 * undoes both, and it also runs on dismissal.
 */
#include "game/realm/scene/minimap/abstract_minimap_manager.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "game/realm/scene/minimap/minimap_pointer.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"

namespace Pellory {

void AbstractMinimapManager::OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool animated) {
    AbstractRealmSceneObjectManager::OnDisplayModeTransitionTrigger(newMode, animated);
    // This is necessary when the minimap closes. When it opens, there is nothing to stop.
    Stop();
    if (newMode != RealmDisplayMode::MINIMAP)
        return;
    // `Stop` removes this callback.
    Scene().GetCameraController().OnPositionChanged().Add({this, &AbstractMinimapManager::OnCameraMoved});
    Start();
}

// Can run when `Start` never did, or twice in a row, so `Cleanup` must cope with having nothing to
// remove.
void AbstractMinimapManager::Stop() {
    // Must name the same object and method as the `Add` call, or the camera would keep calling a
    // stopped manager.
    Scene().GetCameraController().OnPositionChanged().Remove({this, &AbstractMinimapManager::OnCameraMoved});
    observations.Clear();
    Cleanup();
}

const RealmUICanvasController& AbstractMinimapManager::Canvases() const {
    return *Scene().GetRealmUICanvasController();
}

void AbstractMinimapManager::PlaceOnCanvas(MinimapMarker& marker) const {
    marker.PlaceOnCanvas(*Scene().GetCameraController().cameraComponent, *Canvases().canvas);
}

void AbstractMinimapManager::GoTo(MinimapPointer& pointer) {
    Scene().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true, /*interruptAnimation=*/false,
                                pointer.worldPosition);
}

} // namespace Pellory

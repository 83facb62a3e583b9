#include "game/realm/scene/minimap/minimap_segment_selection_handler.h"

#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_scene_controller.h"

namespace Pellory {

void MinimapSegmentSelectionHandler::HandleSelectionEvent(const Handle<BaseCameraController>& /*cameraController*/,
                                                          Vector3 touchWorldPosition) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    if (scene && RealmUtility::DoesMapContainPoint(touchWorldPosition))
        scene->SetRealmDisplayMode(RealmDisplayMode::DEFAULT, true, false, touchWorldPosition);
}

} // namespace Pellory

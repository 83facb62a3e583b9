/*
 * Turns a tap on the minimap into a return to the default display mode, passing on the tapped
 * world position. The component keeps no state: it looks up the current scene at each tap, and
 * does nothing if there is none.
 */
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "ui/camera/base_camera_controller.h"

namespace Pellory {
namespace {

/// Closes the minimap when the player taps a place in the city, and moves the camera there.
class MinimapSegmentSelectionHandler final : public Component {
public:
    void HandleSelectionEvent(const Handle<BaseCameraController>& cameraController, Vector3 touchWorldPosition);

    static void Describe(Fields<MinimapSegmentSelectionHandler>&) {}
};

} // namespace

void MinimapSegmentSelectionHandler::HandleSelectionEvent(const Handle<BaseCameraController>& /*cameraController*/,
                                                          Vector3 touchWorldPosition) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    // A tap beyond the edge of the map is ignored, so it leaves the display mode as it is.
    if (scene && RealmUtility::DoesMapContainPoint(touchWorldPosition))
        scene->SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true, /*interruptAnimation=*/false,
                                   touchWorldPosition);
}

const Registration minimapSegmentSelectionHandler([](TypeRegistry& types) {
    // The handler is registered by name, so this string has to stay the same as long as anything
    // refers to it.
    types.Add<MinimapSegmentSelectionHandler>().Method("HandleSelectionEvent",
                                                       &MinimapSegmentSelectionHandler::HandleSelectionEvent);
});

} // namespace Pellory

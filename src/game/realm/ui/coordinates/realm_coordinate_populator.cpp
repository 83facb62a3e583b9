#include "game/realm/ui/coordinates/realm_coordinate_populator.h"

#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Self = RealmCoordinatePopulator;

} // namespace

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("inputView", &Self::realmCoordInputView);
}

void Self::RuntimeInitialize() {
    AddCallback("open_realm_coord_input", &Self::OnOpenInput);
    AddCallback("on_minimap", &Self::OnMinimap);
}

void Self::RuntimeSetup(const ValueList& args) {
    realmCameraController = args.Get(0).AsOr<Handle<RealmCameraController>>();
}

void Self::StartRuntimePopulating() {
    if (realmCameraController)
        realmCameraController->OnPositionChanged().Add({this, &Self::UpdateCoordinate});
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->OnRealmDisplayModeChanged.Add({this, &Self::OnDisplayModeChanged});
    UpdateCoordinate();
    KeepFilled(&Self::UpdateChatHitbox, PersistentReferenceSingleton::Instance().isChatShowing);
    OnDisplayModeChanged(RealmDisplayMode::DEFAULT);
}

void Self::StopRuntimePopulating() {
    if (realmCameraController)
        realmCameraController->OnPositionChanged().Remove({this, &Self::UpdateCoordinate});
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->OnRealmDisplayModeChanged.Remove({this, &Self::OnDisplayModeChanged});
}

void Self::UpdateCoordinate() {
    if (!realmCameraController)
        return;
    const RealmCoordinate tile =
        realmCameraController->ScreenToRealmCoordinate(BaseCameraController::ScreenCenter(), true);
    if (std::exchange(previous, tile) == tile)
        return;
    widgetData["coord_text"] = RealmUtility::FormatCoordinate(tile.x, tile.y);
    SetDirty();
}

void Self::UpdateChatHitbox() {
    widgetData["enable_ui_hitbox"] = bool(PersistentReferenceSingleton::Instance().isChatShowing);
}

void Self::OnDisplayModeChanged(RealmDisplayMode mode) {
    widgetData["is_display_mode_minimap"] = mode == RealmDisplayMode::MINIMAP;
    SetDirty();
}

void Self::OnOpenInput() {
    ViewManager::Instance().PresentView(realmCoordInputView, RealmCoordinateInputPopulator::SetupArgs(previous));
}

void Self::OnMinimap() {
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->ToggleMinimapDisplayMode(true);
}

} // namespace Pellory

#include "engine/data/type_registry.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_display_mode.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The controls that lie over the city. One button shows the coordinates of the tile in the middle of the screen, and
/// opens the list of bookmarks. Another button opens or closes the minimap.
class RealmCoordinatePopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RealmCoordinatePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void UpdateCoordinate();
    void UpdateFreeAreaForPointers();
    void OnDisplayModeChanged(RealmDisplayMode mode);
    void OnMinimap();

    ViewLayerPair realmCoordInputView;
    Handle<RealmCameraController> realmCameraController;
    /// The tile whose coordinates are shown. The initial value is no valid tile, so the first tile always counts as a
    /// change.
    RealmCoordinate shownTile{INT32_MIN, INT32_MIN};
};

} // namespace

void RealmCoordinatePopulator::Describe(Fields<RealmCoordinatePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("inputView", &RealmCoordinatePopulator::realmCoordInputView);
}

void RealmCoordinatePopulator::RuntimeInitialize() {
    AddCallback("open_realm_coord_input", [this] {
        ViewManager::Instance().PresentView(realmCoordInputView, RealmCoordinateInputPopulator::SetupArgs(shownTile));
    });
    AddCallback("on_minimap", &RealmCoordinatePopulator::OnMinimap);
}

void RealmCoordinatePopulator::RuntimeSetup(const ListRef& args) {
    realmCameraController = args.Get(0).AsOrDefault<Handle<RealmCameraController>>();
}

void RealmCoordinatePopulator::StartRuntimePopulating() {
    using Self = RealmCoordinatePopulator;
    if (realmCameraController)
        realmCameraController->OnPositionChanged().Add({this, &Self::UpdateCoordinate});
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->OnRealmDisplayModeChanged.Add({this, &Self::OnDisplayModeChanged});
    UpdateCoordinate();
    CallNowAndOnChange(&Self::UpdateFreeAreaForPointers, PersistentReferenceSingleton::Instance().isChatShowing);
    // The city always opens in this mode.
    OnDisplayModeChanged(RealmDisplayMode::DEFAULT);
}

void RealmCoordinatePopulator::StopRuntimePopulating() {
    if (realmCameraController)
        realmCameraController->OnPositionChanged().Remove({this, &RealmCoordinatePopulator::UpdateCoordinate});
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->OnRealmDisplayModeChanged.Remove({this, &RealmCoordinatePopulator::OnDisplayModeChanged});
}

void RealmCoordinatePopulator::UpdateCoordinate() {
    if (!realmCameraController)
        return;
    // At the edge of the map, `clampToZero` keeps the coordinates from becoming negative.
    const RealmCoordinate tile =
        realmCameraController->ScreenToRealmCoordinate(BaseCameraController::ScreenCenter(), /*clampToZero=*/true);
    if (tile == shownTile)
        return;
    shownTile = tile;
    widgetData["coord_text"] = RealmUtility::FormatCoordinate(tile.x, tile.y);
    SetDirty();
}

void RealmCoordinatePopulator::UpdateFreeAreaForPointers() {
    // The pointers to marches and sites avoid the hitbox around the coordinates. While the chat is hidden, this hitbox
    // is off.
    widgetData["enable_ui_hitbox"] = bool(PersistentReferenceSingleton::Instance().isChatShowing);
}

void RealmCoordinatePopulator::OnDisplayModeChanged(RealmDisplayMode mode) {
    widgetData["is_display_mode_minimap"] = mode == RealmDisplayMode::MINIMAP;
    SetDirty();
}

void RealmCoordinatePopulator::OnMinimap() {
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->ToggleMinimapDisplayMode(/*animated=*/true);
}

const Registration realmCoordinatePopulator([](TypeRegistry& types) { types.Add<RealmCoordinatePopulator>(); });

} // namespace Pellory

/*
 * Fills a list with a cell for typing coordinates, a title that counts the bookmarks, and a cell
 * for each bookmark, and handles the actions of these cells. The list is rebuilt when the
 * bookmarks in `RealmStore` change. Going to typed coordinates or to a bookmark ends in
 * `MoveCameraTo` and closes this view. Typed coordinates are clamped to the city first, while
 * those of a bookmark are used as they are.
 */
#include "game/realm/ui/coordinates/realm_coordinate_input_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/cell_list.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/coordinates/bookmark_removal.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_child_populator.h"

namespace Pellory {
namespace {

/// Clamps the coordinates to the size of the city. They can be equal to its width and height, although no tile lies
/// there.
RealmCoordinate ClampToCity(RealmCoordinate tile) {
    const Ref<World> world = RealmStore::Instance().CurrentWorld();
    // In a city of 500 by 400, the tile (620, -3) becomes (500, 0). Without a current world there
    // is no size to clamp to, so the tile stays as it is.
    return world ? RealmCoordinate{std::clamp(tile.x, 0, world->width), std::clamp(tile.y, 0, world->height)} : tile;
}

/// Moves the camera to the tile, and closes the minimap if it is shown.
void MoveCameraTo(RealmSceneController& scene, RealmCoordinate tile) {
    // Changing the display mode needs a position in the scene, while `GoToRealmLocation` takes the
    // tile itself.
    const Vector3 target = RealmUtility::RealmCoordinateToRealmPosition(tile);
    const bool hasClosedMinimap =
        scene.SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true, /*interruptAnimation=*/false, target);
    // Closing the minimap also moves the camera to the tile.
    if (!hasClosedMinimap)
        RealmService::GoToRealmLocation(tile.x, tile.y);
}

} // namespace

void RealmCoordinateInputPopulator::RuntimeInitialize() {
    using Self = RealmCoordinateInputPopulator;
    AddCallback("on_go_to_coordinate", &Self::OnGoToCoordinate);
    AddCallback("on_go_to_bookmark", &Self::OnGoToBookmark);
    AddCallback("on_delete_bookmark", &Self::OnDeleteBookmark);
}

void RealmCoordinateInputPopulator::RuntimeSetup(const ListRef& args) {
    // Reads two separate numbers in the order in which `SetupArgs` writes them, so both must
    // change together.
    ReadArguments(args, placeholderCoords.x, placeholderCoords.y);
}

void RealmCoordinateInputPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&RealmCoordinateInputPopulator::Refill, RealmStore::Instance().bookmarks);
}

void RealmCoordinateInputPopulator::Refill() {
    const auto& bookmarks = RealmStore::Instance().bookmarks;
    const CellList cells;
    const DictionaryRef inputCell{
        {"coordinate_input", RealmCoordinateInputChildPopulator::Populate(placeholderCoords)}};
    // The placeholder is the same in each rebuild, so an input widget that stays in use doesn't
    // reset what the player has typed.
    cells.Add(inputCell);
    cells.Add(/*identifier=*/"pin_title",
              {{"saved_pin_amount", bookmarks.Count()}, {"max_pin_amount", ConfigStore::Config().maxBookmarkSlots}});
    for (const auto& [id, bookmark] : bookmarks) {
        // "bookmark_params" holds the one argument that `OnGoToBookmark` and `OnDeleteBookmark`
        // take, so each cell acts on its own bookmark.
        cells.Add("pin_list", {{"name_text", bookmark->name},
                               {"x_value", bookmark->x},
                               {"y_value", bookmark->y},
                               {"bookmark_params", ListRef{bookmark}}});
    }
    if (bookmarks.IsEmpty())
        cells.Add("empty");
    // Replaces the whole list, so no cell of a removed bookmark remains.
    widgetData["list"] = cells;
}

void RealmCoordinateInputPopulator::OnGoToCoordinate(RealmCoordinate tile) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    // While the camera is still moving by itself, the request is dropped and the view stays open,
    // so the player can press again.
    if (!scene || scene->GetCameraController().IsAnimating())
        return;
    DismissView();
    MoveCameraTo(*scene, ClampToCity(tile));
}

void RealmCoordinateInputPopulator::OnGoToBookmark(const Ref<Bookmark>& bookmark) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    // Without a scene there is no camera to move, so the view stays open.
    if (!bookmark || !scene)
        return;
    MoveCameraTo(*scene, {bookmark->x, bookmark->y});
    DismissView();
}

void RealmCoordinateInputPopulator::OnDeleteBookmark(const Ref<Bookmark>& bookmark) {
    // The cell isn't removed here. It disappears when the bookmark has left the store and `Refill`
    // runs again.
    if (bookmark)
        BookmarkRemoval::Remove(bookmark);
}

const Registration realmCoordinateInputPopulator([](TypeRegistry& types) {
    types.Add<RealmCoordinateInputPopulator>();
});

} // namespace Pellory

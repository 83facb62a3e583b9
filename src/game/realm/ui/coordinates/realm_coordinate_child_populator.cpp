/*
 * Shows the coordinates of a tile inside another view, and lets the player add or remove a
 * bookmark for it. The parent passes the tile through its widget data, and the bookmarks come from
 * `RealmStore`. A change of either recomputes `is_pinned`. The callbacks for creating and deleting
 * look the bookmark up again and don't rely on that flag.
 */
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/ui/coordinates/bookmark_removal.h"
#include "game/realm/ui/coordinates/create_bookmark_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void RealmCoordinateChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) {
    const auto coordinate = parentData.Get(POPULATOR_DATA_KEY).AsOrDefault<std::optional<RealmCoordinate>>();
    // If the parent has passed no coordinate, the tile from an earlier call stays in use.
    if (!useDesignerData && coordinate) {
        realmCoordinate = *coordinate;
        widgetData["destination_x"] = coordinate->x;
        widgetData["destination_y"] = coordinate->y;
        // Must come after the lines above: it compares the bookmarks with `realmCoordinate`, and
        // returns early while "destination_x" is missing.
        UpdateIsBookmarked();
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(parentData);
}

void RealmCoordinateChildPopulator::Describe(Fields<RealmCoordinateChildPopulator>& fields) {
    using Self = RealmCoordinateChildPopulator;
    fields.Inherit<ChildWidgetPopulator>()
        .Add("createBookmarkView", &Self::createBookmarkView)
        .Add("manageBookmarksView", &Self::manageBookmarksView)
        .Add("bookmarkSlotsFull", &Self::bookmarkSlotsFullTemplate);
}

void RealmCoordinateChildPopulator::RuntimeInitialize() {
    AddCallback("on_create_bookmark", &RealmCoordinateChildPopulator::OnCreateBookmark);
    AddCallback("on_delete_bookmark", &RealmCoordinateChildPopulator::OnDeleteBookmark);
}

void RealmCoordinateChildPopulator::StartRuntimePopulating() {
    // Also covers bookmarks that other views add or remove while this widget is shown.
    observations.Observe(RealmStore::Instance().bookmarks, {this, &RealmCoordinateChildPopulator::UpdateIsBookmarked});
    UpdateIsBookmarked();
}

Ref<Bookmark> RealmCoordinateChildPopulator::BookmarkOnTile() const {
    // The bookmarks are keyed by their id and not by their tile, so this has to search through
    // them.
    for (const auto& [id, bookmark] : RealmStore::Instance().bookmarks) {
        if (RealmCoordinate(bookmark->x, bookmark->y) == realmCoordinate)
            return bookmark;
    }
    return nullptr;
}

void RealmCoordinateChildPopulator::UpdateIsBookmarked() {
    // Does nothing until the parent view has passed the coordinates.
    if (!widgetData.Contains("destination_x"))
        return;
    widgetData["is_pinned"] = static_cast<bool>(BookmarkOnTile());
    SetDirty();
}

void RealmCoordinateChildPopulator::OnCreateBookmark() {
    // Asks the store and not the flag, so a second press doesn't open the view for a tile that
    // already has a bookmark.
    if (BookmarkOnTile())
        return;
    if (RealmService::GetBookmarkSlotsRemaining() > 0) {
        // The formatted coordinates become the default name, so the player can save without typing
        // one.
        const std::string name = RealmUtility::FormatCoordinate(realmCoordinate.x, realmCoordinate.y);
        ViewManager::Instance().PresentView(
            createBookmarkView, CreateBookmarkPopulator::SetupArgs(realmCoordinate, Bookmark::Type::DEFAULT, name));
        return;
    }
    // Captures copies of the view and the tile instead of `this`, because the player may confirm
    // the popup after this widget has gone.
    const auto manageBookmarks = [view = manageBookmarksView, tile = realmCoordinate] {
        ViewManager::Instance().PresentView(view, RealmCoordinateInputPopulator::SetupArgs(tile));
    };
    ConfirmationPopupController::Instance().Show(
        *bookmarkSlotsFullTemplate, manageBookmarks,
        {RealmStore::Instance().bookmarks.Count(), ConfigStore::Config().maxBookmarkSlots});
}

void RealmCoordinateChildPopulator::OnDeleteBookmark() {
    // Does nothing if the bookmark has already gone. The flag isn't changed here, but follows when
    // the store changes.
    if (const Ref<Bookmark> bookmark = BookmarkOnTile())
        BookmarkRemoval::Remove(bookmark);
}

const Registration realmCoordinateChildPopulator([](TypeRegistry& types) {
    types.Add<RealmCoordinateChildPopulator>();
});

} // namespace Pellory

/*
 * Keeps the bookmark pointers on the minimap in step with the bookmarks in `RealmStore`. `Start`
 * observes the store and fills the pointers once, and each later change runs the same update.
 * Camera moves leave the world positions alone and only place the pointers on the canvas again.
 */
#include "engine/data/type_registry.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the player's bookmarks on the minimap.
class MinimapBookmarkManager final : public AbstractMinimapManager {
public:
    static void Describe(Fields<MinimapBookmarkManager>& fields);

protected:
    void Start() override;
    void Cleanup() override { pointers.Clear(); }
    void OnCameraMoved() override;

private:
    void OnBookmarksUpdated();

    MinimapPointers<int> pointers;
};

} // namespace

void MinimapBookmarkManager::Start() {
    observations.Observe(RealmStore::Instance().bookmarks, {this, &MinimapBookmarkManager::OnBookmarksUpdated});
    // Shows the bookmarks that the store already holds, without waiting for a change.
    OnBookmarksUpdated();
}

void MinimapBookmarkManager::OnBookmarksUpdated() {
    const auto& bookmarks = RealmStore::Instance().bookmarks;
    const auto setUp = [this](MinimapPointer& newPointer) {
        newPointer.pointerSelected = {this, &MinimapBookmarkManager::GoTo};
    };
    // Drops the pointers of deleted bookmarks before the loop adds new ones. With pointers for 1
    // and 2 and bookmarks 2 and 3, this drops 1, and the loop reuses 2 and requests 3.
    pointers.KeepOnly([&](int id) { return bookmarks.Contains(id); });
    for (const auto& [id, bookmark] : bookmarks) {
        const Handle<MinimapPointer> pointer = pointers.GetOrSpawn(id, *Canvases().minimapBookmarkObjectPool, setUp);
        // The position is set here and not in `setUp`, so a pointer that already exists gets it
        // too.
        if (pointer)
            pointer->worldPosition = RealmUtility::GetTileCenterPosition({bookmark->x, bookmark->y});
    }
    // Places the pointers at their positions on the screen.
    OnCameraMoved();
}

void MinimapBookmarkManager::OnCameraMoved() {
    for (const auto& [id, pointer] : pointers)
        PlaceOnCanvas(*pointer);
}

void MinimapBookmarkManager::Describe(Fields<MinimapBookmarkManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>();
}

const Registration minimapBookmarkManager([](TypeRegistry& types) { types.Add<MinimapBookmarkManager>(); });

} // namespace Pellory

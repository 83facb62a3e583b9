/*
 * Points to the player's home and marches on the minimap. Changes in the store decide which
 * pointers exist, and `FrameUpdate` moves the march pointers, because marches change their place
 * without a change of the store's list. The home stays put, so its world position is set only in
 * `UpdateHomePointer`. When the camera moves, both kinds are placed again from the world positions
 * they already have.
 */
#include "engine/data/type_registry.h"
#include "game/heroes/model/hero_extension.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/pointers/scene_discovery_manager_utils.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the player's home and marches on the minimap.
class MinimapDiscoveryManager final : public AbstractMinimapManager {
public:
    void FrameUpdate() override;

    static void Describe(Fields<MinimapDiscoveryManager>& fields);

protected:
    void Start() override;
    void Cleanup() override;
    void OnCameraMoved() override;

private:
    void UpdateHomePointer();
    void UpdateMarchPointers();

    MinimapPointers<RealmKey> marchPointers;
    Handle<MinimapPointer> homePointer;
};

} // namespace

void MinimapDiscoveryManager::Start() {
    RealmStore& store = RealmStore::Instance();
    observations.Observe(store.userSites, {this, &MinimapDiscoveryManager::UpdateHomePointer});
    observations.Observe(store.userMarches, {this, &MinimapDiscoveryManager::UpdateMarchPointers});
    // These two calls show what is already in the store. The observers cover what changes later.
    UpdateHomePointer();
    UpdateMarchPointers();
}

void MinimapDiscoveryManager::Cleanup() {
    marchPointers.Clear();
    // Empties `homePointer` before the despawn, so that the next `Start` spawns a new pointer and
    // doesn't reuse one that went back.
    if (const Handle<MinimapPointer> pointer = std::exchange(homePointer, nullptr))
        pointer->Despawn();
}

void MinimapDiscoveryManager::UpdateHomePointer() {
    const Ref<Site> home = RealmStore::Instance().UserCitySite();
    if (!home)
        return;
    // Spawns the pointer once and reuses it on later updates, until `Cleanup` takes it away.
    if (!homePointer)
        homePointer = Canvases().minimapSitePointerObjectPool->Spawn<MinimapPointer>();
    if (!homePointer)
        return;
    homePointer->pointerSelected = {this, &MinimapDiscoveryManager::GoTo};
    homePointer->worldPosition = RealmUtility::GetTileCenterPosition({home->x, home->y});
    PlaceOnCanvas(*homePointer);
}

void MinimapDiscoveryManager::UpdateMarchPointers() {
    const auto& marches = RealmStore::Instance().userMarches;
    // Drops a pointer if its march is gone, or if the march is still there but is now to be
    // ignored.
    marchPointers.KeepOnly([&](RealmKey key) {
        const Ref<March> march = marches.Get(key);
        return march && !SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march);
    });
    for (const auto& [key, march] : marches) {
        // Must be the same test as in `KeepOnly` above. Otherwise the loop would bring back a
        // pointer that was just dropped.
        if (SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march))
            continue;
        // Captures the loop's `march` by reference, so it must not be kept beyond the `GetOrSpawn`
        // call below.
        const auto setUp = [&](MinimapPointer& newPointer) {
            newPointer.pointerSelected = {this, &MinimapDiscoveryManager::GoTo};
            newPointer.UpdateIcon(HeroExtension::GetPinOrDefault(MarchExtension::GetPrimaryHero(*march)));
        };
        marchPointers.GetOrSpawn(key, *Canvases().minimapMarchPointerObjectPool, setUp);
    }
    // Moves the pointers to their marches.
    FrameUpdate();
}

void MinimapDiscoveryManager::FrameUpdate() {
    for (const auto& [key, pointer] : marchPointers) {
        const Ref<March> march = RealmStore::Instance().userMarches.Get(key);
        // The march can be missing from the store while its pointer still exists. The pointer then
        // keeps its last world position until `UpdateMarchPointers` drops it.
        if (!march)
            continue;
        // A march that has left with a rally is where the leader's march is.
        pointer->worldPosition = MarchExtension::GetCurrentPosition(*MarchExtension::GetMarchToDisplay(march));
        PlaceOnCanvas(*pointer);
    }
}

void MinimapDiscoveryManager::OnCameraMoved() {
    if (homePointer)
        PlaceOnCanvas(*homePointer);
    for (const auto& [key, pointer] : marchPointers)
        PlaceOnCanvas(*pointer);
}

void MinimapDiscoveryManager::Describe(Fields<MinimapDiscoveryManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>();
}

const Registration minimapDiscoveryManager([](TypeRegistry& types) { types.Add<MinimapDiscoveryManager>(); });

} // namespace Pellory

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
    void UpdateSitePointers();
    void UpdateMarchPointers();

    MinimapPointers<RealmKey> marchPointers;
    Handle<MinimapPointer> userSitePointer;
};

} // namespace

void MinimapDiscoveryManager::Start() {
    RealmStore& store = RealmStore::Instance();
    observations.Observe(store.userSites, {this, &MinimapDiscoveryManager::UpdateSitePointers});
    observations.Observe(store.userMarches, {this, &MinimapDiscoveryManager::UpdateMarchPointers});
    UpdateSitePointers();
    UpdateMarchPointers();
}

void MinimapDiscoveryManager::Cleanup() {
    marchPointers.Clear();
    if (const Handle<MinimapPointer> pointer = std::exchange(userSitePointer, nullptr))
        pointer->Despawn();
}

void MinimapDiscoveryManager::UpdateSitePointers() {
    const Ref<Site> city = RealmStore::Instance().UserCitySite();
    if (!city)
        return;
    if (!userSitePointer)
        userSitePointer = Canvases().minimapSitePointerObjectPool->Spawn<MinimapPointer>();
    if (!userSitePointer)
        return;
    userSitePointer->pointerSelected = {this, &MinimapDiscoveryManager::GoTo};
    userSitePointer->worldPosition = RealmUtility::GetTileCenterPosition({city->x, city->y});
    Anchor(*userSitePointer);
}

void MinimapDiscoveryManager::UpdateMarchPointers() {
    const auto& marches = RealmStore::Instance().userMarches;
    marchPointers.KeepOnly([&](RealmKey key) {
        const Ref<March> march = marches.Get(key);
        return march && !SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march);
    });
    for (const auto& [key, march] : marches) {
        if (SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march))
            continue;
        const auto setUp = [&](MinimapPointer& newPointer) {
            newPointer.pointerSelected = {this, &MinimapDiscoveryManager::GoTo};
            newPointer.UpdateIcon(HeroExtension::GetPinOrDefault(MarchExtension::GetPrimaryHero(*march)));
        };
        marchPointers.GetOrSpawn(key, *Canvases().minimapMarchPointerObjectPool, setUp);
    }
    // Moves the new pointers to their marches.
    FrameUpdate();
}

void MinimapDiscoveryManager::FrameUpdate() {
    for (const auto& [key, pointer] : marchPointers) {
        const Ref<March> march = RealmStore::Instance().userMarches.Get(key);
        if (!march)
            continue;
        const Vector3 position = MarchExtension::GetCurrentPosition(*MarchExtension::GetMarchToDisplay(march));
        pointer->worldPosition = {position.x, 0, position.z};
        Anchor(*pointer);
    }
}

void MinimapDiscoveryManager::OnCameraMoved() {
    if (userSitePointer)
        Anchor(*userSitePointer);
    for (const auto& [key, pointer] : marchPointers)
        Anchor(*pointer);
}

void MinimapDiscoveryManager::Describe(Fields<MinimapDiscoveryManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>();
}

const Registration minimapDiscoveryManager([](TypeRegistry& types) { types.Add<MinimapDiscoveryManager>(); });

} // namespace Pellory

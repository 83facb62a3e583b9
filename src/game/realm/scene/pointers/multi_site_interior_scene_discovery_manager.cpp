/*
 * Keeps pointers to the player's own marches inside one building. `StartUp` stores the building,
 * observes the characters there and makes the first pointers. After that, a change of the
 * characters adds and removes pointers, while each late update only refreshes those in
 * `marchPointers`. `Stop` ends the observation and gives the pointers back to their pool.
 */
#include "game/realm/scene/pointers/multi_site_interior_scene_discovery_manager.h"

#include "engine/canvas/canvas.h"
#include "engine/data/type_registry.h"
#include "foundation/pools/base_object_pool.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/heroes/records/hero_tier.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/pointers/interior_pointer.h"
#include "game/realm/scene/pointers/scene_discovery_manager_utils.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "runtime/fields.h"

namespace Pellory {

void MultiSiteInteriorSceneDiscoveryManager::StartUp(const Ref<MultiSite>& building,
                                                     MultiSiteInteriorAgentManager& agentManager) {
    // A second start without a stop in between would otherwise keep the pointers and observations
    // of the previous building.
    Stop();
    // `UpdateMarchPointers` dereferences both of these fields, so they are set before anything is
    // observed.
    multiSite = building;
    interiorAgentManager = &agentManager;
    if (PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance()) {
        // The pointers are part of the UI, and avoid each `UIHitbox`. So they are updated when one appears or
        // disappears.
        interiorDiscoveryCanvas->SetWorldCamera(references->uiCamera);
        observations.Observe(references->uiListObservable,
                             {this, &MultiSiteInteriorSceneDiscoveryManager::RefreshPointers});
    }
    observations.Observe(agentManager.marchAgentsObservable,
                         {this, &MultiSiteInteriorSceneDiscoveryManager::UpdateMarchPointers});
    // The area comes first, because `UpdateMarchPointers` hands this manager, and with it the
    // area, to the new pointers.
    UpdateAreaWithoutControls();
    UpdateMarchPointers();
}

void MultiSiteInteriorSceneDiscoveryManager::Stop() {
    // The observations go first, so that no notification reaches `UpdateMarchPointers` after
    // `multiSite` has become null.
    observations.Clear();
    for (const auto& [key, pointer] : std::exchange(marchPointers, {}))
        pointer->Despawn();
    multiSite = nullptr;
    interiorAgentManager = nullptr;
}

void MultiSiteInteriorSceneDiscoveryManager::OnLateUpdate() {
    // `multiSite` is null before `StartUp` and after `Stop`, so it also tells whether this manager
    // is running.
    if (multiSite)
        RefreshPointers();
}

void MultiSiteInteriorSceneDiscoveryManager::RefreshPointers() {
    // If controls on the screen have appeared or moved, this first updates the area in which the pointers can be.
    if (SceneDiscoveryManagerUtils::DetectControlChanges())
        UpdateAreaWithoutControls();
    // A march that is missing from the store is skipped. Its pointer stays until
    // `UpdateMarchPointers` removes it.
    for (const auto& [key, pointer] : marchPointers) {
        if (const Ref<March> march = RealmStore::Instance().marches.Get(key))
            ShowMarch(*pointer, march);
    }
}

void MultiSiteInteriorSceneDiscoveryManager::UpdateMarchPointers() {
    auto ownMarches = MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(multiSite->xyCoordinate);
    // A march without a world position is dropped as well, because a pointer to it would have no
    // target.
    ownMarches.RemoveWhere([&](RealmKey key, const Ref<March>& march) {
        return !march->OwnedByMe() || !interiorAgentManager->GetWorldPositionOfMarch(key);
    });
    // For example, if there are pointers to A and B, and the marches are now B and C, then A's
    // pointer is despawned here, B's stays, and C gets one in the loop below.
    marchPointers.RemoveWhere([&](RealmKey key, const Handle<InteriorPointer>& pointer) {
        if (ownMarches.Contains(key))
            return false;
        pointer->Despawn();
        return true;
    });
    for (const auto& [key, march] : ownMarches) {
        if (marchPointers.Contains(key))
            continue;
        // If the pool returns nothing, the march gets no entry, so the next update tries again.
        if (const Handle<InteriorPointer> pointer = interiorPointerObjectPool->Spawn<InteriorPointer>()) {
            marchPointers.Set(key, pointer);
            ShowMarch(*pointer, march);
        }
    }
}

void MultiSiteInteriorSceneDiscoveryManager::ShowMarch(InteriorPointer& pointer, const Ref<March>& march) {
    const auto overlayIcon = overlayIconConfig->GetMarchOverlayIconReference(*march);
    const Ref<HeroTier> tier = march->PrimaryHeroTier();
    // A march without a hero tier gets no picture address. The other fields keep their defaults,
    // so no distance is shown and the delay before hiding is 0.
    pointer.UpdatePointer(march, *this,
                          {.pointerIconAddress = tier ? std::optional(tier->avatarAsset) : std::nullopt,
                           .overlayIconAddress = overlayIcon ? std::optional(overlayIcon->address) : std::nullopt});
}

void MultiSiteInteriorSceneDiscoveryManager::UpdateAreaWithoutControls() {
    SceneDiscoveryManagerUtils::UpdateUiPolygonForDiscovery(uiPoly, padding, *interiorDiscoveryCanvas,
                                                            *interiorPointerObjectPool);
}

void MultiSiteInteriorSceneDiscoveryManager::Describe(Fields<MultiSiteInteriorSceneDiscoveryManager>& fields) {
    using Self = MultiSiteInteriorSceneDiscoveryManager;
    fields.Add("overlayIcons", &Self::overlayIconConfig)
        .Add("padding", &Self::padding)
        .Add("canvas", &Self::interiorDiscoveryCanvas)
        .Add("pointers", &Self::interiorPointerObjectPool)
        .Add("perspectiveCurve", &Self::perspectiveCurve);
}

const Registration multiSiteInteriorSceneDiscoveryManager([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorSceneDiscoveryManager>();
});

} // namespace Pellory

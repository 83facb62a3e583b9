/*
 * Loads the interior template for a building type, places a copy of it under `interiorParent`, and
 * passes the steps of showing and hiding the scene on to that copy. Preloading and
 * `PrepBeforePresent` share `LoadInteriorTemplate`, so entering a preloaded building reuses its
 * load. Loads may end in a different order than they were requested, so `OnTemplateLoadComplete`
 * compares each result with `templateAddress`, the latest request. `CleanupAfterDismiss` resets
 * this state for the next building.
 */
#include "game/realm/scene/interior/multi_site_interior_scene_controller.h"

#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/scene/interior/multi_site_interior_config.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {

bool MultiSiteInteriorSceneController::ShouldReloadScene(const ListRef& args) {
    const int requestedType = args.Get(0).As<int>();
    const auto requestedSite = args.Get(1).AsOrDefault<Ref<MultiSite>>();
    // After `CleanupAfterDismiss`, `interiorType` is empty and so differs from every requested
    // type. A different zone alone doesn't cause a reload.
    return interiorType != requestedType || !requestedSite || !IsShowingMultiSite(requestedSite->xyCoordinate);
}

Ref<IOperationHandle> MultiSiteInteriorSceneController::PrepBeforePresent(const ListRef& args) {
    interiorType = args.Get(0).As<int>();
    multiSite = args.Get(1).AsOrDefault<Ref<MultiSite>>();
    zone = args.Get(2).AsOrDefault<int>();
    LoadInteriorTemplate(*interiorType);
    // If a preload has already requested this address, this is the handle of that load.
    return currentTemplateLoad;
}

void MultiSiteInteriorSceneController::OnWillPresent() {
    interiorParent->SetActive(true);
    // `OnPrepShow` replaces the normal HUD. Without an interior, this HUD stays, so that the player can leave.
    if (!interior || !multiSite)
        return;
    interior->Setup(*interiorType, multiSite, zone);
    interior->OnPrepShow();
}

void MultiSiteInteriorSceneController::OnDidPresent() {
    if (interior && multiSite)
        interior->OnShow();
}

void MultiSiteInteriorSceneController::OnDidDismiss() {
    // The interior is told before its parent is deactivated below.
    if (interior && multiSite)
        interior->OnHide();
    interiorParent->SetActive(false);
}

Ref<IOperationHandle> MultiSiteInteriorSceneController::CleanupAfterDismiss() {
    DestroyCurrentLoadedInteriorAndTemplate();
    // Must come after the call above, which uses the address as a key. If the address stayed, the
    // next request for the same interior type would return early in `LoadInteriorTemplate`, with
    // no interior.
    templateAddress.clear();
    interiorType.reset();
    multiSite = nullptr;
    return nullptr;
}

void MultiSiteInteriorSceneController::OnCancelPreload() {
    // `PrepBeforePresent` sets `multiSite` and `CleanupAfterDismiss` clears it, so a preload alone
    // leaves it null.
    const bool isSceneRunning = multiSite != nullptr;
    if (isSceneRunning)
        return Logging::LogError("Cannot cancel interior preload while the scene is running");
    DestroyCurrentLoadedInteriorAndTemplate();
    // A load that is still running isn't stopped. With the address cleared, its result no longer
    // matches and is released on arrival.
    templateAddress.clear();
}

bool MultiSiteInteriorSceneController::IsShowingMultiSite(RealmCoordinate xy) const {
    return multiSite && multiSite->xyCoordinate == xy;
}

void MultiSiteInteriorSceneController::LoadInteriorTemplate(int newInteriorType) {
    // Hides the interior until `OnWillPresent`.
    interiorParent->SetActive(false);
    const std::string address =
        SceneTransitionController::Instance().multiSiteInteriorConfig->GetTemplateAddressForInteriorType(
            newInteriorType);
    if (address == templateAddress)
        return;
    // Runs before `templateAddress` changes, because it removes the load entry of the old address.
    // If the old template is still loading, its entry stays, so that a return to that address can
    // find it.
    if (!templateAddress.empty() && interior)
        DestroyCurrentLoadedInteriorAndTemplate();
    templateAddress = address;
    currentTemplateLoad = templateLoadsByAddress.Get(address);
    // If another template was requested in the meantime, the first load of this one may still be running. Loads that
    // have ended have been removed, at the latest by the call above.
    const bool isStillLoading = currentTemplateLoad != nullptr;
    if (isStillLoading)
        return;
    const auto onLoaded = [this, address](const Ref<MultiSiteInteriorController>& loaded) {
        OnTemplateLoadComplete(address, loaded);
    };
    currentTemplateLoad = New<OperationHandle>([this, address, onLoaded] {
        return AssetManager::LoadPrefab<MultiSiteInteriorController>(address, {this, onLoaded});
    });
    templateLoadsByAddress.Set(address, currentTemplateLoad);
}

void MultiSiteInteriorSceneController::OnTemplateLoadComplete(const std::string& loadedAddress,
                                                              const Ref<MultiSiteInteriorController>& newTemplate) {
    // While the template was loading, another one may have been requested.
    const bool isNeeded = !IsDestroyed() && !interior && loadedAddress == templateAddress;
    // For example, if A and then B are requested, A's result is released here when it arrives. If
    // A is requested again before that, its first load is reused and its result is kept.
    if (!newTemplate || !isNeeded) {
        if (newTemplate)
            AssetManager::Release(Ref<SceneNode>(&newTemplate->Node()));
        templateLoadsByAddress.Remove(loadedAddress);
        return;
    }
    loadedTemplate = newTemplate;
    interior = Instantiate(*loadedTemplate, interiorParent);
}

void MultiSiteInteriorSceneController::DestroyCurrentLoadedInteriorAndTemplate() {
    // The copy is destroyed before the template from which it was made is released.
    if (interior)
        interior->Node().Destroy();
    interior = nullptr;
    if (const Ref<MultiSiteInteriorController> asset = std::exchange(loadedTemplate, nullptr))
        AssetManager::Release(Ref<SceneNode>(&asset->Node()));
    // Without this entry, `LoadInteriorTemplate` loads the template again.
    templateLoadsByAddress.Remove(templateAddress);
}

void MultiSiteInteriorSceneController::Describe(Fields<MultiSiteInteriorSceneController>& fields) {
    fields.Add("templateMount", &MultiSiteInteriorSceneController::interiorParent);
}

const Registration multiSiteInteriorSceneController([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorSceneController>();
});

} // namespace Pellory

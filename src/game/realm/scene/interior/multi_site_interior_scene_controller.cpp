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
    const auto requestedSite = args.Get(1).AsOr<Ref<MultiSite>>();
    return interiorType != requestedType || !requestedSite || !IsShowingMultiSite(requestedSite->xyCoordinate);
}

Ref<IOperationHandle> MultiSiteInteriorSceneController::PrepBeforePresent(const ListRef& args) {
    interiorType = args.Get(0).As<int>();
    multiSite = args.Get(1).AsOr<Ref<MultiSite>>();
    zone = args.Get(2).AsOr<int>();
    LoadInteriorTemplate(*interiorType);
    return currTemplateHandle;
}

void MultiSiteInteriorSceneController::OnWillPresent() {
    templateMountTransform->SetActive(true);
    // If the interior couldn't be loaded, the normal HUD stays visible, so that the player can leave.
    if (!loadedInterior || !multiSite)
        return;
    loadedInterior->Setup(*interiorType, multiSite, zone);
    loadedInterior->OnPrepShow();
}

void MultiSiteInteriorSceneController::OnDidPresent() {
    if (loadedInterior && multiSite)
        loadedInterior->OnShow();
}

void MultiSiteInteriorSceneController::OnDidDismiss() {
    if (loadedInterior && multiSite)
        loadedInterior->OnHide();
    templateMountTransform->SetActive(false);
}

Ref<IOperationHandle> MultiSiteInteriorSceneController::CleanupAfterDismiss() {
    DestroyCurrentLoadedInteriorAndTemplate();
    templateAddress.clear();
    interiorType.reset();
    multiSite = nullptr;
    return nullptr;
}

void MultiSiteInteriorSceneController::OnCancelPreload() {
    const bool isSceneRunning = multiSite != nullptr;
    if (isSceneRunning)
        return Logging::LogError("Cannot cancel interior preload while the scene is running");
    DestroyCurrentLoadedInteriorAndTemplate();
    templateAddress.clear();
}

bool MultiSiteInteriorSceneController::IsShowingMultiSite(RealmCoordinate xy) const {
    return multiSite && multiSite->xyCoordinate == xy;
}

void MultiSiteInteriorSceneController::LoadInteriorTemplate(int newInteriorType) {
    // Hides the interior until `OnWillPresent`.
    templateMountTransform->SetActive(false);
    const std::string address =
        SceneTransitionController::Instance().multiSiteInteriorConfig->GetTemplateAddressForInteriorType(
            newInteriorType);
    if (address == templateAddress)
        return;
    if (!templateAddress.empty() && loadedInterior)
        DestroyCurrentLoadedInteriorAndTemplate();
    templateAddress = address;
    currTemplateHandle = templateHandlesByAddress.Get(address);
    const bool isStillLoading = currTemplateHandle != nullptr;
    if (isStillLoading)
        return;
    const auto onLoaded = [this, address](const Ref<MultiSiteInteriorController>& loaded) {
        OnTemplateLoadComplete(address, loaded);
    };
    // The handle starts the request immediately.
    currTemplateHandle = New<OperationHandle>([this, address, onLoaded] {
        return AssetManager::LoadPrefab<MultiSiteInteriorController>(address, {this, onLoaded});
    });
    templateHandlesByAddress.Set(address, currTemplateHandle);
}

void MultiSiteInteriorSceneController::OnTemplateLoadComplete(const std::string& loadedAddress,
                                                              const Ref<MultiSiteInteriorController>& loaded) {
    // While the template was loading, another one may have been requested.
    const bool isNeeded = !IsDestroyed() && !loadedInterior && loadedAddress == templateAddress;
    if (!loaded || !isNeeded) {
        if (loaded)
            AssetManager::Release(Ref<SceneNode>(&loaded->Node()));
        templateHandlesByAddress.Remove(loadedAddress);
        return;
    }
    loadedTemplate = loaded;
    loadedInterior = Instantiate(*loadedTemplate, templateMountTransform);
}

void MultiSiteInteriorSceneController::DestroyCurrentLoadedInteriorAndTemplate() {
    if (loadedInterior)
        loadedInterior->Node().Destroy();
    loadedInterior = nullptr;
    if (const Ref<MultiSiteInteriorController> asset = std::exchange(loadedTemplate, nullptr))
        AssetManager::Release(Ref<SceneNode>(&asset->Node()));
    templateHandlesByAddress.Remove(templateAddress);
}

void MultiSiteInteriorSceneController::Describe(Fields<MultiSiteInteriorSceneController>& fields) {
    fields.Add("templateMount", &MultiSiteInteriorSceneController::templateMountTransform);
}

const Registration multiSiteInteriorSceneController([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorSceneController>();
});

} // namespace Pellory

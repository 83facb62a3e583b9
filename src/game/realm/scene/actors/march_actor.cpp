#include "game/realm/scene/actors/march_actor.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/render/line_renderer.h"
#include "engine/text/text.h"
#include "game/core/stores/time_sync_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/marches/march_utility.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/site_config.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void MarchActor::SetupMarch(const Ref<March>& newMarch) {
    march = newMarch;
    marchKey = march->Key();
    marchArrived = false;
    if (label)
        label->SetText(march->DisplayName());
    Node().SetPosition(MarchExtension::GetCurrentPosition(*march));
    observations.ObserveKey(RealmStore::Instance().marches, marchKey, {this, &MarchActor::OnMarchUpdate});

    widgetData["is_my_march"] = march->OwnedByMe();
    // A pin is a small picture of a hero.
    widgetData["razeze_half_address"] = HeroExtension::GetPinOrDefault(MarchExtension::GetPrimaryHero(*march));
    SetDirty();
}

void MarchActor::DespawnMarch() {
    StopPopulating();
    std::exchange(releaseCamera, nullptr).InvokeIfSet();
    Node().Destroy();
}

void MarchActor::OnMarchUpdate(const Ref<March>&, const Ref<March>& newValue) {
    march = newValue;
}

void MarchActor::OnUpdate() {
    if (!march)
        return;
    // A march that has left with a rally is where the leader's march is.
    const Ref<March> displayedMarch = MarchExtension::GetMarchToDisplay(march);
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    if (now < static_cast<double>(displayedMarch->destinationTime))
        Walk(*displayedMarch);
    else
        UpdateAfterArrival();
    UpdateNamePlateVisibility();
}

void MarchActor::UpdateNamePlateVisibility() {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    const RealmCoordinate tile =
        RealmUtility::RealmPositionToRealmCoordinate(Node().LocalPosition(), /*clampToZero=*/false);
    const bool isInView = !scene || tile.IsInFrustumRange(scene->GetCameraController().FrustumRange());
    // Hides the name plate of a march that hasn't set out yet, for example because it leads a rally. The site where the
    // march stands has a name plate of its own.
    const bool isShown = isInView && march->StartedMarching();
    if (plate && plate->IsActiveSelf() != isShown)
        plate->SetActive(isShown);
}

void MarchActor::Walk(const March& displayedMarch) {
    // If the march had arrived before, it now has another destination.
    if (marchArrived) {
        marchArrived = false;
        EnableTrails(true);
        buildingUiOpened = false;
    }
    const Vector3 actorPosition = Node().LocalPosition();
    const Vector3 marchPosition = MarchExtension::GetCurrentPosition(displayedMarch);
    // If the actor is too far away from the march, it jumps there. The threshold is in seconds of walking.
    const float walkableDistance =
        displayedMarch.speed * RealmUtility::TILE_SIZE * MARCH_SMOOTH_INTERPOLATION_THRESHOLD;
    if (Vector3::Distance(actorPosition, marchPosition) > walkableDistance) {
        Node().SetLocalPosition(marchPosition);
    } else {
        const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
        Node().SetLocalPosition(MarchExtension::GetSmoothPosition(displayedMarch, now, actorPosition));
    }

    const Vector3 trailOffset = Vector3::Up() * distanceOffGround;
    const Vector3 trailMiddle = Node().LocalPosition() + trailOffset;
    marchTrail->SetPositions({displayedMarch.SourcePosition() + trailOffset, trailMiddle});
    marchTrailToGo->SetPositions({displayedMarch.DestinationPosition() + trailOffset, trailMiddle});
}

void MarchActor::UpdateAfterArrival() {
    if (!marchArrived) {
        marchArrived = true;
        EnableTrails(false);
    }
    // `releaseCamera` is only set while the camera is focused on this march. If the player has opened a screen in the
    // meantime, the list of the building's sites must not cover it.
    if (releaseCamera && !buildingUiOpened && !ViewManager::Instance().HasBlockingViews()) {
        buildingUiOpened = true;
        // This moves the camera to the march's destination. It can also open the building there.
        MarchUtility::GoToMarchInRealm(march, siteConfig, releaseCamera);
    }
}

void MarchActor::EnableTrails(bool enabled) {
    marchTrail->SetEnabled(enabled);
    marchTrailToGo->SetEnabled(enabled);
}

void MarchActor::OnWillGainCameraFocus(const Handle<Camera>&, const Callback<>& releaseFocusHandler) {
    releaseCamera = releaseFocusHandler;
    if (march)
        MarchUtility::GoToMarchInRealm(march, siteConfig, releaseFocusHandler);
}

void MarchActor::OnDidLoseCameraFocus(const Handle<Camera>&, const Callback<>&) {
    std::exchange(releaseCamera, nullptr).InvokeIfSet();
}

void MarchActor::Describe(Fields<MarchActor>& fields) {
    fields.Inherit<AbstractWidgetPopulator>()
        .Add("siteConfig", &MarchActor::siteConfig)
        .Add("label", &MarchActor::label)
        .Add("plate", &MarchActor::plate)
        .Add("trail", &MarchActor::marchTrail)
        .Add("trailToGo", &MarchActor::marchTrailToGo)
        .Add("distanceOffGround", &MarchActor::distanceOffGround);
}

const Registration marchActor([](TypeRegistry& types) {
    types.Add<MarchActor>()
        .Method("OnWillGainCameraFocus", &MarchActor::OnWillGainCameraFocus)
        .Method("OnDidLoseCameraFocus", &MarchActor::OnDidLoseCameraFocus);
});

} // namespace Pellory

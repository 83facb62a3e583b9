/*
 * Provides the steps that tests in the city share: finding sites, getting to them, tapping them
 * and sending heroes. Sites and marches are looked up in the client's own `RealmStore`, so a test
 * sees what the client has received and not what the server holds. `EnterCity` and `TapInCity`
 * both rely on `AwaitCity` before they return or tap.
 */
#include "tests/launch/city_fixture.h"

#include "engine/camera/camera.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/format.h"
#include "tests/game/harness/outcome.h"

namespace Pellory {

// Returns the first match in the order of the store, so a test can't choose among several.
// `definition` is compared with the site's `level`.
Ref<Site> CityLaunchTest::FindSite(SiteType type, int definition) {
    for (const auto& [key, site] : RealmStore::Instance().sites) {
        if (site->GetSiteType() == type && site->level == definition && site->z == 0)
            return site;
    }
    return nullptr;
}

Ref<Site> CityLaunchTest::FindHomeOf(int userId) {
    return RealmStore::Instance().sites.Get({SiteType::USER_CITY, userId});
}

void CityLaunchTest::EnterCity() {
    player.Tap("City");
    AwaitCity();
}

void CityLaunchTest::AwaitCity() {
    // The controller can be missing while scenes change, so it is checked before it is asked
    // anything.
    Await([] {
        const Handle<RealmSceneController> city = RealmSceneController::Current();
        return SceneTransitionController::IsRealmSceneRunning() && city && !city->isLoading &&
               !city->GetCameraController().IsAnimating();
    });
    Play(1);
}

void CityLaunchTest::TapInCity(const Site& site) {
    if (!RealmSceneController::Current())
        EnterCity();
    // The camera must stand still before the tile is turned into a screen point, because the point
    // holds just for the camera's present position.
    RealmService::GoToRealmLocation(site.x, site.y);
    AwaitCity();
    const Camera& camera = *RealmSceneController::Current()->GetCameraController().cameraComponent;
    player.input.Tap(camera.WorldToScreenPoint(RealmUtility::GetTileCenterPosition(site.Coordinate())).XY());
}

void CityLaunchTest::SendTo(const Site& rival) {
    const auto order = New<Outcome<Ref<UserMarchPacket>>>();
    WorldService::SendUserReusableMarch({1},
                                        {.targetType = rival.objectType,
                                         .targetId = rival.objectId,
                                         .targetX = rival.x,
                                         .targetY = rival.y,
                                         .targetZ = rival.z,
                                         .intent = Intent::SOLO_PVE},
                                        {}, order->Success(), order->Failure());
    // Waits for a count of exactly one, so everybody must be home before the call. With a march
    // already under way, the wait could end before the new one exists.
    Await([] { return RealmStore::Instance().userMarches.Count() == 1; });
    EXPECT_TRUE(order->failures.empty());
}

DictionaryRef CityLaunchTest::MarchTo(const Site& site, Intent intent, int heroType) {
    // The heroes are passed as text and not as a list: hero type 1 becomes "[1]".
    return {{"target_type", site.objectType},
            {"target_id", site.objectId},
            {"target_x", site.x},
            {"target_y", site.y},
            {"target_z", site.z},
            {"intent", intent},
            {"heroes", Format("[{0}]", heroType)}};
}

bool CityLaunchTest::IsEverybodyHome() {
    return RealmStore::Instance().userMarches.IsEmpty();
}

} // namespace Pellory

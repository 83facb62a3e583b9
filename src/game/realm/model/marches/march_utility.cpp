#include "game/realm/model/marches/march_utility.h"

#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"

namespace Pellory {
namespace {

Ref<MultiSite> BuildingOfSeveralFloors(const March& march) {
    const Ref<MultiSite> building = RealmService::GetSiteAt(MarchExtension::GetDestinationCoordinate(march));
    return building && building->sitesByZCoordinate.Count() >= 2 ? building : nullptr;
}

} // namespace

void MarchUtility::GoToMarch(const Ref<March>& march, const Ref<SiteConfig>& siteConfig) {
    const Handle<IRealmScene> scene = IRealmScene::current;
    // `FocusOnRealmObject` may also enter the building, after the camera has moved there.
    if (IRealmScene::IsShowingRealm())
        scene->FocusOnRealmObject(march);
    else if (MarchExtension::IsWithinBuilding(*march) && BuildingOfSeveralFloors(*march))
        GoToMarchInBuilding(march, siteConfig);
    else if (scene)
        scene->TransitionToRealm([=] { scene->FocusOnRealmObject(march); });
}

void MarchUtility::GoToMarchInRealm(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                    const Callback<>& onSiteListDismissed) {
    if (!IRealmScene::current)
        return;
    // This only follows the player's own marches into a building. Some buildings show a list of their sites instead.
    // `siteConfig` names the view for this list, and `onSiteListDismissed` runs when it is dismissed.
    IRealmScene::current->GoToRealmLocation(MarchExtension::GetDestinationCoordinate(*march), [=] {
        if (march->OwnedByMe() && MarchExtension::IsWithinBuilding(*march))
            GoToMarchInBuilding(march, siteConfig, onSiteListDismissed);
    });
}

void MarchUtility::GoToMarchInBuilding(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                       const Callback<>& onSiteListDismissed) {
    const Handle<IRealmScene> scene = IRealmScene::current;
    const Ref<MultiSite> building = BuildingOfSeveralFloors(*march);
    if (!scene || !building)
        return;
    // A building without an interior scene only opens a list of its sites. `siteConfig` names the view for this list.
    scene->FetchInteriorTypeAndZone(building->xyCoordinate, [=](int interiorType, int zone) {
        scene->EnterMultiSite(interiorType, building, zone, siteConfig, onSiteListDismissed,
                              /*onEnter=*/[=] { scene->TrackMarch(march); });
    });
}

} // namespace Pellory

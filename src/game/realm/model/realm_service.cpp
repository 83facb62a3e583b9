#include "game/realm/model/realm_service.h"

#include "foundation/logging/logging.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/format.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

RealmStore& Store() {
    return RealmStore::Instance();
}

void LogKeys(const std::vector<RealmKey>& keys) {
    std::string line = Format("size = {0}   ", keys.size());
    for (const RealmKey key : keys)
        line += key.ToString() + "   ";
    Logging::LogError(line);
}

} // namespace

RealmService::Activities RealmService::GetOngoingActivities(bool checkActivityObject, bool mine,
                                                            const HashSet<ActivityType>& filter,
                                                            std::optional<RealmKey> siteKey) {
    Activities found = siteKey ? ObjectsUnder(Store().activitiesBySite, *siteKey)
                               : (mine ? Store().userActivities : Store().activities).Values();
    std::erase_if(found, [&](const Ref<Activity>& activity) {
        return (!filter.IsEmpty() && !filter.Contains(activity->GetActivityType())) || !activity->IsOngoing() ||
               (mine && !activity->OwnedByMe()) || (checkActivityObject && activity->IsActivityObjectEnded());
    });
    return found;
}

RealmService::Activities RealmService::GetOngoingCombatActivities(bool checkActivityObject,
                                                                  std::optional<RealmKey> siteKey) {
    return GetOngoingActivities(checkActivityObject, false, {ActivityType::COMBAT}, siteKey);
}

RealmService::Activities RealmService::GetOngoingUserCombatActivities(bool checkActivityObject) {
    return GetOngoingActivities(checkActivityObject, true, {ActivityType::COMBAT});
}

RealmService::Activities RealmService::GetOngoingUserGatheringActivities(bool checkActivityObject) {
    return GetOngoingActivities(checkActivityObject, true, {ActivityType::RESOURCE_GATHERING});
}

RealmService::Activities RealmService::GetOngoingUserCapturingActivities(bool checkActivityObject) {
    return GetOngoingActivities(checkActivityObject, true, {ActivityType::WONDER_CAPTURING});
}

Ref<Activity> RealmService::GetOngoingActivity(RealmKey siteKey, bool checkActivityObject,
                                               const HashSet<ActivityType>& filter) {
    const Activities ongoing = GetOngoingActivities(checkActivityObject, false, filter, siteKey);
    return ongoing.empty() ? nullptr : ongoing.front();
}

Ref<Activity> RealmService::GetOngoingCombatActivity(RealmKey siteKey, bool checkActivityObject) {
    return GetOngoingActivity(siteKey, checkActivityObject, {ActivityType::COMBAT});
}

Ref<Activity> RealmService::GetOngoingGatheringActivity(RealmKey siteKey, bool checkActivityObject) {
    return GetOngoingActivity(siteKey, checkActivityObject, {ActivityType::RESOURCE_GATHERING});
}

Ref<Activity> RealmService::GetOngoingWonderCaptureActivity(RealmKey siteKey, bool checkActivityObject) {
    return GetOngoingActivity(siteKey, checkActivityObject, {ActivityType::WONDER_CAPTURING});
}

Ref<Activity> RealmService::GetCombatInvolvingMarchAtDestination(const March& march) {
    if (!march.DestinationSite())
        return nullptr;
    Ref<Activity> last;
    for (const Ref<Activity>& combat : GetOngoingCombatActivities(false, march.DestinationSiteKey())) {
        if (ActivityExtension::InvolvesMarch(*combat, march))
            last = combat;
    }
    return last;
}

bool RealmService::IsShieldPrevented() {
    const Ref<UserCity> city = Store().GetUserCity();
    return city && !city->ShieldPreventionExpired();
}

Ref<MultiSite> RealmService::GetSiteAt(RealmCoordinate coordinate) {
    return Store().sitesByCoordinateMap.Get(coordinate);
}

Ref<Site> RealmService::GetSiteAt(int x, int y, int z) {
    const Ref<MultiSite> multiSite = GetSiteAt(x, y);
    return multiSite ? multiSite->sitesByZCoordinate.Get(z) : nullptr;
}

std::vector<RealmCoordinate> RealmService::GetCoordsInRange(const RealmRange& range) {
    const Vector2 origin = range.BottomLeft().GetQuadTreePosition();
    return Store().sitesByCoordinate.RetrieveObjectsInArea({origin.x, origin.y, range.Width(), range.Height()});
}

std::vector<int> RealmService::GetSortedZsForMultiSite(const MultiSite& multiSite) {
    std::vector<int> floors = multiSite.sitesByZCoordinate.Keys();
    SortBy(floors, [&](int z) {
        const bool isInstanced = IsZInstancedSite(z);
        return std::pair(isInstanced, isInstanced ? multiSite.sitesByZCoordinate.At(z)->stateExpiryTime : z);
    });
    return floors;
}

bool RealmService::IsZInvisibleInstancedSite(RealmCoordinate xy, int z) {
    return IsZInstancedSite(z) && !GetSiteAt(xy.x, xy.y, z);
}

Ref<Bookmark> RealmService::GetBookmarkAt(int x, int y) {
    Ref<Bookmark> last;
    for (const auto& [id, bookmark] : Store().bookmarks) {
        if (bookmark->x == x && bookmark->y == y)
            last = bookmark;
    }
    return last;
}

int RealmService::GetBookmarkSlotsRemaining() {
    return ConfigStore::Limit(&GameConfig::maxBookmarkSlots) - Store().bookmarks.Count();
}

HashSet<RealmKey> RealmService::GetMySiteKeys() {
    return HashSet<RealmKey>(Store().userSites.Keys());
}

HashSet<RealmKey> RealmService::GetOurSiteKeys() {
    HashSet<RealmKey> keys = GetMySiteKeys();
    keys.AddAll(Store().clanSites.Keys());
    return keys;
}

bool RealmService::ShouldPollRealm() {
    return !IRealmScene::IsShowingRealm() ||
           IRealmScene::current->IsCameraFollowingOrStoppingWithin(2 * RealmUtility::TILE_SIZE);
}

HashSet<int> RealmService::GetRelevantSegmentIds(bool alwaysIncludeUserCity) {
    const Ref<World> world = Store().CurrentWorld();
    if (!world)
        return {};
    HashSet<int> ids;
    const auto addRange = [&](const RealmRange& range) {
        if (range.IsValid())
            ids.AddAll(world->GetSegmentIds(range.left, range.bottom, range.right, range.top));
    };

    const bool isShown = IRealmScene::IsShowingRealm();
    if (isShown)
        addRange(IRealmScene::current->GetPollRange());
    if (const Ref<MultiSite> interior = IRealmScene::current ? IRealmScene::current->ActiveInterior() : nullptr)
        ids.Add(world->GetSegmentId(interior->xyCoordinate.x, interior->xyCoordinate.y, true));
    if (const Ref<Site> city = Store().UserCitySite(); city && (!isShown || alwaysIncludeUserCity)) {
        const int reach = world->segmentSize / 2 - 1;
        addRange(RealmRange::Extend({city->x, city->x, city->y, city->y}, reach, reach, reach, reach));
    }
    for (const auto& [key, march] : Store().userMarches)
        ids.Add(world->GetSegmentId(march->destinationX, march->destinationY, true));
    return ids;
}

HashSet<int> RealmService::GetWonderSiteSegments() {
    HashSet<int> ids;
    if (const Ref<World> world = Store().CurrentWorld()) {
        for (const auto& [key, site] : Store().wonderSites)
            ids.Add(world->GetSegmentId(site->x, site->y, true));
    }
    return ids;
}

void RealmService::LogActivities() {
    LogKeys(Store().activities.Keys());
}

void RealmService::LogSites() {
    LogKeys(Store().sites.Keys());
}

void RealmService::LogMarches() {
    LogKeys(Store().marches.Keys());
}

} // namespace Pellory

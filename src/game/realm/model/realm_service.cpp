/*
 * Looks up activities, sites, bookmarks and map segments in `RealmStore`, and decides which parts
 * of the map to poll. The activity queries all narrow down to `GetOngoingActivities`, which picks
 * the smallest fitting collection and filters a copy of it. Site lookups go from the tile to the
 * building and then to the floor. The polling functions also depend on `IRealmScene`, because what
 * the player sees determines which segments matter. The functions hold no state of their own.
 */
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

// Writes the count before the keys, so an empty collection still logs a line with "size = 0".
void LogKeysForDebugging(const std::vector<RealmKey>& keys) {
    std::string line = Format("size = {0}   ", keys.size());
    for (const RealmKey key : keys)
        line += key.ToString() + "   ";
    Logging::LogError(line);
}

} // namespace

RealmService::Activities RealmService::GetOngoingActivities(bool excludeEndedEarly, bool mine,
                                                            const HashSet<ActivityType>& filter,
                                                            std::optional<RealmKey> siteKey) {
    // `siteKey` takes precedence over `mine` here. The site's activities can belong to anybody, so
    // the owner is checked again below.
    Activities activities = siteKey ? ObjectsUnder(Store().activitiesBySite, *siteKey)
                            : mine  ? Store().userActivities.Values()
                                    : Store().activities.Values();
    // This removes entries from a local list, so the store keeps its activities.
    std::erase_if(activities, [&](const Ref<Activity>& activity) {
        const bool hasWantedType = filter.IsEmpty() || filter.Contains(activity->GetActivityType());
        const bool hasWantedOwner = !mine || activity->OwnedByMe();
        // `IsOngoing` only compares the times, but the server can also end an activity early.
        const bool isExcludedAsEnded = excludeEndedEarly && activity->IsActivityObjectEnded();
        return !hasWantedType || !hasWantedOwner || !activity->IsOngoing() || isExcludedAsEnded;
    });
    return activities;
}

RealmService::Activities RealmService::GetOngoingCombatActivities(bool excludeEndedEarly,
                                                                  std::optional<RealmKey> siteKey) {
    // Without a `siteKey`, this covers all activities in the store, whoever owns them.
    return GetOngoingActivities(excludeEndedEarly, /*mine=*/false, {ActivityType::COMBAT}, siteKey);
}

RealmService::Activities RealmService::GetOngoingUserCombatActivities(bool excludeEndedEarly) {
    return GetOngoingActivities(excludeEndedEarly, /*mine=*/true, {ActivityType::COMBAT});
}

RealmService::Activities RealmService::GetOngoingUserGatheringActivities(bool excludeEndedEarly) {
    return GetOngoingActivities(excludeEndedEarly, /*mine=*/true, {ActivityType::RESOURCE_GATHERING});
}

RealmService::Activities RealmService::GetOngoingUserCapturingActivities(bool excludeEndedEarly) {
    return GetOngoingActivities(excludeEndedEarly, /*mine=*/true, {ActivityType::WONDER_CAPTURING});
}

Ref<Activity> RealmService::GetOngoingActivity(RealmKey siteKey, bool excludeEndedEarly,
                                               const HashSet<ActivityType>& filter) {
    const Activities ongoing = GetOngoingActivities(excludeEndedEarly, /*mine=*/false, filter, siteKey);
    // The list isn't sorted by time, so with several matches this is simply the first one in the
    // order of the index.
    return ongoing.empty() ? nullptr : ongoing.front();
}

Ref<Activity> RealmService::GetOngoingCombatActivity(RealmKey siteKey, bool excludeEndedEarly) {
    return GetOngoingActivity(siteKey, excludeEndedEarly, {ActivityType::COMBAT});
}

Ref<Activity> RealmService::GetOngoingGatheringActivity(RealmKey siteKey, bool excludeEndedEarly) {
    return GetOngoingActivity(siteKey, excludeEndedEarly, {ActivityType::RESOURCE_GATHERING});
}

Ref<Activity> RealmService::GetOngoingWonderCaptureActivity(RealmKey siteKey, bool excludeEndedEarly) {
    return GetOngoingActivity(siteKey, excludeEndedEarly, {ActivityType::WONDER_CAPTURING});
}

Ref<Activity> RealmService::GetCombatInvolvingMarchAtDestination(const March& march) {
    if (!march.DestinationSite())
        return nullptr;
    // The activities are in the order in which they were added to the store. A fight that the server has ended early
    // still counts until its planned end.
    Ref<Activity> latestCombat;
    for (const Ref<Activity>& combat :
         GetOngoingCombatActivities(/*excludeEndedEarly=*/false, march.DestinationSiteKey())) {
        // There is no early exit, because a later match replaces an earlier one.
        if (ActivityExtension::InvolvesMarch(*combat, march))
            latestCombat = combat;
    }
    return latestCombat;
}

bool RealmService::IsShieldPrevented() {
    const Ref<UserCity> city = Store().GetUserCity();
    // Until the store has the player's city, the answer is false.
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
    // The quad tree searches by position, so the range's corner is converted from a tile first.
    const Vector2 origin = range.BottomLeft().GetQuadTreePosition();
    return Store().sitesByCoordinate.RetrieveObjectsInArea({origin.x, origin.y, range.Width(), range.Height()});
}

std::vector<int> RealmService::GetSortedZsForMultiSite(const MultiSite& multiSite) {
    std::vector<int> floors = multiSite.sitesByZCoordinate.Keys();
    // The pair puts regular floors first, since `false` sorts before `true`. Within each group,
    // the second value decides. Floors 2, 1000001 (expiring at 90), 0 and 1000005 (expiring at 50)
    // get the keys (false, 2), (true, 90), (false, 0) and (true, 50), which gives the order 0, 2,
    // 1000005, 1000001.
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
    // The server allows several bookmarks on a tile. The latest one comes last.
    Ref<Bookmark> latest;
    for (const auto& [id, bookmark] : Store().bookmarks) {
        if (bookmark->x == x && bookmark->y == y)
            latest = bookmark;
    }
    return latest;
}

int RealmService::GetBookmarkSlotsRemaining() {
    // With a limit of 20 and 23 bookmarks, this gives -3, so test for values of 0 or less rather
    // than for 0 alone.
    return ConfigStore::Limit(&GameConfig::maxBookmarkSlots) - Store().bookmarks.Count();
}

HashSet<RealmKey> RealmService::GetMySiteKeys() {
    return HashSet<RealmKey>(Store().userSites.Keys());
}

HashSet<RealmKey> RealmService::GetOurSiteKeys() {
    // This set is a fresh copy, so adding the clan's keys doesn't change the store.
    HashSet<RealmKey> keys = GetMySiteKeys();
    keys.AddAll(Store().clanSites.Keys());
    return keys;
}

bool RealmService::ShouldPollRealm() {
    // The order matters: the camera may only be asked while the realm scene is running. Without
    // that scene, polling is always on. Otherwise the camera must be following a target or have at
    // most two tiles left to move.
    return !IRealmScene::IsShowingRealm() ||
           IRealmScene::current->IsCameraFollowingOrStoppingWithin(2 * RealmUtility::TILE_SIZE);
}

HashSet<int> RealmService::GetRelevantSegmentIds(bool alwaysIncludeUserCity) {
    const Ref<World> world = Store().CurrentWorld();
    if (!world)
        return {};
    // Several sources below can name the same segment. The set keeps each id once, so that it
    // isn't polled twice.
    HashSet<int> ids;
    const auto addSegmentsIn = [&](const RealmRange& range) {
        // The poll range can be invalid while the minimap is shown. It then adds nothing, but the
        // other sources still count.
        if (range.IsValid())
            ids.AddAll(world->GetSegmentIds(range.left, range.bottom, range.right, range.top));
    };

    const bool isMapShown = IRealmScene::IsShowingRealm();
    if (isMapShown)
        addSegmentsIn(IRealmScene::current->GetPollRange());
    // An interior can be shown without the realm scene running, so this only requires that a scene
    // object exists.
    if (const Ref<MultiSite> interior = IRealmScene::current ? IRealmScene::current->ActiveInterior() : nullptr)
        ids.Add(world->GetSegmentId(interior->xyCoordinate.x, interior->xyCoordinate.y, /*forceInRange=*/true));
    // While the map is shown, the segments on the screen are usually enough.
    if (const Ref<Site> home = Store().UserCitySite(); home && (!isMapShown || alwaysIncludeUserCity)) {
        // The area around the home is about as large as a segment.
        const int margin = world->segmentSize / 2 - 1;
        // With a segment size of 20, the margin is 9. A home at x = 50 then covers x from 41 to
        // 59, which is 19 tiles.
        addSegmentsIn(RealmRange::Extend({home->x, home->x, home->y, home->y}, margin, margin, margin, margin));
    }
    // The destinations of the player's marches are included whether or not they are on the screen.
    for (const auto& [key, march] : Store().userMarches)
        ids.Add(world->GetSegmentId(march->destinationX, march->destinationY, /*forceInRange=*/true));
    return ids;
}

// Unlike `GetRelevantSegmentIds`, this ignores the camera and the home. Wonders in the same
// segment add its id once.
HashSet<int> RealmService::GetWonderSiteSegments() {
    HashSet<int> ids;
    if (const Ref<World> world = Store().CurrentWorld()) {
        for (const auto& [key, site] : Store().wonderSites)
            ids.Add(world->GetSegmentId(site->x, site->y, /*forceInRange=*/true));
    }
    return ids;
}

void RealmService::LogActivities() {
    LogKeysForDebugging(Store().activities.Keys());
}

void RealmService::LogSites() {
    LogKeysForDebugging(Store().sites.Keys());
}

// Covers all marches in the store, not just the player's own.
void RealmService::LogMarches() {
    LogKeysForDebugging(Store().marches.Keys());
}

} // namespace Pellory

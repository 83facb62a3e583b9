#pragma once

#include "game/realm/model/multi_site.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "runtime/hash_set.h"

namespace Nuvo {
struct NavigationHint;
struct ViewLayerPair;
} // namespace Nuvo

namespace Pellory {

class RealmCameraController;
class RealmSceneController;
struct Bookmark;
struct SiteConfig;
struct WorldStatePacketWrapper;

/// Answers queries about the objects in `RealmStore`, and takes the player to them. Lists are only sorted where a
/// comment says so. An empty set of types or intents accepts everything.
class RealmService {
public:
    using Marches = std::vector<Ref<March>>;
    using Activities = std::vector<Ref<Activity>>;

    static constexpr int INSTANCED_SITE_MIN_Z = 1'000'000;
    static constexpr int INSTANCED_SITE_MAX_Z = 20'000'000;

    /// The player's idle marches, as the player last saw them in the march overlay. Marches that haven't moved since
    /// then get no badge there. The keys are object ids.
    static ObservableDictionary<int64_t, Ref<March>> acknowledgedMarchesForBadging;
    static void AcknowledgeMarchForBadge(const Ref<March>& march);
    static void UnacknowledgeMarchForBadge(int64_t marchId);

    static Marches GetMarchesToSite(RealmKey siteKey, const HashSet<MarchType>& types = {},
                                    const HashSet<Intent>& intents = {});
    static Marches GetMarchesFromSite(RealmKey siteKey, const HashSet<MarchType>& types = {});
    /// Returns the first march that is stationed at the site, or null. Ignores marches that have lost their fight
    /// there.
    static Ref<March> GetStationedMarch(RealmKey siteKey, const HashSet<MarchType>& types = {});
    static Ref<March> GetOccupyingMarch(RealmKey siteKey);
    static Marches GetMarchesWithTargetActivity(RealmKey activityKey);

    static Marches GetMyMarches();
    static Ref<March> GetUserMarchToSite(RealmKey siteKey, const HashSet<Intent>& intents = {});
    static Marches GetUserMarchesToSite(RealmKey siteKey, const HashSet<Intent>& intents = {});
    static bool UserHasMarchesToSite(RealmKey siteKey, bool includeLostMarches, bool includeScouts);
    static Ref<March> GetUserMarchWithTargetActivity(MarchType marchType, int64_t activityId);
    /// Returns the hero types of the player's marches that have reached the tile.
    static HashSet<int> GetHeroTypesAtCoordinate(int x, int y);
    static bool AreMarchSlotsAvailable(bool movingExistingMarch);
    static bool IsMarchMovableFromRealmLocation(MarchType marchType, int64_t marchId);
    /// This and the next function return false if the march can't be moved, and show a toast with the reason.
    static bool ValidateIfMarchIsMovableFromRealmLocation(MarchType marchType, int64_t marchId);
    static bool ValidateIfIntentIsMovable(Intent toIntent, MarchType marchType, int64_t marchId);

    /// Returns the activities that have begun and not ended. With `excludeEndedEarly`, this leaves out those that
    /// the server has ended early.
    static Activities GetOngoingActivities(bool excludeEndedEarly, bool mine, const HashSet<ActivityType>& filter = {},
                                           std::optional<RealmKey> siteKey = {});
    static Activities GetOngoingCombatActivities(bool excludeEndedEarly, std::optional<RealmKey> siteKey = {});
    static Activities GetOngoingUserCombatActivities(bool excludeEndedEarly);
    static Activities GetOngoingUserGatheringActivities(bool excludeEndedEarly);
    static Activities GetOngoingUserCapturingActivities(bool excludeEndedEarly);
    static Ref<Activity> GetOngoingActivity(RealmKey siteKey, bool excludeEndedEarly,
                                            const HashSet<ActivityType>& filter = {});
    static Ref<Activity> GetOngoingCombatActivity(RealmKey siteKey, bool excludeEndedEarly);
    static Ref<Activity> GetOngoingGatheringActivity(RealmKey siteKey, bool excludeEndedEarly);
    static Ref<Activity> GetOngoingWonderCaptureActivity(RealmKey siteKey, bool excludeEndedEarly);
    static Ref<Activity> GetCombatInvolvingMarchAtDestination(const March& march);

    /// Whether the player is forbidden to raise a shield at the moment, for example after attacking somebody.
    static bool IsShieldPrevented();

    static Ref<MultiSite> GetSiteAt(RealmCoordinate coordinate);
    static Ref<MultiSite> GetSiteAt(int x, int y) { return GetSiteAt({x, y}); }
    static Ref<Site> GetSiteAt(int x, int y, int z);
    /// Returns the tiles in the range that have sites. Leaves out the range's right column and top row.
    static std::vector<RealmCoordinate> GetCoordsInRange(const RealmRange& range);
    /// Returns the floors of the building from the ground up. Instanced floors come last, sorted by `stateExpiryTime`.
    static std::vector<int> GetSortedZsForMultiSite(const MultiSite& multiSite);
    static constexpr bool IsZInstancedSite(int z) { return INSTANCED_SITE_MIN_Z <= z && z <= INSTANCED_SITE_MAX_Z; }
    /// Whether `z` is an instanced floor on which the store has no site, for example because the floor belongs to
    /// another player's quest.
    static bool IsZInvisibleInstancedSite(RealmCoordinate xy, int z);
    /// Returns the same biome for all tiles.
    static constexpr int GetBiomeIdAt(int, int) { return 3; }

    /// Returns the bookmark on the tile, or null if there is none. If there are several, returns the last one.
    static Ref<Bookmark> GetBookmarkAt(int x, int y);
    /// Returns how many more bookmarks the player can create. The number is negative if the player has more than
    /// allowed.
    static int GetBookmarkSlotsRemaining();

    static HashSet<RealmKey> GetMySiteKeys();
    /// Returns the keys of the sites that belong to the player or their crewmates.
    static HashSet<RealmKey> GetOurSiteKeys();
    /// Returns the enemy marches that go to the player's sites or attack the player's stationed marches.
    /// `includeRallyMarches` adds the leaders of rallies, and `includeClanSites` adds the marches that go to crewmates'
    /// sites. `sorted` sorts the marches by arrival time.
    static Marches GetEnemyMarches(bool includeRallyMarches, bool includeClanSites, bool sorted);
    /// Returns the marches that attack the player, sorted by arrival time. Includes marches that have already arrived.
    static Marches GetAttackers() {
        return GetEnemyMarches(/*includeRallyMarches=*/true, /*includeClanSites=*/false, /*sorted=*/true);
    }
    /// Returns the same marches as `GetAttackers`, but unsorted, and without the leaders of rallies against the
    /// player's sites.
    static Marches GetSoloAttackers() {
        return GetEnemyMarches(/*includeRallyMarches=*/false, /*includeClanSites=*/false, /*sorted=*/false);
    }
    /// Whether any march that attacks the player is still on its way.
    static bool IsAttackArriving();
    static Marches GetEnemyRallyMarches();
    static Marches GetEnemyMarchesToClanMatesThatIShouldBeAwareOf();
    static int GetHostileMarchAndRallyCount();
    /// Returns the marches that lead the rallies of the player and their crewmates.
    static Marches GetClanRallyMarches();
    static Ref<March> GetClanRallyLeaderMarch(const Ref<March>& rallyMember);
    /// Returns the marches that have joined a rally of the player's crew. For an enemy's rally, returns the marches
    /// that defend its target. The keys are the ids of the marches' owners. With `includeInitiator`, the result also
    /// contains the leader's march, unless the leader is an enemy. The result is empty once the leader is returning.
    static Dictionary<int, Ref<March>> GetOurJoinedMarchesByUserId(const Ref<March>& rallyInitiatorMarch,
                                                                   bool includeInitiator);

    /// Whether to poll the segments of the city now. False while the realm's camera will still glide far, because the
    /// segments that it passes need not be polled.
    static bool ShouldPollRealm();
    /// Returns the ids of map segments to poll and to subscribe to. This and the next function return an empty set
    /// until a world is known.
    static HashSet<int> GetRelevantSegmentIds(bool alwaysIncludeUserCity);
    static HashSet<int> GetWonderSiteSegments();

    // Most of the functions below take the player to places in the city. While another scene is active,
    // `GoToRealmLocation` and the functions that use it present the realm scene first.

    /// `SiteFoundCallback` and `SearchFailedCallback` are weak callbacks: a search doesn't keep the owner of its
    /// callbacks alive.
    using SiteFoundCallback = Callback<void(const Ref<Site>&)>;
    using SearchFailedCallback = Callback<void(const Value& data, const std::string& message)>;

    /// Returns null while another scene is active.
    static Handle<RealmCameraController> GetRealmCameraController();
    static void GoToRealmLocation(int x, int y, Completion<> onDidMove = {});
    /// This and the next function move the camera to the object. They do nothing while another scene is active.
    static void FocusOnRealmObject(const Ref<RealmObject>& realmObject);
    static void FocusOnMultiSite(const Ref<MultiSite>& multiSite);
    /// Moves the camera to the tile, and opens the menu of `target`. For an activity, this is the menu of its site. If
    /// `target` is null, opens the menu of the site on floor `z`. If `target` is a march, only moves the camera to the
    /// march.
    static void CenterAndOpenMenu(RealmSceneController& scene, RealmCameraController& camera, int x, int y, int z,
                                  const Ref<RealmObject>& target);
    /// Moves the camera to the tile, and opens the view about it if there is one, such as the menu of its site. If the
    /// store has no site for the tile, this fetches the tile from the server first.
    static void OpenMenuForRealmLocation(int x, int y);
    /// Opens the menu of the site on floor `z`. If the tile has several sites, the player enters the building for this.
    /// If the building has no interior scene, they only see a list of its sites. If there is no site on this floor, the
    /// camera only moves to the tile.
    static void OpenMenuForRealmLocation(int x, int y, int z, const Ref<SiteConfig>& siteConfig,
                                         const Callback<>& onSiteListDismissed = {});

    /// Shows the interior of the building, and calls `onEnter` once the player is inside. If the interior type has no
    /// scene, presents `multiSiteView` instead, which lists the sites. Then `onEnter` doesn't run, but
    /// `onSiteListDismissed` runs when this view is dismissed.
    static void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                               const ViewLayerPair& multiSiteView, const Callback<>& onSiteListDismissed,
                               Completion<> onEnter);
    /// Moves the camera to the site's floor in the building that the player is in, and opens the site's menu.
    static void OnEnterMultisite(const Ref<Site>& site, const Ref<SiteConfig>& siteConfig);
    static bool ShouldUseInteriorScene(int interiorType);

    /// Finds a site that matches the parameters, and passes it to `success`. `scopeInfo` can name the quest or event
    /// for which the site was added to the city. If `scopeInfo` is null or the store doesn't have the site, this calls
    /// `WorldService::FindSiteWithBackOff`.
    static void GetInstancedSite(std::optional<ScopeInfo> scopeInfo, const SiteFoundCallback& success,
                                 std::optional<SiteType> siteType, std::optional<int> siteTechTreeId,
                                 const SearchFailedCallback& failure = {});
    /// Finds a site as `GetInstancedSite` does, and moves the camera to it, unless the scene has changed, a dialog has
    /// opened or another place was requested in the meantime.
    static void GoToInstancedSite(std::optional<ScopeInfo> scopeInfo, std::optional<SiteType> siteType,
                                  std::optional<int> siteTechTreeId);
    /// Returns the first site in the answer to a search, or null.
    static Ref<Site> FirstSiteOf(const WorldStatePacketWrapper& packet);

    // The next two functions read a parameter of `hint`, which describes the place to which the player is being guided.
    // They return null if the parameter is missing or can't be parsed.

    static std::optional<SiteType> GetSiteTypeForNavigationHint(const Ref<NavigationHint>& hint);
    static std::optional<int> GetTargetIdForNavigationHint(const Ref<NavigationHint>& hint);

    /// This and the next two functions are for debugging. They log the keys of all stored activities, sites or marches
    /// in one error line.
    static void LogActivities();
    static void LogSites();
    static void LogMarches();
};

} // namespace Pellory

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

/// Queries over the `RealmStore`. Results come in the store's order, and an empty filter lets everything through.
class RealmService {
public:
    using Marches = std::vector<Ref<March>>;
    using Activities = std::vector<Ref<Activity>>;

    static constexpr int INSTANCED_SITE_MIN_Z = 1'000'000;
    static constexpr int INSTANCED_SITE_MAX_Z = 20'000'000;

    /// The marches that the player has seen in the march overlay, by object id.
    static ObservableDictionary<int64_t, Ref<March>> acknowledgedMarchesForBadging;
    static void AcknowledgeMarchForBadge(const Ref<March>& march);
    static void UnacknowledgeMarchForBadge(int64_t marchId);

    static Marches GetMarchesToSite(RealmKey siteKey, const HashSet<MarchType>& filter = {},
                                    const HashSet<Intent>& intentFilter = {});
    static Marches GetMarchesFromSite(RealmKey siteKey, const HashSet<MarchType>& filter = {});
    /// The first that has not lost.
    static Ref<March> GetStationedMarch(RealmKey siteKey, const HashSet<MarchType>& filter = {});
    static Ref<March> GetOccupyingMarch(RealmKey siteKey);
    static Marches GetMarchesWithTargetActivity(RealmKey activityKey);

    static Marches GetMyMarches();
    static Ref<March> GetUserMarchToSite(RealmKey siteKey, const HashSet<Intent>& filter = {});
    static Marches GetUserMarchesToSite(RealmKey siteKey, const HashSet<Intent>& filter = {});
    static bool UserHasMarchesToSite(RealmKey siteKey, bool includeLostMarches, bool includeScouts);
    static Ref<March> GetUserMarchWithTargetActivity(MarchType marchType, int64_t activityId);
    /// Of the player's marches that stand on the tile.
    static HashSet<int> GetHeroTypesAtCoordinate(int x, int y);
    static bool AreMarchSlotsAvailable(bool movingExistingMarch);
    static bool IsMarchMovableFromRealmLocation(MarchType marchType, int64_t marchId);
    /// When these two refuse, a toast tells the player why.
    static bool ValidateIfMarchIsMovableFromRealmLocation(MarchType marchType, int64_t marchId);
    static bool ValidateIfIntentIsMovable(Intent toIntent, MarchType marchType, int64_t marchId);

    /// With `checkActivityObject`, one that the server has ended early does not count as ongoing.
    static Activities GetOngoingActivities(bool checkActivityObject, bool mine,
                                           const HashSet<ActivityType>& filter = {},
                                           std::optional<RealmKey> siteKey = {});
    static Activities GetOngoingCombatActivities(bool checkActivityObject, std::optional<RealmKey> siteKey = {});
    static Activities GetOngoingUserCombatActivities(bool checkActivityObject);
    static Activities GetOngoingUserGatheringActivities(bool checkActivityObject);
    static Activities GetOngoingUserCapturingActivities(bool checkActivityObject);
    static Ref<Activity> GetOngoingActivity(RealmKey siteKey, bool checkActivityObject,
                                            const HashSet<ActivityType>& filter = {});
    static Ref<Activity> GetOngoingCombatActivity(RealmKey siteKey, bool checkActivityObject);
    static Ref<Activity> GetOngoingGatheringActivity(RealmKey siteKey, bool checkActivityObject);
    static Ref<Activity> GetOngoingWonderCaptureActivity(RealmKey siteKey, bool checkActivityObject);
    static Ref<Activity> GetCombatInvolvingMarchAtDestination(const March& march);

    /// Whether the player may raise no shield for now.
    static bool IsShieldPrevented();

    static Ref<MultiSite> GetSiteAt(RealmCoordinate coordinate);
    static Ref<MultiSite> GetSiteAt(int x, int y) { return GetSiteAt({x, y}); }
    static Ref<Site> GetSiteAt(int x, int y, int z);
    /// The occupied tiles, without those of the range's right column and top row.
    static std::vector<RealmCoordinate> GetCoordsInRange(const RealmRange& range);
    /// From the ground up, and then the instanced floors by their expiry.
    static std::vector<int> GetSortedZsForMultiSite(const MultiSite& multiSite);
    static constexpr bool IsZInstancedSite(int z) { return INSTANCED_SITE_MIN_Z <= z && z <= INSTANCED_SITE_MAX_Z; }
    /// Whether it is an instanced floor that holds no site for this player.
    static bool IsZInvisibleInstancedSite(RealmCoordinate xy, int z);
    /// The whole realm is of one biome.
    static constexpr int GetBiomeIdAt(int, int) { return 3; }

    /// Of several, the last.
    static Ref<Bookmark> GetBookmarkAt(int x, int y);
    /// Negative when the player has too many.
    static int GetBookmarkSlotsRemaining();

    static HashSet<RealmKey> GetMySiteKeys();
    /// The player's and the group's.
    static HashSet<RealmKey> GetOurSiteKeys();
    /// Those bound for our sites or for the player's stationed marches, each once. Sorting is by arrival.
    static Marches GetEnemyMarches(bool includeRallyMarches, bool includeClanSites, bool sorted);
    /// Those that are after the player, the next to arrive first. Some may have arrived.
    static Marches GetAttackers() { return GetEnemyMarches(true, false, true); }
    /// The same without rallies, which `GetEnemyRallyMarches` has.
    static Marches GetSoloAttackers() { return GetEnemyMarches(false, false, false); }
    /// Whether any attacker is still on the way.
    static bool IsAttackArriving();
    static Marches GetEnemyRallyMarches();
    static Marches GetEnemyMarchesToClanMatesThatIShouldBeAwareOf();
    static int GetHostileMarchAndRallyCount();
    /// The leaders of our rallies.
    static Marches GetClanRallyMarches();
    static Ref<March> GetClanRallyLeaderMarch(const Ref<March>& rallyJoinerMarch);
    /// Who has joined a rally of ours, or defends against another's. Of one owner's marches, the last.
    static Dictionary<int, Ref<March>> GetOurJoinedMarchesByUserId(const Ref<March>& rallyInitiatorMarch,
                                                                   bool includeInitiator);

    /// False while the realm's camera glides past segments that nobody will look at.
    static bool ShouldPollRealm();
    /// The segments to poll and to subscribe to. Like the next, it is empty before a world is known.
    static HashSet<int> GetRelevantSegmentIds(bool alwaysIncludeUserCity);
    static HashSet<int> GetWonderSiteSegments();

    // Taking the player to a place. Unless the city is being shown, it is presented first.

    /// Weak, so that a search does not keep its owner.
    using SiteFound = Callback<void(const Ref<Site>&)>;
    using SearchFailed = Callback<void(const Value& data, const std::string& message)>;

    /// Null outside the city.
    static Handle<RealmCameraController> GetRealmCameraController();
    static void GoToRealmLocation(int x, int y, Completion<> onDidMove = {});
    /// These two do nothing outside the city, nor for what it does not show.
    static void FocusOnRealmObject(const Ref<RealmObject>& realmObject);
    static void FocusOnMultiSite(const Ref<MultiSite>& multiSite);
    /// Without a target, the menu is that of the site on the tile's floor `z`, which is looked for on the way.
    static void CenterAndOpenMenu(RealmSceneController& scene, RealmCameraController& camera, int x, int y, int z,
                                  const Ref<RealmObject>& target);
    /// Focuses on the tile, which opens the menu of what stands there. An unknown tile is asked for first.
    static void OpenMenuForRealmLocation(int x, int y);
    /// The same for one floor of a building, where this leads inside.
    static void OpenMenuForRealmLocation(int x, int y, int z, const Ref<SiteConfig>& siteConfig,
                                         const Callback<>& dismissAction = {});

    /// An interior type without a scene of its own gets the view instead, with the building and `dismissAction` as its
    /// arguments. `onEnter` runs inside the building, at once for one that the player is in.
    static void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                               const ViewLayerPair& multiSiteView, const Callback<>& dismissAction,
                               Completion<> onEnter);
    /// Goes to the site's floor in the building that the player is in, and opens its menu.
    static void OnEnterMultisite(const Ref<Site>& site, const Ref<SiteConfig>& siteConfig);
    static bool ShouldUseInteriorScene(int interiorType);

    /// Of what the player's quests bring into the city. What the store does not hold is searched for until it is found.
    static void GetInstancedSite(std::optional<ScopeInfo> scopeInfo, const SiteFound& success,
                                 std::optional<SiteType> siteType, std::optional<int> siteTechTreeId,
                                 const SearchFailed& failure = {});
    /// Unless the player has left for another scene before the site is found.
    static void GoToInstancedSite(std::optional<ScopeInfo> scopeInfo, std::optional<SiteType> siteType,
                                  std::optional<int> siteTechTreeId);
    /// The answer to a search; null when it holds no site.
    static Ref<Site> FirstSiteOf(const WorldStatePacketWrapper& packet);

    // What a navigation target names. Nothing without the parameter, or for one that cannot be read.

    static std::optional<SiteType> GetSiteTypeForNavigationHint(const Ref<NavigationHint>& hint);
    static std::optional<int> GetTargetIdForNavigationHint(const Ref<NavigationHint>& hint);

    /// For debugging: the keys, as one error line.
    static void LogActivities();
    static void LogSites();
    static void LogMarches();
};

} // namespace Pellory

#pragma once

#include "game/realm/model/multi_site.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct Bookmark;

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

    /// For debugging: the keys, as one error line.
    static void LogActivities();
    static void LogSites();
    static void LogMarches();
};

} // namespace Pellory

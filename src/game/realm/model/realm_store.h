#pragma once

#include "app/stores/base_store.h"
#include "foundation/collections/quad_tree.h"
#include "game/realm/model/deletion_cache.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_index.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/march.h"
#include "game/realm/records/user_city.h"
#include "game/realm/records/user_march_reward.h"
#include "game/realm/records/world.h"
#include "runtime/event.h"

namespace Pellory {

struct GameState;

/// The part of the realm that concerns the player, merged by row version and indexed. `RealmService` queries it.
/// A record that is sent again is a new object, and so a change, even when it reads the same.
class RealmStore : public BaseStore<RealmStore> {
public:
    template <class T>
    using Objects = ObservableDictionary<RealmKey, Ref<T>>;
    using MarchRewards = std::vector<Ref<UserMarchReward>>;

    static constexpr int SITES_PER_NODE = 8;

    RealmStore();

    void OnGameStateUpdate(const GameState& gameState);

    int CurrentWorldId() const { return currentWorldId; }
    /// These three are null until the server has sent them.
    Ref<World> CurrentWorld() const { return worlds.Get(currentWorldId); }
    Ref<UserCity> GetUserCity() const;
    Ref<Site> UserCitySite() const;

    /// From a pause of the application until the next packet. All that is known stays meanwhile, and until the state
    /// that a resume brings.
    bool Paused() const { return paused; }
    Event<> OnPaused;
    Event<> OnResumed;

    Objects<March> marches;
    Objects<March> userMarches;
    /// Aimed at one of the player's marches. Unlike the others, it announces each change at once.
    Objects<March> enemyMarchesTargetingMarch;
    /// Everybody's. Whose they are is asked of each, since members come and go.
    Objects<March> rallyLeaders;
    RealmIndex<RealmKey, March> marchesBySource;
    RealmIndex<RealmKey, March> marchesByDestination;
    /// Each march is under its source tile and under its destination tile.
    RealmIndex<RealmCoordinate, March> marchesInvolvingRealmCoordinate;
    /// By what they are stationed in; of several there, the last to be sent.
    Dictionary<WorldModelType, Dictionary<RealmKey, Ref<March>>> marchesByWorldModelType;

    Objects<Site> sites;
    Objects<Site> userSites;
    /// Of the player's group, without the player's own.
    Objects<Site> clanSites;
    Objects<Site> wonderSites;
    Dictionary<ScopeInfo, Dictionary<RealmKey, Ref<Site>>> instancedSites;
    /// A tile keeps its `MultiSite` until its last site has gone. The next one brings another, so observers look it up
    /// again.
    ObservableDictionary<RealmCoordinate, Ref<MultiSite>> sitesByCoordinateMap;
    /// The same tiles, as far as they lie within the world.
    QuadTree<RealmCoordinate> sitesByCoordinate{SITES_PER_NODE, Rect()};

    Objects<Activity> activities;
    Objects<Activity> userActivities;
    RealmIndex<RealmKey, Activity> activitiesBySite;

    /// By the object id of the city's site.
    ObservableDictionary<int64_t, Ref<UserCity>> userCities;
    ObservableDictionary<int, Ref<Bookmark>> bookmarks;
    /// The loot of the player's marches, by their object ids.
    ObservableDictionary<int64_t, MarchRewards> userMarchRewards;
    std::vector<Ref<WorldTag>> worldTags;

private:
    /// Which of the stored objects go unless a packet lists them. The protected ones are the player's, the
    /// group's, and those of the rallies and attacks that concern either.
    enum class ClearObjectParam { None, UserAndClanAndShardRealmState, Local, All };

    template <class T>
    using Entries = Dictionary<std::string, Ref<T>>;

    void OnWorldUpdate(const Ref<World>& world);
    void OnUserCityUpdate(const Ref<UserCity>& city);
    void OnBookmarksUpdate(const Dictionary<int, Ref<Bookmark>>& update);
    void OnMarchRewardsUpdate(const Dictionary<int64_t, MarchRewards>& update);
    void OnWorldStateUpdate(const Ref<WorldStatePacket>& packet);
    void OnApplicationPaused();

    void ApplyWorldState(const WorldStatePacket& packet, ClearObjectParam mode);
    void ResizeQuadTree(const World& world);
    void RebuildClanSites();

    void AddMarch(const Ref<March>& march);
    void RemoveMarch(RealmKey key);
    void HookMarch(const Ref<March>& march);
    void UnhookMarch(const Ref<March>& march);

    void AddSite(const Ref<Site>& site);
    /// `last` is the object as it was when the server deleted it, if the server says.
    void RemoveSite(RealmKey key, const Ref<RealmObject>& last = nullptr);
    void PutOnTile(const Ref<Site>& site);
    void TakeOffTile(const Ref<Site>& site);
    void ForgetInstancedSite(const Site& site);

    void AddActivity(const Ref<Activity>& activity);
    void RemoveActivity(RealmKey key, const Ref<RealmObject>& last = nullptr);
    void RecordDeletion(RealmKey key, const Ref<RealmObject>& last);

    void ClearMarches(const Entries<March>& listed, ClearObjectParam mode);
    void ClearSites(const Entries<Site>& listed, ClearObjectParam mode);
    void ClearActivities(const Entries<Activity>& listed, ClearObjectParam mode);
    template <class T>
    HashSet<RealmKey> KeysToClear(const Objects<T>& stored, const Entries<T>& listed, ClearObjectParam mode,
                                  HashSet<RealmKey> (*protectedKeys)(const RealmStore&)) const;

    AggregatedTransactional marchTrx{marches,         userMarches,          rallyLeaders,
                                     marchesBySource, marchesByDestination, marchesInvolvingRealmCoordinate};
    AggregatedTransactional siteTrx{sites, userSites, clanSites, wonderSites, sitesByCoordinateMap};
    AggregatedTransactional activityTrx{activities, userActivities, activitiesBySite};
    AggregatedTransactional worldStateTrx{marchTrx, siteTrx, activityTrx};

    Dictionary<int, Ref<World>> worlds;
    int currentWorldId = 0;
    DeletionCache realmObjectDeletionCache;
    /// The next packet that covers this segment clears what is not protected.
    int clearLocalStateSegmentId = -1;
    bool paused = false;
};

} // namespace Pellory

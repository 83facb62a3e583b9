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

/// The part of the city that the client knows: sites, marches and activities, with indexes. If the server sends an
/// older version of an object than the store has, the store ignores it. `RealmService` has the queries.
class RealmStore : public BaseStore<RealmStore> {
public:
    template <class T>
    using Objects = ObservableDictionary<RealmKey, Ref<T>>;
    using MarchRewards = std::vector<Ref<UserMarchReward>>;

    static constexpr int SITES_PER_NODE = 8;

    RealmStore();

    void OnGameStateUpdate(const GameState& gameState);

    int CurrentWorldId() const { return currentWorldId; }
    /// This and the next two functions return null until the server has sent the object.
    Ref<World> CurrentWorld() const { return worlds.Get(currentWorldId); }
    Ref<UserCity> GetUserCity() const;
    Ref<Site> UserCitySite() const;

    /// Whether the application was paused and no world state has arrived since. The store keeps its objects in the
    /// meantime.
    bool Paused() const { return paused; }
    Event<> OnPaused;
    Event<> OnResumed;

    Objects<March> marches;
    Objects<March> userMarches;
    /// The marches that attack one of the player's marches. Observers are notified of each change immediately, because
    /// this collection isn't part of a transaction.
    Objects<March> enemyMarchesTargetingMarch;
    /// The marches that lead a rally, whoever owns them. Code that needs only the crew's rallies must check the owner
    /// each time, because players join and leave crews.
    Objects<March> rallyLeaders;
    RealmIndex<RealmKey, March> marchesBySource;
    RealmIndex<RealmKey, March> marchesByDestination;
    /// Contains each march under its source tile and under its destination tile.
    RealmIndex<RealmCoordinate, March> marchesInvolvingRealmCoordinate;
    /// Maps objects to a march that is stationed in them. Can lack an object if several marches were stationed in it.
    Dictionary<WorldModelType, Dictionary<RealmKey, Ref<March>>> marchesByWorldModelType;

    Objects<Site> sites;
    Objects<Site> userSites;
    /// The sites of the player's crewmates. Doesn't contain the player's own sites.
    Objects<Site> clanSites;
    Objects<Site> wonderSites;
    Dictionary<ScopeInfo, Dictionary<RealmKey, Ref<Site>>> instancedSites;
    /// Maps each tile to its sites. Look up the `MultiSite` again after each change: it is removed with the last site
    /// of the tile, and the next site creates a new one.
    ObservableDictionary<RealmCoordinate, Ref<MultiSite>> sitesByCoordinateMap;
    /// The tiles that have sites, without those outside the world.
    QuadTree<RealmCoordinate> sitesByCoordinate{SITES_PER_NODE, Rect()};

    Objects<Activity> activities;
    Objects<Activity> userActivities;
    RealmIndex<RealmKey, Activity> activitiesBySite;

    /// The keys are the object ids of the homes' sites.
    ObservableDictionary<int64_t, Ref<UserCity>> userCities;
    ObservableDictionary<int, Ref<Bookmark>> bookmarks;
    /// The loot that the player's marches carry. The keys are the marches' object ids.
    ObservableDictionary<int64_t, MarchRewards> userMarchRewards;
    std::vector<Ref<WorldTag>> worldTags;

private:
    /// Which stored objects are removed when a packet arrives that doesn't contain them. "Our" objects are mostly those
    /// that concern the player or the crew. `realm_store_clearing.cpp` selects them, and keeps the player's home and
    /// fixed wonders in any case.
    enum class ClearObjectParam { None, OnlyOurs, AllButOurs, All };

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
    void AddToIndexes(const Ref<March>& march);
    void RemoveFromIndexes(const Ref<March>& march);

    void AddSite(const Ref<Site>& site);
    /// `lastState` is the object's state at its deletion, or null if the server hasn't sent it.
    void RemoveSite(RealmKey key, const Ref<RealmObject>& lastState = nullptr);
    void PutOnTile(const Ref<Site>& site);
    void TakeOffTile(const Ref<Site>& site);
    void ForgetInstancedSite(const Site& site);

    void AddActivity(const Ref<Activity>& activity);
    void RemoveActivity(RealmKey key, const Ref<RealmObject>& lastState = nullptr);
    void IgnoreLateUpdates(RealmKey key, const Ref<RealmObject>& lastState);

    void ClearMarches(const Entries<March>& packetEntries, ClearObjectParam mode);
    void ClearSites(const Entries<Site>& packetEntries, ClearObjectParam mode);
    void ClearActivities(const Entries<Activity>& packetEntries, ClearObjectParam mode);
    template <class T>
    static HashSet<RealmKey> KeysToClear(const Objects<T>& stored, const Entries<T>& packetEntries,
                                         ClearObjectParam mode, HashSet<RealmKey> (*getOurKeys)());

    AggregatedTransactional marchTrx{marches,         userMarches,          rallyLeaders,
                                     marchesBySource, marchesByDestination, marchesInvolvingRealmCoordinate};
    AggregatedTransactional siteTrx{sites, userSites, clanSites, wonderSites, sitesByCoordinateMap};
    AggregatedTransactional activityTrx{activities, userActivities, activitiesBySite};
    AggregatedTransactional worldStateTrx{marchTrx, siteTrx, activityTrx};

    Dictionary<int, Ref<World>> worlds;
    int currentWorldId = 0;
    DeletionCache realmObjectDeletionCache;
    /// The segment that the player was looking at when a game state arrived. When a packet for this segment arrives, it
    /// is applied with `AllButOurs`. -1 if the store doesn't wait for such a packet.
    int awaitedSegmentId = -1;
    bool paused = false;
};

} // namespace Pellory

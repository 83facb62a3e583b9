#include "foundation/logging/logging.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

/// `stored` is the record that the store has of the same object, or null.
template <class T>
bool IsAtLeastAsNew(const T& incoming, const Ref<T>& stored) {
    const auto versionOf = [](const T& object) { return std::pair(object.rowVersion, object.timestamp); };
    const auto storedVersion = stored ? versionOf(*stored) : std::pair<uint64_t, int64_t>();
    return versionOf(incoming) >= storedVersion;
}

/// Puts the object into a subset of the store's objects, or removes it from there if it doesn't belong to it any more.
template <class T>
void UpdateSubset(RealmStore::Objects<T>& subset, const Ref<T>& object, bool belongsToSubset) {
    if (belongsToSubset)
        subset.Put(object->Key(), object);
    else
        subset.Remove(object->Key());
}

template <class Place, class T>
void AddToIndex(RealmIndex<Place, T>& index, Place place, const Ref<T>& object) {
    Ref<RealmObjectMap<T>> objects = index.Get(place);
    if (!objects)
        objects = New<RealmObjectMap<T>>();
    objects->Set(object->Key(), object);
    index.Put(place, objects, /*forceDiff=*/true);
}

template <class Place, class T>
void RemoveFromIndex(RealmIndex<Place, T>& index, Place place, const Ref<T>& object) {
    if (const Ref<RealmObjectMap<T>> objects = index.Get(place)) {
        objects->Remove(object->Key());
        index.Put(place, objects, /*forceDiff=*/true);
    }
}

/// The store has indexes that find marches by their source or destination. Calls `visit(index, place)` for each entry
/// of the march in these indexes. `place` is the key of the site, or the tile.
template <class Visit>
void ForEachIndexEntry(RealmStore& store, const March& march, Visit visit) {
    if (const std::optional<RealmKey> source = march.SourceSiteKey())
        visit(store.marchesBySource, *source);
    if (const std::optional<RealmKey> destination = march.DestinationSiteKey())
        visit(store.marchesByDestination, *destination);
    visit(store.marchesInvolvingRealmCoordinate, MarchExtension::GetSourceCoordinate(march));
    visit(store.marchesInvolvingRealmCoordinate, MarchExtension::GetDestinationCoordinate(march));
}

bool IsAimedAtMyMarch(const March& march) {
    return march.TargetUserId() == UserStore::Instance().UserId() && march.TargetMarchId() && !march.Returning();
}

/// Skips tiles outside the tree's bounds, because the tree might store such a tile but couldn't remove it.
void InsertIfInWorld(QuadTree<RealmCoordinate>& tree, RealmCoordinate tile) {
    if (tree.ContainsLocation(tile.GetQuadTreePosition()))
        tree.Insert(tile);
}

} // namespace

void RealmStore::AddMarch(const Ref<March>& march) {
    const RealmKey key = march->Key();
    const Ref<March> old = marches.Get(key);
    if (!IsAtLeastAsNew(*march, old))
        return;
    if (old)
        RemoveFromIndexes(old);
    AddToIndexes(march);
    marches.Put(key, march);
    if (march->OwnedByMe()) // A march of the player stays in `userMarches` until `RemoveMarch`.
        userMarches.Put(key, march);
    UpdateSubset(rallyLeaders, march, march->IsRallyInitiator());
    UpdateSubset(enemyMarchesTargetingMarch, march, IsAimedAtMyMarch(*march));
}

void RealmStore::RemoveMarch(RealmKey key) {
    const Ref<March> march = marches.Get(key);
    if (!march)
        return;
    RemoveFromIndexes(march);
    marches.Remove(key);
    userMarches.Remove(key);
    rallyLeaders.Remove(key);
    enemyMarchesTargetingMarch.Remove(key);
    // Removes the march's loot, unless another march of the player has the same id. The loot is stored by this id,
    // without the type of the march.
    if (std::ranges::none_of(userMarches, [key](const auto& entry) { return entry.key.objectId == key.objectId; }))
        userMarchRewards.Remove(key.objectId);
}

void RealmStore::AddToIndexes(const Ref<March>& march) {
    ForEachIndexEntry(*this, *march, [&](auto& index, auto place) { AddToIndex(index, place, march); });
    if (const std::optional<RealmKey> hostKey = march->StationingObjectKey(); hostKey && march->IsStationing())
        marchesByWorldModelType[*march->stationingModelType].Set(*hostKey, march);
}

void RealmStore::RemoveFromIndexes(const Ref<March>& march) {
    ForEachIndexEntry(*this, *march, [&](auto& index, auto indexKey) { RemoveFromIndex(index, indexKey, march); });
    if (const std::optional<RealmKey> hostKey = march->StationingObjectKey(); hostKey && march->IsStationing()) {
        // The host is the site, the activity or the leader's march in which this march is stationed.
        Dictionary<RealmKey, Ref<March>>& marchesByHost = marchesByWorldModelType[*march->stationingModelType];
        // Several marches can be stationed in the same object, and the entry may belong to another one.
        if (marchesByHost.Get(*hostKey) == march)
            marchesByHost.Remove(*hostKey);
    }
}

void RealmStore::AddSite(const Ref<Site>& site) {
    const RealmKey key = site->Key();
    const Ref<Site> old = sites.Get(key);
    if (!SiteExtension::ShouldSiteBeVisibleToPlayer(*site) || !IsAtLeastAsNew(*site, old) ||
        realmObjectDeletionCache.IsDeletedObject(*site))
        return;

    const bool isInstanced = SiteExtension::IsInstanced(*site);
    if (old) {
        // Takes the site off its tile only if the site has moved. The tile might become empty, which would remove its
        // `MultiSite`.
        if (old->Coordinate() != site->Coordinate() || old->z != site->z)
            TakeOffTile(old);
        // The scope is the quest or the event for which an instanced site exists. For other sites,
        // `ForgetInstancedSite` does nothing.
        const bool staysInScope = isInstanced && old->GetScope() == site->GetScope();
        if (!staysInScope)
            ForgetInstancedSite(*old);
    }
    UpdateSubset(userSites, site, site->OwnedByMe());
    UpdateSubset(clanSites, site, site->OwnedByMyClanMember());
    if (site->IsWonderSite())
        wonderSites.Put(key, site);
    if (isInstanced)
        instancedSites[site->GetScope()].Set(key, site);
    sites.Put(key, site);
    PutOnTile(site);
}

void RealmStore::RemoveSite(RealmKey key, const Ref<RealmObject>& lastState) {
    const Ref<Site> site = sites.Get(key);
    // The deletion is out of date, because the store already has a newer record of the site.
    if (site && lastState && lastState->rowVersion < site->rowVersion)
        return;
    // Logs the removal of the player's own home as an error, but still follows the server.
    if (key == RealmKey(SiteType::USER_CITY, UserStore::Instance().UserId()))
        Logging::LogError("Removing user city");
    if (site) {
        ForgetInstancedSite(*site);
        for (Objects<Site>* collection : {&sites, &userSites, &clanSites, &wonderSites})
            collection->Remove(key);
        TakeOffTile(site);
    }
    IgnoreLateUpdates(key, lastState);
}

void RealmStore::PutOnTile(const Ref<Site>& site) {
    const RealmCoordinate tile = site->Coordinate();
    Ref<MultiSite> multiSite = sitesByCoordinateMap.Get(tile);
    if (!multiSite) {
        multiSite = New<MultiSite>(tile);
        // `sitesByCoordinate` is a tree that finds the tiles with sites in an area.
        InsertIfInWorld(sitesByCoordinate, tile);
    }
    multiSite->sitesByZCoordinate.Put(site->z, site);
    // The `MultiSite` may be the same object as before, but the observers must learn that its sites have changed.
    sitesByCoordinateMap.Put(tile, multiSite, /*forceDiff=*/true);
}

void RealmStore::TakeOffTile(const Ref<Site>& site) {
    const RealmCoordinate tile = site->Coordinate();
    const Ref<MultiSite> multiSite = sitesByCoordinateMap.Get(tile);
    // Does nothing if another site has taken this floor in the meantime.
    if (!multiSite || multiSite->sitesByZCoordinate.Get(site->z) != site)
        return;
    multiSite->sitesByZCoordinate.Remove(site->z);
    const bool isTileEmpty = multiSite->sitesByZCoordinate.IsEmpty();
    if (isTileEmpty) {
        sitesByCoordinate.Remove(tile);
        sitesByCoordinateMap.Remove(tile);
    } else { // Notifies the observers, although the `MultiSite` is still the same object.
        sitesByCoordinateMap.Put(tile, multiSite, /*forceDiff=*/true);
    }
}

void RealmStore::ForgetInstancedSite(const Site& site) {
    Dictionary<RealmKey, Ref<Site>>* sitesOfScope = instancedSites.Find(site.GetScope());
    if (!sitesOfScope)
        return;
    sitesOfScope->Remove(site.Key());
    if (sitesOfScope->IsEmpty())
        instancedSites.Remove(site.GetScope());
}

// Rebuilds the tree, because new bounds don't apply to the child nodes that it already has.
void RealmStore::ResizeQuadTree(const World& world) {
    sitesByCoordinate.Clear();
    sitesByCoordinate.SetBounds({0, 0, static_cast<float>(world.width), static_cast<float>(world.height)});
    for (const auto& [tile, multiSite] : sitesByCoordinateMap)
        InsertIfInWorld(sitesByCoordinate, tile);
}

void RealmStore::RebuildClanSites() {
    clanSites.Clear();
    for (const auto& [key, site] : sites) {
        if (site->OwnedByMyClanMember())
            clanSites.Put(key, site);
    }
}

void RealmStore::AddActivity(const Ref<Activity>& activity) {
    const Ref<Activity> old = activities.Get(activity->Key());
    if (!IsAtLeastAsNew(*activity, old) || realmObjectDeletionCache.IsDeletedObject(*activity))
        return;
    // Notes the progress at this moment. When the activity should begin or end, the client polls it until the store has
    // another progress for it, or no longer has the activity.
    if (activity->IsScheduled())
        activity->activityProgress = ActivityProgression::SCHEDULED;
    else if (activity->IsOngoing())
        activity->activityProgress = ActivityProgression::IN_PROGRESS;

    if (old && old->SiteKey() != activity->SiteKey())
        RemoveFromIndex(activitiesBySite, old->SiteKey(), old);
    AddToIndex(activitiesBySite, activity->SiteKey(), activity);
    UpdateSubset(userActivities, activity, activity->OwnedByMe());
    activities.Put(activity->Key(), activity);
}

void RealmStore::RemoveActivity(RealmKey key, const Ref<RealmObject>& lastState) {
    if (const Ref<Activity> activity = activities.Get(key)) {
        RemoveFromIndex(activitiesBySite, activity->SiteKey(), activity);
        userActivities.Remove(key);
        activities.Remove(key);
    }
    // `lastState` is the activity's state when the server deleted it, if known. With it, the store can ignore an older
    // record that arrives later.
    IgnoreLateUpdates(key, lastState);
}

void RealmStore::IgnoreLateUpdates(RealmKey key, const Ref<RealmObject>& lastState) {
    // Without the last state, the version at which the object was deleted is unknown, so late updates can't be ignored.
    if (lastState)
        realmObjectDeletionCache.Add(key, lastState->timestamp, lastState->rowVersion);
    else
        realmObjectDeletionCache.Remove(key);
}

} // namespace Pellory

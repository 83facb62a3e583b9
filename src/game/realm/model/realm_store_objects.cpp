#include "foundation/logging/logging.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

template <class T>
bool Supersedes(const T& incoming, const Ref<T>& stored) {
    const auto age = [](const T& object) { return std::pair(object.rowVersion, object.timestamp); };
    return age(incoming) >= (stored ? age(*stored) : std::pair<uint64_t, int64_t>());
}

template <class T>
void KeepIf(bool belongs, RealmStore::Objects<T>& subset, const Ref<T>& object) {
    if (belongs)
        subset.Put(object->Key(), object);
    else
        subset.Remove(object->Key());
}

template <class Place, class T>
void Enter(RealmIndex<Place, T>& index, Place place, const Ref<T>& object) {
    Ref<RealmObjectMap<T>> objects = index.Get(place);
    if (!objects)
        objects = New<RealmObjectMap<T>>();
    objects->Set(object->Key(), object);
    index.Put(place, objects, true);
}

template <class Place, class T>
void Withdraw(RealmIndex<Place, T>& index, Place place, const Ref<T>& object) {
    if (const Ref<RealmObjectMap<T>> objects = index.Get(place)) {
        objects->Remove(object->Key());
        index.Put(place, objects, true);
    }
}

/// The store has indexes that find marches by site or by tile. Calls `visit(index, place)` for each entry of this march
/// in these indexes. `place` is the key of the site, or the tile.
template <class Visit>
void ForEachPlace(RealmStore& store, const March& march, Visit visit) {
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
void InsertIfInside(QuadTree<RealmCoordinate>& tree, RealmCoordinate tile) {
    if (tree.ContainsLocation(tile.GetQuadTreePosition()))
        tree.Insert(tile);
}

} // namespace

void RealmStore::AddMarch(const Ref<March>& march) {
    const RealmKey key = march->Key();
    const Ref<March> old = marches.Get(key);
    if (!Supersedes(*march, old))
        return;
    if (old)
        UnhookMarch(old);
    HookMarch(march);
    marches.Put(key, march);
    if (march->OwnedByMe())
        userMarches.Put(key, march);
    KeepIf(march->IsRallyInitiator(), rallyLeaders, march);
    KeepIf(IsAimedAtMyMarch(*march), enemyMarchesTargetingMarch, march);
}

void RealmStore::RemoveMarch(RealmKey key) {
    const Ref<March> march = marches.Get(key);
    if (!march)
        return;
    UnhookMarch(march);
    marches.Remove(key);
    userMarches.Remove(key);
    rallyLeaders.Remove(key);
    enemyMarchesTargetingMarch.Remove(key);
    // Removes the march's loot, unless another march of the player has the same id. The loot is stored by this id,
    // without the type of the march.
    if (std::ranges::none_of(userMarches, [key](const auto& mine) { return mine.key.objectId == key.objectId; }))
        userMarchRewards.Remove(key.objectId);
}

void RealmStore::HookMarch(const Ref<March>& march) {
    ForEachPlace(*this, *march, [&](auto& index, auto place) { Enter(index, place, march); });
    if (const std::optional<RealmKey> host = march->StationingObjectKey(); host && march->IsStationing())
        marchesByWorldModelType[*march->stationingModelType].Set(*host, march);
}

void RealmStore::UnhookMarch(const Ref<March>& march) {
    ForEachPlace(*this, *march, [&](auto& index, auto place) { Withdraw(index, place, march); });
    if (const std::optional<RealmKey> host = march->StationingObjectKey(); host && march->IsStationing()) {
        Dictionary<RealmKey, Ref<March>>& stationed = marchesByWorldModelType[*march->stationingModelType];
        if (stationed.Get(*host) == march)
            stationed.Remove(*host);
    }
}

void RealmStore::AddSite(const Ref<Site>& site) {
    const RealmKey key = site->Key();
    const Ref<Site> old = sites.Get(key);
    if (!SiteExtension::ShouldSiteBeVisibleToPlayer(*site) || !Supersedes(*site, old) ||
        realmObjectDeletionCache.IsDeletedObject(*site))
        return;

    const bool isInstanced = SiteExtension::IsInstanced(*site);
    if (old) {
        // Takes the site off its tile only if the site has moved. The tile might become empty, which would remove its
        // `MultiSite`.
        if (old->Coordinate() != site->Coordinate() || old->z != site->z)
            TakeOffTile(old);
        if (!isInstanced || old->GetScope() != site->GetScope())
            ForgetInstancedSite(*old);
    }
    KeepIf(site->OwnedByMe(), userSites, site);
    KeepIf(site->OwnedByMyClanMember(), clanSites, site);
    if (site->IsWonderSite())
        wonderSites.Put(key, site);
    if (isInstanced)
        instancedSites[site->GetScope()].Set(key, site);
    sites.Put(key, site);
    PutOnTile(site);
}

void RealmStore::RemoveSite(RealmKey key, const Ref<RealmObject>& last) {
    const Ref<Site> site = sites.Get(key);
    if (site && last && last->rowVersion < site->rowVersion)
        return;
    if (key == RealmKey(SiteType::USER_CITY, UserStore::Instance().UserId()))
        Logging::LogError("Removing user city");
    if (site) {
        ForgetInstancedSite(*site);
        for (Objects<Site>* collection : {&sites, &userSites, &clanSites, &wonderSites})
            collection->Remove(key);
        TakeOffTile(site);
    }
    RecordDeletion(key, last);
}

void RealmStore::PutOnTile(const Ref<Site>& site) {
    const RealmCoordinate tile = site->Coordinate();
    Ref<MultiSite> multiSite = sitesByCoordinateMap.Get(tile);
    if (!multiSite) {
        multiSite = New<MultiSite>(tile);
        InsertIfInside(sitesByCoordinate, tile);
    }
    multiSite->sitesByZCoordinate.Put(site->z, site);
    sitesByCoordinateMap.Put(tile, multiSite, true);
}

void RealmStore::TakeOffTile(const Ref<Site>& site) {
    const RealmCoordinate tile = site->Coordinate();
    const Ref<MultiSite> multiSite = sitesByCoordinateMap.Get(tile);
    // Does nothing if another site has taken this floor in the meantime.
    if (!multiSite || multiSite->sitesByZCoordinate.Get(site->z) != site)
        return;
    multiSite->sitesByZCoordinate.Remove(site->z);
    if (multiSite->sitesByZCoordinate.IsEmpty()) {
        sitesByCoordinate.Remove(tile);
        sitesByCoordinateMap.Remove(tile);
    } else {
        sitesByCoordinateMap.Put(tile, multiSite, true);
    }
}

void RealmStore::ForgetInstancedSite(const Site& site) {
    Dictionary<RealmKey, Ref<Site>>* scoped = instancedSites.Find(site.GetScope());
    if (scoped && scoped->Remove(site.Key()) && scoped->IsEmpty())
        instancedSites.Remove(site.GetScope());
}

// Rebuilds the tree, because new bounds don't apply to the child nodes that it already has.
void RealmStore::ResizeQuadTree(const World& world) {
    sitesByCoordinate.Clear();
    sitesByCoordinate.SetBounds({0, 0, static_cast<float>(world.width), static_cast<float>(world.height)});
    for (const auto& [tile, multiSite] : sitesByCoordinateMap)
        InsertIfInside(sitesByCoordinate, tile);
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
    if (!Supersedes(*activity, old) || realmObjectDeletionCache.IsDeletedObject(*activity))
        return;
    if (activity->IsScheduled())
        activity->activityProgress = ActivityProgression::SCHEDULED;
    else if (activity->IsOngoing())
        activity->activityProgress = ActivityProgression::IN_PROGRESS;

    if (old && old->SiteKey() != activity->SiteKey())
        Withdraw(activitiesBySite, old->SiteKey(), old);
    Enter(activitiesBySite, activity->SiteKey(), activity);
    KeepIf(activity->OwnedByMe(), userActivities, activity);
    activities.Put(activity->Key(), activity);
}

void RealmStore::RemoveActivity(RealmKey key, const Ref<RealmObject>& last) {
    if (const Ref<Activity> activity = activities.Get(key)) {
        Withdraw(activitiesBySite, activity->SiteKey(), activity);
        userActivities.Remove(key);
        activities.Remove(key);
    }
    RecordDeletion(key, last);
}

void RealmStore::RecordDeletion(RealmKey key, const Ref<RealmObject>& last) {
    if (last)
        realmObjectDeletionCache.Add(key, last->timestamp, last->rowVersion);
    else
        realmObjectDeletionCache.Remove(key);
}

} // namespace Pellory

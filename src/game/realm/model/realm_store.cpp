#include "game/realm/model/realm_store.h"

#include "app/base_application.h"
#include "foundation/logging/logging.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/util/store_updates.h"
#include "game/realm/model/alerts/realm_notification_producers.h"
#include "game/realm/model/alerts/shield_timers.h"
#include "game/realm/model/alerts/shield_token_consumption_controller.h"
#include "game/realm/model/marches/activity_timers.h"
#include "game/realm/model/marches/march_timers.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/records/world_state_packet.h"
#include "game/realm/ui/realm_toast_producers.h"

namespace Pellory {
namespace {

/// Applies the entries of a packet in their order. Calls `add` with each record. If a record is null because the object
/// was deleted, calls `remove` with the object's key and with its last state from `deletedObjects`, if there is one.
template <class Entries, class Add, class Remove>
void ApplyEntries(const Entries& entries, const Entries& deletedObjects, Add add, Remove remove) {
    for (const auto& [keyText, object] : entries) {
        if (object) {
            // Removes null components, because other code doesn't check for them.
            std::erase_if(object->components, [](const Ref<RealmComponent>& component) { return !component; });
            add(object);
        } else if (const std::optional<RealmKey> key = RealmObject::GetObjectKey(keyText)) {
            remove(*key, deletedObjects.Get(keyText));
        }
    }
}

/// Copies missing expiry times of a status from the old record.
void CarryOverStatus(const UserCity& from, UserCity& to, UserCityStatusType type) {
    for (const auto& [scope, expiry] : from.GetUserCityStatus(type))
        to.userCityStatuses[type].TryAdd(scope, expiry);
}

/// Returns the tile that the player is looking at, in the city or inside a building. Null elsewhere. Also null while
/// the minimap is shown, because the client may not poll the tile beneath it then.
std::optional<RealmCoordinate> TileInView() {
    if (IRealmScene::IsShowingRealm()) {
        const bool isMinimapShown = !IRealmScene::current->GetPollRange().IsValid();
        return isMinimapShown ? std::nullopt : std::optional(IRealmScene::current->CameraCenter());
    }
    const Ref<MultiSite> interior = IRealmScene::current ? IRealmScene::current->ActiveInterior() : nullptr;
    return interior ? std::optional(interior->xyCoordinate) : std::nullopt;
}

} // namespace

RealmStore::RealmStore() {
    // The changes that an answer makes to these collections are committed together.
    storeTrx.AddAll(userCities, bookmarks, userMarchRewards, worldStateTrx);
    AddResponseHook("user_city", {this, &RealmStore::OnUserCityUpdate});
    AddResponseHook("world", {this, &RealmStore::OnWorldUpdate});
    AddResponseHook("world_state", {this, &RealmStore::OnWorldStateUpdate});
    AddResponseHook("bookmarks", {this, &RealmStore::OnBookmarksUpdate});
    AddResponseHook("world_tags", {this, [this](const std::vector<Ref<WorldTag>>& tags) { worldTags = tags; }});
    AddResponseHook("user_march_rewards", {this, &RealmStore::OnMarchRewardsUpdate});
    AddResponseHook("group_info", {this, [this](const Value&) { RebuildClanSites(); }});

    AddStoreObserver<MarchArrivalNotificationProducer>(*this);
    AddStoreObserver<ResourceGatheringNotificationProducer>(*this);
    PelloryToastManager::TryRegisterProducer(New<RealmToastProducer>());
    PelloryToastManager::TryRegisterProducer(New<IncomingAttackToastProducer>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ShieldExpiryTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ShieldPreventionTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<MarchTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<ActivityTimerTrackerManager>());
    CounterUnitConsumptionManager::RegisterController(CounterUnit::Type::Shield,
                                                      New<ShieldTokenConsumptionController>());

    BaseApplication::Instance().OnApplicationPaused.Add({this, &RealmStore::OnApplicationPaused});
}

Ref<UserCity> RealmStore::GetUserCity() const {
    return userCities.IsEmpty() ? nullptr : userCities.begin()->value;
}

Ref<Site> RealmStore::UserCitySite() const {
    const Ref<UserCity> city = GetUserCity();
    return city ? sites.Get({SiteType::USER_CITY, city->siteObjectId}) : nullptr;
}

void RealmStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    if (gameState.world)
        ResizeQuadTree(*gameState.world);
    OnWorldUpdate(gameState.world);
    OnUserCityUpdate(gameState.userCity);

    // A game state only contains those objects of the city that concern the player or the crew. So if the player is
    // looking at a tile, the other objects stay until a packet for the segment of this tile arrives.
    const std::optional<RealmCoordinate> tileInView = TileInView();
    if (gameState.worldState)
        ApplyWorldState(*gameState.worldState, tileInView ? ClearObjectParam::OnlyOurs : ClearObjectParam::All);
    if (tileInView && CurrentWorld())
        awaitedSegmentId = CurrentWorld()->GetSegmentId(tileInView->x, tileInView->y);

    if (gameState.bookmarks)
        OnBookmarksUpdate(*gameState.bookmarks);
    worldTags = gameState.worldTags.value_or(std::vector<Ref<WorldTag>>());
    if (gameState.userMarchRewards)
        OnMarchRewardsUpdate(*gameState.userMarchRewards);
}

void RealmStore::OnWorldUpdate(const Ref<World>& world) {
    if (!world)
        return;
    if (!worlds.TryAdd(world->worldId, world))
        worlds.At(world->worldId)->UpdateFromObject(*world);
    currentWorldId = world->worldId;
    if (!worlds.At(currentWorldId)->HasSegments())
        Logging::LogError("World {0} has no size or no segments, so it cannot be shown.", currentWorldId);
}

void RealmStore::OnUserCityUpdate(const Ref<UserCity>& city) {
    if (!city)
        return;
    // Keeps the statuses that the update lacks. The client has no use for the third one, DESPAWNING.
    if (const Ref<UserCity> old = userCities.Get(city->siteObjectId)) {
        CarryOverStatus(*old, *city, UserCityStatusType::SHIELD_PREVENTION);
        CarryOverStatus(*old, *city, UserCityStatusType::WONDER_LOCKOUT);
    }
    userCities.Put(city->siteObjectId, city);
}

void RealmStore::OnBookmarksUpdate(const Dictionary<int, Ref<Bookmark>>& update) {
    ApplyPartialUpdate(bookmarks, update);
}

void RealmStore::OnMarchRewardsUpdate(const Dictionary<int64_t, MarchRewards>& update) {
    for (const auto& [marchId, rewards] : update) {
        if (rewards.empty())
            userMarchRewards.Remove(marchId);
        else
            userMarchRewards.Put(marchId, rewards);
    }
}

void RealmStore::OnWorldStateUpdate(const Ref<WorldStatePacket>& packet) {
    if (!packet)
        return;
    // After a game state, the store may have kept old objects, so that the player's view isn't empty. They are no
    // longer needed when the segment in this view arrives.
    const bool hasAwaitedSegment = packet->segments.Contains(awaitedSegmentId);
    if (hasAwaitedSegment)
        awaitedSegmentId = -1;
    ApplyWorldState(*packet, hasAwaitedSegment ? ClearObjectParam::AllButOurs : ClearObjectParam::None);
}

void RealmStore::OnApplicationPaused() {
    const bool wasPaused = std::exchange(paused, true);
    if (!wasPaused)
        OnPaused.InvokeAndLogErrors();
}

// `mode` says which stored objects the `Clear` functions can remove if the packet doesn't contain them. This applies
// the marches and the activities before the sites, because `ClearSites` needs them to choose the sites that it removes.
void RealmStore::ApplyWorldState(const WorldStatePacket& packet, ClearObjectParam mode) {
    realmObjectDeletionCache.Update(); // Forgets old deletions.
    {
        const TransactionScope transaction(worldStateTrx);
        ClearMarches(packet.marches, mode);
        // The deletion cache only contains sites and activities, so the last state of a march isn't needed.
        ApplyEntries(packet.marches, packet.deletedMarches, std::bind_front(&RealmStore::AddMarch, this),
                     [this](RealmKey key, const Ref<March>&) { RemoveMarch(key); });
        ClearActivities(packet.activities, mode);
        ApplyEntries(packet.activities, packet.deletedActivities, std::bind_front(&RealmStore::AddActivity, this),
                     std::bind_front(&RealmStore::RemoveActivity, this));
        ClearSites(packet.sites, mode);
        ApplyEntries(packet.sites, packet.deletedSites, std::bind_front(&RealmStore::AddSite, this),
                     std::bind_front(&RealmStore::RemoveSite, this));
    }
    const bool wasPaused = std::exchange(paused, false);
    if (wasPaused)
        OnResumed.InvokeAndLogErrors();
}

} // namespace Pellory

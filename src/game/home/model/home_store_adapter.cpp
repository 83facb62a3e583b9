/*
 * Serves the rooms of the home scene from one of two sources: the live stores for the player's own
 * home, or a `HomeSite` download for another player's. Rooms register callbacks under their room
 * id, and a furniture callback is just a signal, after which the room asks `GetEquipmentInstance`
 * for its pieces. A neighbour's rooms must register before `Initialize`, because furniture that is
 * already loaded is announced right there.
 */
#include "game/home/model/home_store_adapter.h"

#include "foundation/localization/localization_utility.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/home_site.h"
#include "game/inventory/model/player_balances.h"

namespace Pellory {
namespace {

// A missing amount counts as 0 here, so `*amount` is only reached when there is a value.
std::string FormatUnlessZero(std::optional<int64_t> amount) {
    return amount.value_or(0) == 0
               ? ""
               : LocalizationUtility::FormatDecimal(*amount, NameOfNumber::NONE, /*truncated=*/false);
}

} // namespace

void HomeStoreAdapter::Register(int roomId, const EquipmentObserver& onEquipmentUpdated, const LandObserver&) {
    equipmentUpdatedActions.Add(roomId, onEquipmentUpdated);
}

void HomeStoreAdapter::Reset(int roomId) {
    equipmentUpdatedActions.Remove(roomId);
}

void HomeStoreAdapter::TriggerEquipmentUpdate(const EquippedSlots& oldSlots, const EquippedSlots& newSlots) const {
    // The arguments don't say which room a slot belongs to, so all registered rooms are told.
    for (const EquipmentObserver& action : equipmentUpdatedActions.Values())
        action.InvokeIfSet(oldSlots, newSlots);
}

void HomeStoreOwnerAdapter::Register(int roomId, const EquipmentObserver& onEquipmentUpdated,
                                     const LandObserver& onUserLandUpdated) {
    // The base class only remembers `onEquipmentUpdated`, for `TriggerEquipmentUpdate`.
    HomeStoreAdapter::Register(roomId, onEquipmentUpdated, onUserLandUpdated);
    // The rooms share some observations, such as that of the player's balances.
    if (roomObservations.IsEmpty())
        StartObservationsForAllRooms();
    // Creating this entry makes `roomObservations` non-empty. The check above must therefore come
    // first, or the shared observations would not start.
    ObservationSet& observations = roomObservations[roomId];
    observations.ObserveKey(CityStore::Instance().userLands, roomId, onUserLandUpdated);
    // A change to this land's slots calls this room directly, whereas the shared refresh goes to
    // all rooms.
    observations.ObserveKey(EquipmentStore::Instance().equippedSlotsByLandId, roomId, onEquipmentUpdated);
}

void HomeStoreOwnerAdapter::StartObservationsForAllRooms() {
    // The rooms read the furniture from this adapter, so the arguments can be empty.
    const ObserverCallback<> refreshRooms{this, [this] { TriggerEquipmentUpdate(/*oldSlots=*/{}, /*newSlots=*/{}); }};
    sharedObservations.Observe(CityStore::Instance().userConstructions,
                               {this, [this] { OnUserLandConstructionUpdated.InvokeAndLogErrors(); }});
    // Neither this observation nor the next is tied to a land, so both refresh all rooms.
    sharedObservations.Observe(EquipmentStore::Instance().unequippedEquipmentObservable, refreshRooms);
    sharedObservations.Observe(EquipmentStore::Instance().previewedEquipmentObservable, refreshRooms);
    // `PlayerBalances` stands for the player's items, resources, energy and points.
    sharedObservations.Observe(PlayerBalances, {this, [this] { OnInventoryUpdated.InvokeAndLogErrors(); }});
}

/// Undoes `Register`. If no room is registered any more, also removes all handlers from the adapter's events.
void HomeStoreOwnerAdapter::Reset(int roomId) {
    HomeStoreAdapter::Reset(roomId);
    if (std::optional<ObservationSet> observations = roomObservations.Take(roomId))
        observations->Clear();
    // With rooms 3 and 5 registered, resetting 3 returns here, and resetting 5 then goes on to end
    // the shared observations.
    if (!roomObservations.IsEmpty())
        return;
    sharedObservations.Clear();
    // Observers of these two events must subscribe again before the next set of rooms is shown.
    OnInventoryUpdated.Clear();
    OnUserLandConstructionUpdated.Clear();
}

int HomeStoreOwnerAdapter::GetRoomLevel(int roomId) const {
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(roomId);
    // The result is 0 both for a land that the store lacks and for one without a building level.
    return land ? land->buildingLevel.value_or(0) : 0;
}

bool HomeStoreOwnerAdapter::CanUpgradeRoom(int roomId) const {
    return CityService::CanBuildingBeUpgradedRightNow(roomId);
}

Ref<UserEquipmentInstance> HomeStoreOwnerAdapter::GetEquipmentInstance(int roomId, const std::string& slotId) const {
    EquipmentStore* store = EquipmentStore::TryInstance();
    // Without an equipment store, the slot counts as empty.
    return store ? store->GetEquipmentInSlot(EntityType::Land, roomId, slotId) : nullptr;
}

void HomeStoreNeighbourAdapter::Initialize() {
    // If the download finished earlier, `OnEquipmentLoaded` has already been raised, and a handler
    // added now would miss it.
    if (homeSite->IsEquipmentLoaded())
        ShowEquipment(*homeSite->GetEquipment());
    else
        homeSite->OnEquipmentLoaded.Add({this, &HomeStoreNeighbourAdapter::ShowEquipment});
}

Ref<UserEquipmentInstance> HomeStoreNeighbourAdapter::GetEquipmentInstance(int, const std::string& slotId) const {
    // The room id is ignored because `HomeSite` keeps one map for the whole home. Until the
    // download is done, all slots look empty.
    return homeSite->IsEquipmentLoaded() ? homeSite->GetEquipment()->Get(slotId) : nullptr;
}

const Ref<OtherUser>& HomeStoreNeighbourAdapter::GetUser() const {
    return homeSite->GetUser();
}

std::string HomeStoreNeighbourAdapter::GetPlayerName() const {
    return homeSite->Username();
}

int64_t HomeStoreNeighbourAdapter::GetPlayerAvatarId() const {
    return homeSite->AvatarId();
}

int HomeStoreNeighbourAdapter::GetHomeLevel() const {
    // An unknown town hall level counts as 1, which then also decides the splendour of all the
    // rooms.
    return homeSite->TownhallLevel().value_or(1);
}

std::string HomeStoreNeighbourAdapter::GetScore() const {
    return FormatUnlessZero(homeSite->Score());
}

std::string HomeStoreNeighbourAdapter::GetRank() const {
    return FormatUnlessZero(homeSite->Rank());
}

} // namespace Pellory

/*
 * Keeps the widget data of one main room in step with the land, furniture, construction and
 * inventory behind a `HomeStoreAdapter`. Without an adapter, a start writes only defaults. With
 * one, it drops the earlier observations, registers again and fills everything, and later changes
 * refill the part they affect. The land is read before the slots, because `ownLand` decides which
 * slots exist and whether they are locked. Callbacks from the widgets open a slot's popup,
 * complete the construction or collect resources, and events report the outcome to observers.
 */
#include "game/home/ui/main_room_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/stores/config_store.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/home_store_adapter.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/scene/abstract_room_controller.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/furniture_slot_widget_data_factory.h"
#include "game/home/ui/room_furniture.h"
#include "game/home/ui/room_production.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/inventory_api.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

namespace Pellory {
namespace {

void BurstRewardsInScene(const std::vector<Ref<Reward>>& rewards, const Handle<SceneNode>& origin) {
    // The home scene may no longer exist, because the player can leave the home before the server answers.
    const HomeSceneReferences* scene = HomeSceneReferences::TryInstance();
    if (!rewards.empty())
        BurstRewardRevealUtility::RevealRewards(rewards, origin, /*onComplete=*/{},
                                                scene ? scene->homeCamera->cameraComponent : nullptr);
}

} // namespace

// The constructor and destructor are defined here because the header only declares classes such as
// `RoomFurniture` and `RoomProduction`, which the `Ref` members hold. In this file, those classes
// are complete.
MainRoomPopulator::MainRoomPopulator() = default;
MainRoomPopulator::~MainRoomPopulator() = default;

void MainRoomPopulator::Describe(Fields<MainRoomPopulator>& fields) {
    using Self = MainRoomPopulator;
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("roomId", &Self::roomId)
        .Add("tapToCollectResourceType", &Self::tapToCollectResourceType)
        .Add("furnitureSlotSettings", &Self::furnitureSlotSettings)
        .Add("roomController", &Self::roomController)
        .Add("assetProvider", &Self::assetProvider)
        .Add("burstingPosition", &Self::burstingPosition);
}

// Fills only the handles that are still empty, so a component chosen in the XML takes precedence
// over one on the same node.
void MainRoomPopulator::Wire(MainRoomPopulator& populator) {
    if (!populator.furnitureSlotSettings)
        populator.furnitureSlotSettings = populator.GetComponent<FurnitureSlotSettings>();
    if (!populator.roomController)
        populator.roomController = populator.GetComponent<AbstractRoomController>();
}

Ref<AbstractWidgetAssetProvider> MainRoomPopulator::GetAssetProvider() {
    return assetProvider ? assetProvider : OnEnableWidgetPopulator::GetAssetProvider();
}

// Returns 0 both when the player doesn't have the land and when the land has no building level
// yet. Callers that must tell these cases apart also check `ownLand`, as `AwaitsRenovation` does.
int MainRoomPopulator::GetLevel() const {
    return ownLand ? ownLand->buildingLevel.value_or(0) : 0;
}

// A room without an adapter counts as the player's own. Code that runs before
// `SetHomeStoreAdapter` can therefore call this without a null check.
bool MainRoomPopulator::IsOwnerMode() const {
    return !homeStoreAdapter || homeStoreAdapter->IsOwnerMode();
}

// True only for land that the player has but hasn't built on: level 0 with `ownLand` set. Land
// that the player doesn't have also gives level 0, but isn't awaiting renovation. The result locks
// the slots, blocks their popups and makes the next completion a renovation.
bool MainRoomPopulator::AwaitsRenovation() const {
    return IsOwnerMode() && ownLand && GetLevel() == 0;
}

void MainRoomPopulator::OnLateUpdate() {
    // Until the animation ends, the room keeps its old widgets.
    if (!isRenovationAnimationRunning)
        OnEnableWidgetPopulator::OnLateUpdate();
}

void MainRoomPopulator::RuntimeInitialize() {
    using Self = MainRoomPopulator;
    AddCallback("open_furniture_slot", &Self::DisplayFurnitureSlot);
    AddCallback("on_complete", &Self::OnCompleteUpgradeClicked);
    AddCallback("on_request_help", [this] { UIHomeService::RequestHelpForConstruction(roomId); });
    AddCallback("on_collect_resource", &Self::OnCollectResource);
}

void MainRoomPopulator::StartRuntimePopulating() {
    // The land's id serves as land, entity and timer id. With `roomId` 7, all three entries are
    // the text "7". `OnUserLandConstructionUpdate` copies this dictionary into the timer's data,
    // so it must be set before the room is populated.
    const std::string id = ToText(roomId);
    widgetData["navigation_link_params"] =
        DictionaryRef{{"land_id", id},
                      {"entity_id", id},
                      {"entity_type", "Land"},
                      {"timer_id", id},
                      {"timer_type", "CONSTRUCTION"},
                      {"resource_type", ToUpper(EnumName(tapToCollectResourceType))}};
    // Gives the timer and the production their empty state first. If there is no adapter,
    // `PopulateAndObserveRoom` returns early and these values remain.
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    RoomProduction::PopulateWithoutProduction(widgetData);
    widgetData["room_focused"] = roomFocused;
    SetDirty();
    PopulateAndObserveRoom();
}

// Also runs at the beginning of each populating, so it must cope with members that are already
// null. `observedBuilding` is reset together with the observations; otherwise `ObserveBuilding`
// would take the building for observed and skip it after a restart. `constructionTracker` is kept,
// so a restart during a construction doesn't raise `OnConstructionTimerStarted` again.
void MainRoomPopulator::StopRuntimePopulating() {
    observations.Clear();
    observedBuilding = nullptr;
    furniture = nullptr;
    production = nullptr;
}

void MainRoomPopulator::SetFocused(bool focused) {
    roomFocused = focused;
    widgetData["room_focused"] = focused;
    SetDirty();
}

// The new adapter is stored before the restart detaches the old one. This works because the
// callback that detaches holds its own reference to the adapter it was made for.
void MainRoomPopulator::SetHomeStoreAdapter(Ref<HomeStoreAdapter> adapter) {
    homeStoreAdapter = std::move(adapter);
    StartRuntimePopulating();
}

void MainRoomPopulator::PopulateAndObserveRoom() {
    using Self = MainRoomPopulator;
    // Ends the earlier observations, but keeps the widget data.
    StopRuntimePopulating();
    if (!homeStoreAdapter)
        return;
    // Must exist before `PopulateLand` below. `ownLand` survives a restart, so that call can
    // notice an upgrade since the last run and go on to `PopulateSlots`, which uses `furniture`.
    furniture = New<RoomFurniture>(EntityType::Land, roomId, Callback<>{this, &Self::PopulateSlots});
    const auto onEquipmentUpdated = [this](const EquippedSlots&, const EquippedSlots&) { PopulateSlots(); };
    const auto onLandUpdated = [this](const Ref<UserLandState>&, const Ref<UserLandState>&) { PopulateLand(); };
    homeStoreAdapter->Register(roomId, {this, onEquipmentUpdated}, {this, onLandUpdated});
    homeStoreAdapter->OnInventoryUpdated.Add({this, &Self::OnInventoryUpdate});
    homeStoreAdapter->OnUserLandConstructionUpdated.Add({this, &Self::OnUserLandConstructionUpdate});
    // Captures the adapter by value. When `SetHomeStoreAdapter` replaces it, the member already
    // points to the new adapter by the time this runs, and the old one would stay registered.
    const auto stopObservingAdapter = [this, adapter = homeStoreAdapter] {
        adapter->OnInventoryUpdated.RemoveOwnedBy(*this);
        adapter->OnUserLandConstructionUpdated.RemoveOwnedBy(*this);
        adapter->Reset(roomId);
    };
    // `observations.Clear` runs this callback. `Reset` undoes `Register`.
    observations.Add({this, stopObservingAdapter});

    PopulateLand();
    PopulateSlots();
    OnUserLandConstructionUpdate();
    // Production is shown only if the room has a resource to collect and the configuration doesn't
    // collect resources passively. `RoomProduction` gets the widget data itself and a callback to
    // `SetDirty`, so it can update its entries without another call from here.
    const bool isCollectedByTap =
        tapToCollectResourceType != NullableResourceType::Null && !ConfigStore::Config().isPassiveResourceCollection;
    if (isCollectedByTap && IsOwnerMode())
        production = New<RoomProduction>(static_cast<ResourceType>(tapToCollectResourceType), widgetData,
                                         Callback<>{this, &Self::SetDirty});
}

void MainRoomPopulator::PopulateLand() {
    // Swaps in the current land and keeps the previous one, so that the levels can be compared
    // below. `ownLand` comes from the player's own store even during a visit, whereas the
    // displayed values come from the adapter.
    const Ref<UserLandState> previousLand = std::exchange(ownLand, CityStore::Instance().userLands.Get(roomId));
    widgetData["room_info_enabled"] = homeStoreAdapter->IsRoomInfoAvailable(roomId);
    widgetData["level"] = homeStoreAdapter->GetRoomLevel(roomId);
    widgetData["splendour"] = homeStoreAdapter->GetSplendour(roomId);
    PopulateUpgradeable();
    if (!IsOwnerMode() || !ownLand)
        return;
    // Observes the building's prerequisites, on which its next upgrade depends.
    ObserveBuilding(UserLandStateExtension::GetBuilding(*ownLand));
    // Compares the level before and after the swap. From level 0 to 1, 0 < 1 holds and the slots
    // are filled again without their lock. If only other data of the land changed, for example 3
    // to 3, they are left alone.
    const bool wasUpgraded = previousLand && previousLand->buildingLevel.value_or(0) < GetLevel();
    // The room's first level unlocks the slots.
    if (wasUpgraded)
        PopulateSlots();
}

void MainRoomPopulator::ObserveBuilding(const Ref<Building>& building) {
    // Does nothing if the building is already observed. Observing it again during a restart could log errors, because
    // the restart has already removed the objects that report changes to its prerequisites.
    if (observedBuilding.Get() == building.Get())
        return;
    observedBuilding = building;
    // A previous building stays observed, too. This does no harm, because the callback only updates the widget data.
    observations.Observe(PrerequisitesOf<BuildingExtension>(building), {this, &MainRoomPopulator::PopulateUpgradeable});
}

void MainRoomPopulator::PopulateUpgradeable() {
    widgetData["can_upgrade_room"] = homeStoreAdapter->CanUpgradeRoom(roomId);
    SetDirty();
}

// A change to the inventory can affect both what the upgrade needs and which furniture the slots
// offer, so both parts are refilled.
void MainRoomPopulator::OnInventoryUpdate() {
    PopulateUpgradeable();
    PopulateSlots();
}

void MainRoomPopulator::PopulateSlots() {
    const auto& configs = furnitureSlotSettings->slotConfigBySlotId;
    // Takes the furniture from the adapter. While the player visits another home, the stores still contain the player's
    // own furniture.
    EquippedSlots equipped;
    // Only slots with a piece are entered. With slots "a" and "b" configured and a piece in "a"
    // alone, `equipped` holds one entry, and "b" is missing rather than null.
    for (const auto& [slotId, config] : configs) {
        if (const Ref<UserEquipmentInstance> piece = homeStoreAdapter->GetEquipmentInstance(roomId, slotId))
            equipped.Set(slotId, piece);
    }
    // In the player's own home, a room has no slots before the player has its land.
    EquipmentSlotGroup slotDefinitions;
    if (ownLand || !IsOwnerMode())
        slotDefinitions = EquipmentUtils::GetEquipmentSlotItemViewsForEntity(EntityType::Land, roomId);
    // Lays the piece that the player is trying out over the equipped ones. This affects only what
    // is shown, because `equipped` is a local collection and the stores aren't touched.
    const EquippedSlots shownPieces = furniture->WithPreviewedPiece(std::move(equipped));
    const DictionaryRef slots;
    FurnitureSlotWidgetDataFactory::PopulateFurnitureSlots(
        EntityType::Land, roomId, shownPieces, slotDefinitions, configs, slots,
        /*locked=*/AwaitsRenovation(), /*preview=*/furniture->PreviewedPiece());
    widgetData["furniture_slots"] = slots;

    for (const auto& [slotId, slot] : slots)
        slot.AsDictionary()["furniture_info_enabled"] = homeStoreAdapter->IsRoomInfoAvailable(roomId);
    // The room shows a badge as soon as one of its slots has it. If one slot of three has
    // "can_fill_slot" set to true, the room's entry is true as well. During a visit all three
    // entries are false, whatever the slots contain.
    for (const char* badge : {"has_new_equipment", "can_fill_slot", "can_upgrade_slot"}) {
        const auto hasBadge = [&](const auto& slot) { return slot.value.AsDictionary().Get(badge) == Value(true); };
        widgetData[badge] = IsOwnerMode() && std::any_of(slots.begin(), slots.end(), hasBadge);
    }
    SetDirty();
}

void MainRoomPopulator::OnUserLandConstructionUpdate() {
    // During a visit there is no tracker, because the timers belong to the player's own
    // constructions. The timer data is then filled without one.
    const Ref<AbstractTimerTracker> tracker =
        IsOwnerMode() ? TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, roomId) : nullptr;
    const DictionaryRef timerData{{"navigation_link_params", widgetData.Get("navigation_link_params")}};
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(timerData, tracker);
    const bool isRunning = tracker && tracker->IsOngoing();
    // This method runs on each update of the construction, so the check for `constructionTracker`
    // ensures that one construction is observed and announced once. The member is set before the
    // observation begins, because `OnConstructionStateChanged` dereferences it.
    if (isRunning && !constructionTracker) {
        constructionTracker = tracker;
        tracker->ObserveState({this, &MainRoomPopulator::OnConstructionStateChanged});
        OnConstructionTimerStarted.Invoke();
    }
    // Updates whether the room can be upgraded, which is impossible while its construction is running.
    PopulateLand();
}

void MainRoomPopulator::OnConstructionStateChanged(TimerState state) {
    if (state != TimerState::STATE_FINISHED && state != TimerState::STATE_CLEANED)
        return;
    // Ends the observation at whichever of the two final states comes first, so that the other
    // doesn't report the completion again. The tracker is forgotten before the event is raised,
    // which lets the next construction be tracked.
    constructionTracker->RemoveStateObservation({this, &MainRoomPopulator::OnConstructionStateChanged});
    constructionTracker = nullptr;
    OnConstructionTimerCompleted.Invoke();
}

// The order of the checks matters. In a room without the focus, a tap on a slot counts as a tap on
// the room, whatever its arguments are. In a room awaiting renovation, it does nothing. Only after
// that is a missing slot id an error.
void MainRoomPopulator::DisplayFurnitureSlot(const ListRef& args) {
    if (!roomFocused)
        return roomController->OnRoomClicked();
    if (AwaitsRenovation())
        return;
    if (args.IsEmpty())
        throw ArgumentError("MainRoomPopulator.DisplayFurnitureSlotPreview - Must have at least one arg indicating the "
                            "slot to preview.");
    const auto slotId = args[0].AsOrDefault<std::string>();
    // The piece comes from the adapter, so a visitor sees the furniture of the home they are
    // visiting. It may be null for an empty slot, which `OnFurnitureSlotSelected` reports as
    // false.
    const Ref<UserEquipmentInstance> piece = homeStoreAdapter->GetEquipmentInstance(roomId, slotId);
    OnFurnitureSlotWillSelect.Invoke(slotId);
    furniture->PresentSlotPopup(*this, slotId, piece, /*isNeighbourHome=*/!IsOwnerMode());
    // A tap on one slot removes the badges for new furniture from all slots of the room. During a visit, the player's
    // own room keeps its badges.
    if (IsOwnerMode()) {
        for (const auto& [id, config] : furnitureSlotSettings->slotConfigBySlotId)
            EquipmentStore::Instance().MarkEquipmentPreviewedForSlot(EntityType::Land, /*slotId=*/id);
    }
    OnFurnitureSlotSelected.Invoke(slotId, piece != nullptr);
}

void MainRoomPopulator::OnCompleteUpgradeClicked() {
    // Ignores the tap if the construction is already being completed. The button may still be visible then, because the
    // widgets aren't updated during a renovation.
    if (isRenovationAnimationRunning || !CityService::IsBuildingUnderConstruction(roomId) ||
        UIHomeService::IsEndingConstruction(roomId))
        return;
    // The upgrade of a room to level 1 is its renovation.
    if (AwaitsRenovation()) {
        // Set before the event is raised, because an observer without an animation may call the
        // callback at once. If the flag were set afterwards, nothing would clear it and the
        // widgets would stay frozen.
        isRenovationAnimationRunning = true;
        OnRenovationStarted.Invoke({this, [this] { isRenovationAnimationRunning = false; }});
    }
    UIHomeService::CompleteConstruction(roomId, {this, &MainRoomPopulator::OnConstructionCompleted},
                                        {this, &MainRoomPopulator::OnCompletionRefused});
}

void MainRoomPopulator::OnConstructionCompleted() {
    // Reads the land from the store again instead of using `ownLand`. If the land is missing,
    // there is no burst, but `OnUpgradeCompleted` is still raised.
    if (const Ref<UserLandState> land = CityStore::Instance().userLands.Get(roomId))
        BurstRewardsInScene(UserLandStateExtension::GetLandUpgradeRewards(*land), burstingPosition);
    OnUpgradeCompleted.Invoke();
}

// Leaves the flag set, because only the observer's callback from `OnRenovationStarted` clears it.
// The widgets therefore stay as they are until the observer has ended its animation.
void MainRoomPopulator::OnCompletionRefused(const Value&, const std::string&) {
    if (isRenovationAnimationRunning)
        OnRenovationFailed.Invoke();
}

void MainRoomPopulator::OnCollectResource(const Handle<SceneNode>& origin) {
    // Captures only `origin` and not the populator, so the answer can arrive after the room is
    // gone. An answer without a packet shows no rewards.
    const auto onCollected = [origin](const Ref<RewardCollectingPacket>& packet) {
        if (packet)
            BurstRewardsInScene(packet->collectedRewards, origin);
    };
    ResourceAPI::CollectProducedResources(static_cast<int>(tapToCollectResourceType), onCollected,
                                          GetPlayerFacingFailureCallback());
}

// Registers the type when the program starts, together with `Wire`, which supplies the handles
// that the XML left empty.
const Registration mainRoomPopulator([](TypeRegistry& types) {
    types.Add<MainRoomPopulator>().Wire(&MainRoomPopulator::Wire);
});

} // namespace Pellory

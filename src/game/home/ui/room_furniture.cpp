/*
 * Connects a room with the furniture preview in `ObserverStore` and opens one of two popups for a
 * furniture slot. The store entry is found by a key made from the entity type and id. A change
 * there first replaces the local reference and then runs the room's callback, which can ask for
 * the slots with the previewed piece laid over them. In the other direction, the popups report
 * swaps, purchases, upgrades and recycling through callbacks that raise the matching events on the
 * `FurnitureSlotEvents` object of the caller.
 */
#include "game/home/ui/room_furniture.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Returns options whose callbacks let the room react to the player's actions, such as a purchase.
FurnitureSlotPreviewPopupPopulator::Options OptionsWithCallbacksTo(FurnitureSlotEvents* events) {
    using Piece = const Ref<UserEquipmentInstance>&;
    // A change of 0 or less raises no event, so listeners hear of gains only.
    const auto onSwapped = [events](Piece oldPiece, Piece newPiece) {
        const float statusChange = EquipmentService::StatusChangeBetweenEquipment(oldPiece, newPiece);
        if (statusChange > 0)
            events->OnFurnitureSlotStatusGained.InvokeIfSet(SaturatingCast<int>(statusChange));
    };
    // A purchase also counts as a swap. Listeners get the status gain, if there is one, before the
    // purchase event.
    const auto onPurchased = [events, onSwapped](Piece oldPiece, Piece newPiece) {
        onSwapped(oldPiece, newPiece);
        events->OnFurniturePurchased.InvokeIfSet();
    };
    // Unlike a swap, this passes the number on without a check, so listeners can also receive 0.
    const auto onUpgraded = [events](EquipmentProgressionType, int gainedStatus) {
        events->OnFurnitureSlotStatusGained.InvokeIfSet(gainedStatus);
    };
    const auto onRecycled = [events](const std::vector<Ref<Reward>>& rewards) {
        events->OnFurnitureRecycled.InvokeIfSet(rewards);
    };
    // The lambdas hold `events` as a plain pointer, so that object must still exist whenever the
    // popup runs one of them.
    return {
        .onSecondaryViewPresented = {events, [events] { events->OnFurnitureSlotSecondaryViewPresented.InvokeIfSet(); }},
        .onSecondaryViewDismissed = {events, [events] { events->OnFurnitureSlotSecondaryViewDismissed.InvokeIfSet(); }},
        .onSwapped = {events, onSwapped},
        .onPurchased = {events, onPurchased},
        .onUpgraded = {events, onUpgraded},
        .onRecycled = {events, onRecycled}};
}

} // namespace

RoomFurniture::RoomFurniture(EntityType entityType, int entityId, Callback<> onPreviewChanged)
    : entityType(entityType), entityId(entityId), onPreviewChanged(std::move(onPreviewChanged)) {}

RoomFurniture::~RoomFurniture() = default;

// Stores the value that `Observe` returns, so that a preview which began before this object
// existed is known from the start.
void RoomFurniture::OnConstructed() {
    const std::string key = UIEquipmentService::GetLocalEquipmentInstancePreviewKey(entityType, entityId);
    const Value currentPreview =
        ObserverStore::Instance().Observe(key, {this, &RoomFurniture::OnPreviewEquipmentUpdate});
    previewEquipment = currentPreview.AsOrDefault<Ref<EquipmentPreviewDatum>>();
}

void RoomFurniture::OnPreviewEquipmentUpdate(const Value&, const Value& newValue) {
    const auto previous = std::exchange(previewEquipment, newValue.AsOrDefault<Ref<EquipmentPreviewDatum>>());
    // By now the field holds the new preview, so the callback can read it through
    // `PreviewedPiece`. A change from null to null is skipped because the room would look the
    // same.
    if (previous || previewEquipment)
        onPreviewChanged();
}

// The previewed piece replaces whatever is in its target slot. The result is returned, so the
// caller has to use it instead of the slots it passed in.
EquippedSlots RoomFurniture::WithPreviewedPiece(EquippedSlots slots) const {
    if (previewEquipment)
        slots.Set(previewEquipment->targetSlot, previewEquipment->instance);
    return slots;
}

void RoomFurniture::PresentSlotPopup(FurnitureSlotEvents& events, const std::string& slotId,
                                     const Ref<UserEquipmentInstance>& piece, bool isNeighbourHome,
                                     const Callback<>& onWillPresent) const {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    const Callback<> onHidden{&events, [&events] { events.OnFurnitureSlotHidden.Invoke(); }};
    FurnitureSlotPreviewPopupPopulator::Options options = OptionsWithCallbacksTo(&events);
    options.showsOtherPlayersHome = isNeighbourHome;
    // In the player's own home, the popup reads the furniture from the store.
    options.otherPlayersPiece = isNeighbourHome ? piece : nullptr;
    // An empty slot in another player's home still opens the preview popup, because the list of
    // furniture is meant for the player's own slots. Only an empty slot at home reaches the second
    // branch.
    if (piece || isNeighbourHome) {
        const ListRef args = FurnitureSlotPreviewPopupPopulator::BuildArgs(entityType, entityId, slotId, options);
        ViewManager::Instance().PresentView(views.viewFurnitureSlotPreviewPopup, onWillPresent, onHidden, args);
    } else {
        const ListRef args = FurnitureSlotInventoryPopupPopulator::BuildArgs(entityType, entityId, slotId,
                                                                             options.onSwapped, options.onPurchased);
        ViewManager::Instance().PresentView(views.viewFurnitureSlotInventoryPopup, onWillPresent, onHidden, args);
    }
}

} // namespace Pellory

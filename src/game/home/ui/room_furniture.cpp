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

/// Returns options with which the slot's popup reports the player's actions to the room.
FurnitureSlotPreviewPopupPopulator::Options OptionsReportingTo(FurnitureSlotEvents* room) {
    using Piece = const Ref<UserEquipmentInstance>&;
    const auto onSwapped = [room](Piece oldPiece, Piece newPiece) {
        const float statusChange = EquipmentService::StatusChangeBetweenEquipment(oldPiece, newPiece);
        if (statusChange > 0)
            room->OnFurnitureSlotStatusGained.InvokeIfSet(SaturatingCast<int>(statusChange));
    };
    const auto onPurchased = [room, onSwapped](Piece oldPiece, Piece newPiece) {
        onSwapped(oldPiece, newPiece);
        room->OnFurniturePurchased.InvokeIfSet();
    };
    const auto onUpgraded = [room](EquipmentProgressionType, int gainedStatus) {
        room->OnFurnitureSlotStatusGained.InvokeIfSet(gainedStatus);
    };
    const auto onRecycled = [room](const std::vector<Ref<Reward>>& rewards) {
        room->OnFurnitureRecycled.InvokeIfSet(rewards);
    };
    return {.onSecondaryViewPresented = {room, [room] { room->OnFurnitureSlotSecondaryViewPresented.InvokeIfSet(); }},
            .onSecondaryViewDismissed = {room, [room] { room->OnFurnitureSlotSecondaryViewDismissed.InvokeIfSet(); }},
            .onSwapped = {room, onSwapped},
            .onPurchased = {room, onPurchased},
            .onUpgraded = {room, onUpgraded},
            .onRecycled = {room, onRecycled}};
}

} // namespace

RoomFurniture::RoomFurniture(EntityType entityType, int entityId, Callback<> onPreviewChanged)
    : entityType(entityType), entityId(entityId), onPreviewChanged(std::move(onPreviewChanged)) {}

RoomFurniture::~RoomFurniture() = default;

void RoomFurniture::OnConstructed() {
    const std::string key = UIEquipmentService::GetLocalEquipmentInstancePreviewKey(entityType, entityId);
    const Value currentPreview =
        ObserverStore::Instance().Observe(key, {this, &RoomFurniture::OnPreviewEquipmentUpdate});
    previewEquipment = currentPreview.AsOr<Ref<EquipmentPreviewDatum>>();
}

void RoomFurniture::OnPreviewEquipmentUpdate(const Value&, const Value& newValue) {
    const auto previous = std::exchange(previewEquipment, newValue.AsOr<Ref<EquipmentPreviewDatum>>());
    if (previous || previewEquipment)
        onPreviewChanged();
}

EquippedSlots RoomFurniture::WithPreviewedPiece(EquippedSlots slots) const {
    if (previewEquipment)
        slots.Set(previewEquipment->targetSlot, previewEquipment->instance);
    return slots;
}

void RoomFurniture::PresentSlotPopup(FurnitureSlotEvents& room, const std::string& slotId,
                                     const Ref<UserEquipmentInstance>& piece, bool isNeighbourHome,
                                     const Callback<>& onWillPresent) const {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    const Callback<> onHidden{&room, [&room] { room.OnFurnitureSlotHidden.Invoke(); }};
    FurnitureSlotPreviewPopupPopulator::Options options = OptionsReportingTo(&room);
    options.showsOtherPlayersHome = isNeighbourHome;
    // In the player's own home, the popup reads the furniture from the store.
    options.otherPlayersPiece = isNeighbourHome ? piece : nullptr;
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

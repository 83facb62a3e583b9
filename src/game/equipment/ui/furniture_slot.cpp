/*
 * Reads and changes what one slot of a hero or room holds, and controls how the home shows the
 * slot. Changes go through `UIEquipmentService`, and the closing steps run in its callbacks: they
 * play a sound and dismiss the layer of the popup that started the change. The slot stores only
 * its identity, so its current piece is read from the store each time.
 */
#include "game/equipment/ui/furniture_slot.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/home/ui/home_event.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

void CloseAllViewsInLayerOf(ViewHash popup) {
    // If no layer is found for the popup, nothing is dismissed.
    if (const auto layer = ViewManager::Instance().GetLayerFromView(popup))
        ViewManager::Instance().DismissAllViewsInLayer(*layer);
}

} // namespace

Ref<UserEquipmentInstance> FurnitureSlot::Piece() const {
    return EquipmentStore::Instance().GetEquipmentInSlot(entityType, entityId, slotId);
}

std::string FurnitureSlot::Name() const {
    const Ref<EquipmentSlotItemView> slot = EquipmentUtils::GetSlotItemViewForSlotId(slotId);
    // Falls back to the id twice: when the slot has no view record, and when the record has no
    // name.
    return slot ? EquipmentSlotItemViewExtension::GetSlotNameOrDefault(*slot, slotId) : slotId;
}

void FurnitureSlot::MoveCameraToSlot(ViewHash popupToKeep) const {
    ViewManager::Instance().DismissAllViewsAboveLayer(PelloryViewConstants::LayerOverlay(), popupToKeep);
    UIEquipmentService::SelectEquipmentSlot(entityType, entityId, slotId, /*isEquipmentEquipped=*/false);
}

void FurnitureSlot::MoveCameraBack() const {
    const int landId = EquipmentService::GetLandIdForEquipmentEntity(entityType, entityId);
    // The data is empty each time, so `forceDiff` makes a repeated event count as a change.
    ObserverStore::Instance().SetObservableData(HomeEvent::GetHideFurnitureSlotEventName(landId), /*data=*/{},
                                                /*forceDiff=*/true);
}

void FurnitureSlot::DimSurroundings() const {
    // There may be no vignette controller, and then dimming is skipped.
    if (VignetteController* vignette = VignetteController::TryInstance())
        vignette->FocusOnLocal(slotId);
}

void FurnitureSlot::EndDimming() {
    if (VignetteController* vignette = VignetteController::TryInstance())
        vignette->UnfocusFromLocal();
}

ViewHash FurnitureSlot::PopupOf(const ViewWidgetPopulator& view) {
    return ViewManager::Instance().GetRootView(view.GetViewController()->viewHash);
}

void FurnitureSlot::Fill(int64_t instanceId, const FurnitureChangeCallback& onFilled, ViewHash popupToClose) const {
    const Ref<UserEquipmentInstance> newPiece = EquipmentStore::Instance().userEquipmentInstances.Get(instanceId);
    const Ref<Equipment> equipment =
        newPiece ? UserEquipmentInstanceExtension::GetEquipmentTechTree(*newPiece) : nullptr;
    // `onFilled` isn't called in this case, and the popup stays open.
    if (!equipment)
        return;
    // Read before the change, because afterwards the slot returns the new piece.
    const Ref<UserEquipmentInstance> previousPiece = Piece();
    // Captures copies of parameters and locals but no member, so it can outlive this slot object.
    const auto finish = [=] {
        onFilled.InvokeIfSet(previousPiece, newPiece);
        AudioController::Play("stinger.furniture.place");
        CloseAllViewsInLayerOf(popupToClose);
    };
    // Both functions refuse a piece that is already in use.
    if (previousPiece)
        UIEquipmentService::EquipReplaceChecked(equipment->equipmentType, previousPiece->instanceId, instanceId,
                                                entityId, slotId, finish);
    else
        UIEquipmentService::EquipChecked(equipment->equipmentType, instanceId, entityId, slotId, finish);
}

void FurnitureSlot::PutAway(const UserEquipmentInstance& piece, ViewHash popupToClose) const {
    // Only `piece` decides what is unequipped; the fields of this slot play no part.
    UIEquipmentService::UnequipChecked(piece, [popupToClose] {
        AudioController::Play("stinger.furniture.store");
        CloseAllViewsInLayerOf(popupToClose);
    });
}

} // namespace Pellory

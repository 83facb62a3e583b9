/*
 * Runs a bubble for one owned piece, from which the player can put it into a slot or take it out
 * of use. Setup stores the slot and the piece's id; the content is then filled at once, and again
 * when the store's entry for that id changes. Filling and both equip buttons look the piece up by
 * id instead of keeping it. Filling also records whether the piece may go into the slot, and the
 * equip button relies on this result.
 */
#include "game/equipment/ui/furniture_item_tap_preview_inventory_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Pieces = UserEquipmentInstanceExtension;

} // namespace

void FurnitureItemTapPreviewInventoryChildPopulator::RuntimeInitialize() {
    using Self = FurnitureItemTapPreviewInventoryChildPopulator;
    // `Refill` replaces this content. If the store has no piece with the id, `Refill` returns
    // early and the loading cell stays.
    FurnitureWidgetDataFactory::PopulateLoadingCell(widgetData);
    AddCallback("details_btn", &Self::OnDetailsClicked);
    AddCallback("equip_btn", &Self::OnEquipClicked);
    AddCallback("unequip_btn", &Self::OnUnequipClicked);
}

void FurnitureItemTapPreviewInventoryChildPopulator::RuntimeSetup(const ListRef& args) {
    // The order must match `BuildArgs`: entity type, entity id, slot id, instance id, callback.
    ReadArguments(args, targetSlot.entityType, targetSlot.entityId, targetSlot.slotId, equipmentInstanceId,
                  onEquipmentEquipped);
}

void FurnitureItemTapPreviewInventoryChildPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&FurnitureItemTapPreviewInventoryChildPopulator::Refill,
                       KeyIn(EquipmentStore::Instance().userEquipmentInstances, equipmentInstanceId));
}

Ref<UserEquipmentInstance> FurnitureItemTapPreviewInventoryChildPopulator::Piece() const {
    return EquipmentStore::Instance().userEquipmentInstances.Get(equipmentInstanceId);
}

void FurnitureItemTapPreviewInventoryChildPopulator::Refill() {
    const Ref<UserEquipmentInstance> piece = Piece();
    // Without a piece, the widget data and `isEligibleToEquip` keep their earlier values.
    if (!piece)
        return;
    const auto& [entityType, entityId, slotId] = targetSlot;
    FurnitureWidgetDataFactory::PopulateEquipmentInstanceForSlot(widgetData, *piece, entityType, entityId, slotId);
    isEligibleToEquip = Pieces::IsEligibleToEquip(*piece, entityType, entityId, slotId);
    widgetData["is_eligible"] = isEligibleToEquip;
    // Any piece in the target slot selects the swap text, even if it is this piece. An empty slot
    // selects the equip text.
    widgetData["furniture_item_equip_btn_text"] = targetSlot.Piece() ? swapModeButtonText : equipModeButtonText;
}

void FurnitureItemTapPreviewInventoryChildPopulator::OnDetailsClicked() {
    ViewManager::Instance().PresentView(
        detailsView, {targetSlot.entityType, targetSlot.entityId, targetSlot.slotId, equipmentInstanceId});
}

void FurnitureItemTapPreviewInventoryChildPopulator::OnEquipClicked() {
    const Ref<UserEquipmentInstance> piece = Piece();
    // `Fill` checks the tech tree too. Checking it here as well keeps the toast and the
    // confirmation from appearing for a piece that `Fill` would ignore.
    if (!piece || !Pieces::GetEquipmentTechTree(*piece))
        return;
    // Uses the result of the last `Refill`, so the click agrees with the `is_eligible` value in
    // the widget data.
    if (!isEligibleToEquip)
        return ShowLevelRequired(*piece);
    // Copies what it needs, because this bubble may have closed before the slot is filled.
    const auto fillSlot = [slot = targetSlot, id = equipmentInstanceId, popupToClose = FurnitureSlot::PopupOf(*this)](
                              const FurnitureChangeCallback& onEquipped) { slot.Fill(id, onEquipped, popupToClose); };
    // An unused piece gives false, and so does one in the target slot. A piece in slot A while the
    // target is slot B gives true, because it is equipped, but not to the target.
    const bool isInOtherSlot =
        Pieces::IsEquipped(*piece) &&
        !Pieces::IsEquippedTo(*piece, targetSlot.entityType, targetSlot.entityId, targetSlot.slotId);
    if (!isInOtherSlot)
        return fillSlot(onEquipmentEquipped);
    // Doesn't pass `onEquipmentEquipped` to `fillSlot`. This callback shows the status that the player gains by using a
    // piece, but this piece was already in use in another slot.
    const auto moveFromOtherSlot = [piece, fillSlot] {
        // The piece must be out of its old slot first, because `Fill` takes an unequipped piece.
        // That is why filling is the callback of unequipping.
        UIEquipmentService::UnequipChecked(*piece, [fillSlot] { fillSlot(/*onEquipped=*/{}); });
    };
    ConfirmationPopupController::Instance().Show(
        unequipConfirmationTitle, Format(unequipConfirmationMessageFormat, Pieces::GetAttachedEntityName(*piece)),
        moveFromOtherSlot, unequipConfirmationContinueButtonText, unequipConfirmationCancelButtonText);
}

void FurnitureItemTapPreviewInventoryChildPopulator::ShowLevelRequired(const UserEquipmentInstance& piece) const {
    const auto& [entityType, entityId, slotId] = targetSlot;
    // With level 5 and an entity named Kitchen, the toast ends in "requires level 5 Kitchen."
    const int level = Pieces::GetMinEquippingEntityLevel(piece, entityType, entityId, slotId);
    PelloryToastManager::Instance().ShowToastToPlayer(
        ToastType::EquipmentEquippingError, Format(LocalizedString("Equipping this furniture requires level {0} {1}."),
                                                   level, EquipmentUtils::GetEntityName(entityType, entityId)));
}

void FurnitureItemTapPreviewInventoryChildPopulator::OnUnequipClicked() {
    if (const Ref<UserEquipmentInstance> piece = Piece())
        targetSlot.PutAway(*piece, FurnitureSlot::PopupOf(*this));
}

void FurnitureItemTapPreviewInventoryChildPopulator::Describe(
    Fields<FurnitureItemTapPreviewInventoryChildPopulator>& fields) {
    using Self = FurnitureItemTapPreviewInventoryChildPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detailsView", &Self::detailsView)
        .Add("takeTitle", &Self::unequipConfirmationTitle)
        .Add("takeMessage", &Self::unequipConfirmationMessageFormat)
        .Add("takeText", &Self::unequipConfirmationContinueButtonText)
        .Add("leaveText", &Self::unequipConfirmationCancelButtonText)
        .Add("equipText", &Self::equipModeButtonText)
        .Add("swapText", &Self::swapModeButtonText);
}

const Registration furnitureItemTapPreviewInventoryChildPopulator([](TypeRegistry& types) {
    types.Add<FurnitureItemTapPreviewInventoryChildPopulator>();
});

} // namespace Pellory

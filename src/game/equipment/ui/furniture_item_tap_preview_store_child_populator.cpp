/*
 * Offers one product for a slot and, when it is bought, puts the new piece straight into that
 * slot. The content is refilled when the unlock step for buying, the product's prerequisites or
 * the player's balances change. Buying runs in two stages: the purchase delivers a piece, and its
 * id then goes to `FurnitureSlot::Fill`, which calls the purchase callback once the slot is
 * filled.
 */
#include "game/equipment/ui/furniture_item_tap_preview_store_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/inventory/model/player_balances.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void FurnitureItemTapPreviewStoreChildPopulator::RuntimeInitialize() {
    AddCallback("on_detail", [this] { ViewManager::Instance().PresentView(detailsView, {equipmentProduct}); });
    AddCallback("on_buy", &FurnitureItemTapPreviewStoreChildPopulator::OnBuy);
}

void FurnitureItemTapPreviewStoreChildPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetSlot.entityType, targetSlot.entityId, targetSlot.slotId, equipmentProduct,
                  onEquipmentPurchased);
    // The step depends on the entity type, so the observer can't be registered before the
    // arguments are read.
    UIEquipmentService::RegisterUnlockStepObserver(UIEquipmentService::BuyFurnitureUnlockStep(targetSlot.entityType),
                                                   {this, [this](bool /*isUnlocked*/) { Refill(); }});
}

void FurnitureItemTapPreviewStoreChildPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&FurnitureItemTapPreviewStoreChildPopulator::Refill,
                       PrerequisitesOf<EquipmentProductExtension>(equipmentProduct), PlayerBalances);
}

void FurnitureItemTapPreviewStoreChildPopulator::Refill() {
    FurnitureWidgetDataFactory::PopulateEquipmentProductForSlot(widgetData, equipmentProduct, targetSlot.entityType,
                                                                targetSlot.entityId, targetSlot.slotId);
    SetDirty();
}

void FurnitureItemTapPreviewStoreChildPopulator::OnBuy() {
    const Ref<Equipment> equipment = EquipmentProductExtension::GetEquipmentTechTree(*equipmentProduct);
    // The purchase needs the equipment type from this record, so nothing is bought without it.
    if (!equipment)
        return;
    // Captures copies and finds the popup now, because this bubble may be gone when the purchase
    // completes.
    const auto fillSlot = [slot = targetSlot, onFilled = onEquipmentPurchased,
                           popupToClose = FurnitureSlot::PopupOf(*this)](const Ref<UserEquipmentInstance>& piece) {
        // `Fill` looks the piece up in the store by this id, so it must already be there when this
        // runs. Otherwise the slot stays as it was.
        slot.Fill(piece->instanceId, onFilled, popupToClose);
    };
    UIEquipmentService::Buy(equipment->equipmentType, *equipmentProduct, fillSlot);
}

void FurnitureItemTapPreviewStoreChildPopulator::Describe(Fields<FurnitureItemTapPreviewStoreChildPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("detailsView", &FurnitureItemTapPreviewStoreChildPopulator::detailsView);
}

const Registration furnitureItemTapPreviewStoreChildPopulator([](TypeRegistry& types) {
    types.Add<FurnitureItemTapPreviewStoreChildPopulator>();
});

} // namespace Pellory

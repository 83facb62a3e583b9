/*
 * Fills the gift bubble with the data of one piece and wires its buttons for details, gifting and
 * dismissal. The callbacks are registered before the arguments arrive, so they read the members
 * only when the player taps. Once the piece is known, `Refill` runs at once and again when the
 * piece's entry in `EquipmentStore` changes, which keeps `equipmentInstance` current for the
 * buttons.
 */
#include "game/equipment/ui/gift_furniture_item_tap_preview_inventory_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/groups/ui/gifts/gift_message_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void GiftFurnitureItemTapPreviewInventoryChildPopulator::Describe(
    Fields<GiftFurnitureItemTapPreviewInventoryChildPopulator>& fields) {
    using Self = GiftFurnitureItemTapPreviewInventoryChildPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("detailsView", &Self::detailsView)
        .Add("giftView", &Self::giftView)
        .Add("inUseTitle", &Self::inUseConfirmationTitle)
        .Add("inUseMessage", &Self::inUseConfirmationMessageFormat);
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::RuntimeInitialize() {
    // The arguments, and with them the piece, only arrive later.
    FurnitureWidgetDataFactory::PopulateLoadingCell(widgetData);
    AddCallback("on_details", [this] {
        ViewManager::Instance().PresentView(detailsView, FurnitureDetailDialogPopulator::BuildArgs(*equipmentInstance));
    });
    AddCallback("on_gift", &GiftFurnitureItemTapPreviewInventoryChildPopulator::OnGift);
    AddCallback("on_dismiss", [this] { onDismissAction.InvokeIfSet(); });
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    // Registers the names from `RuntimeInitialize` with callbacks that do nothing, because the
    // real ones need a piece. A new button needs its name in both places.
    for (const char* name : {"on_details", "on_gift", "on_dismiss"})
        AddCallback(name, [] {});
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::RuntimeSetup(const ListRef& args) {
    // The order must match `BuildArgs`: the piece, the recipient, the dismissal callback.
    ReadArguments(args, equipmentInstance, targetUser, onDismissAction);
    if (!equipmentInstance)
        throw ArgumentError("The preview of a gift needs a piece of furniture.");
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::StartRuntimePopulating() {
    // Observes only this piece's entry. The key stays right after a refill, since `Refill` looks
    // the new object up by the same id.
    CallNowAndOnChange(&GiftFurnitureItemTapPreviewInventoryChildPopulator::Refill,
                       KeyIn(EquipmentStore::Instance().userEquipmentInstances, equipmentInstance->instanceId));
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::Refill() {
    const auto piece = EquipmentStore::Instance().userEquipmentInstances.Get(equipmentInstance->instanceId);
    // If the player no longer has the piece, the preview shows it as it was until the preview closes.
    if (!piece)
        return;
    // Replaces the object, so that `OnGift` tests whether the current piece is in use, not the one
    // from the arguments.
    equipmentInstance = piece;
    FurnitureWidgetDataFactory::PopulateEquipmentInstance(widgetData, *piece);
}

void GiftFurnitureItemTapPreviewInventoryChildPopulator::OnGift() {
    const UserEquipmentInstance& piece = *equipmentInstance;
    // Captures the view and the arguments by value, because the player may confirm the popup long
    // after this method has returned.
    const auto openGiftMessageView =
        [view = giftView,
         args = GiftMessagePopulator::BuildArgs(targetUser, RewardType::EQUIPMENT, static_cast<int>(piece.equipmentId),
                                                piece.instanceId)] { ViewManager::Instance().PresentView(view, args); };
    // A piece that no hero or room uses needs no confirmation.
    if (!UserEquipmentInstanceExtension::IsEquipped(piece))
        return openGiftMessageView();
    ConfirmationPopupController::Instance().Show(
        inUseConfirmationTitle,
        Format(inUseConfirmationMessageFormat, UserEquipmentInstanceExtension::GetAttachedEntityName(piece)),
        openGiftMessageView, LocalizedString("OK"), LocalizedString("Cancel"));
}

const Registration giftFurnitureItemTapPreviewInventoryChildPopulator([](TypeRegistry& types) {
    types.Add<GiftFurnitureItemTapPreviewInventoryChildPopulator>();
});

} // namespace Pellory

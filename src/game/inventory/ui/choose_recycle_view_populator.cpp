/*
 * Shows the furniture of one equipment type by slot and collects the pieces to recycle. Refill
 * builds the cells from the equipment store, at the start and after each change of the owned
 * equipment, and records each cell by instance id. A tap reaches OnFurnitureSelected, which
 * decides whether the choice may change, and SetSelected then updates the selection and the
 * recorded cell together. The selection outlives a refill, and OnRecycle hands the same object to
 * the confirmation view.
 */
#include "game/inventory/ui/choose_recycle_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/inventory/ui/mass_recycle_confirmation_populator.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ChooseRecycleViewPopulator::Describe(Fields<ChooseRecycleViewPopulator>& fields) {
    using Self = ChooseRecycleViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("confirmation", &Self::massRecycleConfirmationView)
        .Add("razezeTitle", &Self::razezeTitleText)
        .Add("homeTitle", &Self::homeTitleText)
        .Add("inUseTitle", &Self::inUseTitleText)
        .Add("inUseMessage", &Self::inUseMessageText);
}

void ChooseRecycleViewPopulator::RuntimeInitialize() {
    AddCallback("on_furniture_selected", &ChooseRecycleViewPopulator::OnFurnitureSelected);
    AddCallback("on_recycle", &ChooseRecycleViewPopulator::OnRecycle);
}

void ChooseRecycleViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, equipmentType, slotId);
    // StartRuntimePopulating treats anything other than LAND as HERO when it picks the title, so
    // other types must be refused here.
    if (equipmentType != EquipmentTypes::LAND && equipmentType != EquipmentTypes::HERO)
        throw ArgumentError("EquipmentType not passed in correctly!");
}

void ChooseRecycleViewPopulator::StartRuntimePopulating() {
    widgetData["title_text"] = (equipmentType == EquipmentTypes::LAND ? homeTitleText : razezeTitleText).ToString();
    CallNowAndOnChange(&ChooseRecycleViewPopulator::Refill, EquipmentStore::Instance().userEquipmentInstances);
}

void ChooseRecycleViewPopulator::Refill() {
    // Pieces that have left the store, for example after recycling, must leave the selection
    // before the cells and the count are made from it. Otherwise the count would include pieces
    // that the player no longer owns.
    const auto isGone = [](int64_t id) { return !EquipmentStore::Instance().userEquipmentInstances.Contains(id); };
    for (const int64_t id : selectedEquipment->pieces.Keys()) {
        if (isGone(id))
            selectedEquipment->pieces.Remove(id);
    }
    equipmentInstanceIdToWidgetDictionary.Clear();
    const auto isForSlot = [this](const Equipment& equipment) {
        // An unset slotId lets the furniture of every slot through.
        return !slotId || equipment.equipability->requiredSlotId == slotId;
    };
    const CellList list;
    for (auto& [slotName, pieces] : EquipmentUtils::GetPiecesBySlotName(equipmentType, isForSlot)) {
        list.Add("category_title", {{"title_text", slotName}});
        Sort(pieces, [](const PieceRef& a, const PieceRef& b) {
            return UserEquipmentInstanceExtension::CompareEquipment(*a, *b);
        });
        for (const PieceRef& piece : pieces) {
            const DictionaryRef cell = CellOf(piece);
            // The map and the list hold the same cell, so SetSelected can later change is_selected
            // through the map without rebuilding the list.
            equipmentInstanceIdToWidgetDictionary.Set(piece->instanceId, cell);
            list.Add("recycle_furniture", cell);
        }
    }
    widgetData["furniture_list"] = list;
    widgetData["is_empty"] = list.IsEmpty();
    widgetData["choose_amount"] = selectedEquipment->pieces.Count();
}

DictionaryRef ChooseRecycleViewPopulator::CellOf(const PieceRef& piece) {
    const DictionaryRef cell = FurnitureWidgetDataFactory::PopulateUserEquipmentInstance(piece);
    // Reads the mark from the selection, because the cells are new after each refill and would
    // otherwise lose it.
    cell["is_selected"] = selectedEquipment->pieces.Contains(piece->instanceId);
    cell["equipment_instance_id"] = piece->instanceId;
    cell["data_identifier"] = piece->instanceId;
    cell["furniture_name"] = UserEquipmentInstanceExtension::GetName(*piece);
    return cell;
}

void ChooseRecycleViewPopulator::OnFurnitureSelected(const Value& argument) {
    const PieceRef piece = argument.AsOrDefault<PieceRef>();
    if (!piece)
        return;
    // Deselecting comes before the check of the cap, so that with 200 pieces selected the player
    // can still remove one. Selecting a 201st piece only shows the toast.
    if (selectedEquipment->pieces.Contains(piece->instanceId))
        return SetSelected(piece, /*isSelected=*/false);
    if (selectedEquipment->pieces.Count() >= EQUIPMENT_SELECTION_CAP)
        return PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::Generic, LocalizedString("Equipment selection cap reached. Please recycle the selected "
                                                "furniture first before selecting more."));
    if (!UserEquipmentInstanceExtension::IsEquipped(*piece))
        return SetSelected(piece, /*isSelected=*/true);
    // Nothing is selected until the player confirms. The lambda holds its own reference to the
    // piece, which the callback needs after this function has returned.
    ConfirmationPopupController::Instance().Show(inUseTitleText, inUseMessageText,
                                                 {this, [=, this] { SetSelected(piece, /*isSelected=*/true); }},
                                                 LocalizedString("OK"), LocalizedString("Cancel"));
}

void ChooseRecycleViewPopulator::SetSelected(const PieceRef& piece, bool isSelected) {
    // The list may no longer contain the piece, because it may have been sold while the player was asked to confirm.
    const DictionaryRef* cell = equipmentInstanceIdToWidgetDictionary.Find(piece->instanceId);
    // Returning before the selection changes keeps a piece without a cell out of what OnRecycle
    // passes on.
    if (!cell)
        return;
    cell->Set("is_selected", isSelected);
    if (isSelected)
        selectedEquipment->pieces.Set(piece->instanceId, piece);
    else
        selectedEquipment->pieces.Remove(piece->instanceId);
    widgetData["choose_amount"] = selectedEquipment->pieces.Count();
    SetDirty();
}

void ChooseRecycleViewPopulator::OnRecycle() {
    if (!selectedEquipment->pieces.IsEmpty())
        ViewManager::Instance().PresentView(
            massRecycleConfirmationView, MassRecycleConfirmationPopulator::BuildArgs(selectedEquipment, equipmentType));
}

const Registration chooseRecycleViewPopulator([](TypeRegistry& types) { types.Add<ChooseRecycleViewPopulator>(); });

} // namespace Pellory

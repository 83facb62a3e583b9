#include "game/groups/ui/choose_gift_populator.h"

#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/gift_furniture_item_tap_preview_inventory_child_populator.h"
#include "game/groups/ui/gifts/gift_message_populator.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

ValueList ItemTabs() {
    std::vector<InventoryItemDatum> items;
    for (const auto& [id, count] : ItemStore::Instance().userItems) {
        const Ref<CounterUnit> item = InventoryService::GetItem(id);
        if (item && item->isGiftable && InventoryService::GetOwnedCount(id) > 0)
            items.push_back(InventoryItemDatumExtension::FromCounterUnit(*item));
    }
    Sort(items);
    const ValueList cells;
    for (const InventoryItemDatum& item : items) {
        const ValueDictionary cell =
            InventoryWidgetDataFactory::PopulateInventoryItemWidgetData(item, /*canBuy=*/false, /*canUse=*/false);
        cell["can_gift"] = true;
        cells.Add(cell);
    }
    if (cells.IsEmpty())
        return {};
    return {InventoryWidgetDataFactory::PopulateCategoryTab(
        LocalizedString("All"), "UI/Layouts/Inventory/CategoryTabPage", {{"inventory_item_list", cells}})};
}

} // namespace

void ChooseGiftPopulator::Describe(Fields<ChooseGiftPopulator>& fields) {
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("giftView", &ChooseGiftPopulator::giftView)
        .Add("furnitureChildView", &ChooseGiftPopulator::furnitureChildView);
}

void ChooseGiftPopulator::RuntimeInitialize() {
    using Self = ChooseGiftPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_main_tab_page_changed", &Self::OnMainTabPageChanged);
    AddCallback("on_tab_page_changed", &Self::ClearChildView);
    AddCallback("on_filter_update", &Self::ClearChildView);
    AddCallback("on_gift", &Self::OnGiveItem);
    AddCallback("on_furniture_selected", &Self::OnFurnitureSelected);
}

void ChooseGiftPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, targetUser);
}

void ChooseGiftPopulator::StartRuntimePopulating() {
    // What an open preview shows may have gone while this view was hidden.
    ClearChildView();
    auto& pieces = EquipmentStore::Instance().userEquipmentInstances;
    observations.Observe(pieces, {this, &ChooseGiftPopulator::ClearChildView});
    KeepFilled(&ChooseGiftPopulator::PopulateTopLevelTabs, ItemStore::Instance().userItems, pieces);
}

void ChooseGiftPopulator::PopulateTopLevelTabs() {
    const ValueDictionary items = InventoryWidgetDataFactory::PopulateTopLevelTab(ItemTabs());
    items["selected_tab_index"] = 0;
    const ValueList tabs{
        items,
        InventoryWidgetDataFactory::PopulateTopLevelTab(
            FurnitureWidgetDataFactory::PopulateSectionedUserEquipmentSlotGroups(EquipmentTypes::LAND)),
        InventoryWidgetDataFactory::PopulateTopLevelTab(FurnitureWidgetDataFactory::PopulateUserEquipmentSlotGroups(
            EquipmentTypes::HERO, PelloryEquipmentExtension::IsGiftable)),
    };
    widgetData["tabs"] = tabs;
    UpdateTabData(tabs);
}

void ChooseGiftPopulator::OnMainTabPageChanged(int index) {
    ClearChildView();
    OnTabChanged(index);
}

void ChooseGiftPopulator::OnGiveItem(const InventoryItemDatum& entry) {
    ViewManager::Instance().PresentView(giftView,
                                        GiftMessagePopulator::BuildArgs(targetUser, entry.rewardType, entry.rewardId));
}

void ChooseGiftPopulator::OnFurnitureSelected(const Value& argument, const Handle<SceneNode>& tile) {
    const auto piece = argument.AsOr<Ref<UserEquipmentInstance>>();
    if (!piece || !tile)
        return;
    ClearChildView();
    ShowInventoryEquipmentChildView(piece, *tile);
}

void ChooseGiftPopulator::ShowInventoryEquipmentChildView(const Ref<UserEquipmentInstance>& piece,
                                                          const SceneNode& tile) {
    // In the list itself, since its rows are used again for other pieces.
    SceneNode& list = tile.GetComponentInParent<RecyclingScroller>()->View().Content()->Node();
    currentChildView = ViewManager::Instance().PresentChildViewAttachedToTransform(
        furnitureChildView, *GetViewController(), list, tile.Position(), /*useGlobalPosition=*/true,
        GiftFurnitureItemTapPreviewInventoryChildPopulator::BuildArgs(piece, targetUser,
                                                                      {this, &ChooseGiftPopulator::ClearChildView}));
}

void ChooseGiftPopulator::ClearChildView() {
    if (const auto closed = std::exchange(currentChildView, std::nullopt))
        ViewManager::Instance().DismissView(*closed);
}

} // namespace Pellory

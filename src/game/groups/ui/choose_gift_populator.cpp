#include "game/groups/ui/choose_gift_populator.h"

#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "engine/data/type_registry.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/gift_furniture_item_tap_preview_inventory_child_populator.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ChooseGiftPopulator::Describe(Fields<ChooseGiftPopulator>& fields) {
    fields.Inherit<TabMetricsViewPopulator>().Add("furnitureChildView", &ChooseGiftPopulator::furnitureChildView);
}

void ChooseGiftPopulator::RuntimeInitialize() {
    using Self = ChooseGiftPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_main_tab_page_changed", &Self::OnMainTabPageChanged);
    AddCallback("on_tab_page_changed", &Self::ClearChildView);
    AddCallback("on_filter_update", &Self::ClearChildView);
    AddCallback("on_furniture_selected", &Self::OnFurnitureSelected);
}

void ChooseGiftPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetUser);
}

void ChooseGiftPopulator::StartRuntimePopulating() {
    // Closes the preview of a piece of furniture if one is open. The player may have lost the piece while this view was
    // hidden.
    ClearChildView();
    auto& pieces = EquipmentStore::Instance().userEquipmentInstances;
    observations.Observe(pieces, {this, &ChooseGiftPopulator::ClearChildView});
    CallNowAndOnChange(&ChooseGiftPopulator::PopulateTopLevelTabs, ItemStore::Instance().userItems, pieces);
}

void ChooseGiftPopulator::PopulateTopLevelTabs() {
    // This screen only offers furniture, so the tab for items stays empty. It still has the same keys as in the
    // inventory.
    const DictionaryRef items = InventoryWidgetDataFactory::PopulateTopLevelTab(/*categoryTabs=*/{});
    items["selected_tab_index"] = 0;
    // The furniture of rooms is listed by room, such as "Kitchen", and that of heroes by slot, such as "Bed".
    const ListRef furnitureOfRooms = FurnitureWidgetDataFactory::PopulateSectionedUserEquipmentSlotGroups(
        EquipmentTypes::LAND, &PelloryEquipmentExtension::IsGiftable);
    const ListRef furnitureOfHeroes = FurnitureWidgetDataFactory::PopulateUserEquipmentSlotGroups(
        EquipmentTypes::HERO, &PelloryEquipmentExtension::IsGiftable);
    SetTabs({items, InventoryWidgetDataFactory::PopulateTopLevelTab(furnitureOfRooms),
             InventoryWidgetDataFactory::PopulateTopLevelTab(furnitureOfHeroes)});
}

void ChooseGiftPopulator::OnMainTabPageChanged(int index) {
    ClearChildView();
    OnTabChanged(index);
}

void ChooseGiftPopulator::OnFurnitureSelected(const Value& argument, const Handle<SceneNode>& tile) {
    const auto piece = argument.AsOrDefault<Ref<UserEquipmentInstance>>();
    if (!piece || !tile)
        return;
    ClearChildView();
    ShowInventoryEquipmentChildView(piece, *tile);
}

void ChooseGiftPopulator::ShowInventoryEquipmentChildView(const Ref<UserEquipmentInstance>& piece,
                                                          const SceneNode& tile) {
    // Attaches the preview to the list and not to the tile, because the list reuses its tiles for other pieces.
    SceneNode& list = tile.GetComponentInParent<RecyclingScroller>()->View().Content()->Node();
    currentChildView = ViewManager::Instance().PresentChildViewAttachedToTransform(
        furnitureChildView, *GetViewController(), list, tile.Position(), /*useGlobalPosition=*/true,
        GiftFurnitureItemTapPreviewInventoryChildPopulator::BuildArgs(piece, targetUser,
                                                                      {this, &ChooseGiftPopulator::ClearChildView}));
}

void ChooseGiftPopulator::ClearChildView() {
    const std::optional<ViewHash> childView = std::exchange(currentChildView, std::nullopt);
    if (childView)
        ViewManager::Instance().DismissView(*childView);
}

const Registration chooseGiftPopulator([](TypeRegistry& types) { types.Add<ChooseGiftPopulator>(); });

} // namespace Pellory

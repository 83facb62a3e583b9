/*
 * Builds the inventory view and carries out what the player does in it. `RefreshItems` rebuilds
 * four pages in a fixed order whenever the stored items or furniture change. When the view reports
 * a page change, the index is mapped back to a furniture type by that same order, which decides
 * whether recycling is available. Using or buying items ends in `OnUsed` or `OnPurchased`, which
 * announce the result and refresh the list, while furniture opens views of its own.
 */
#include "engine/data/type_registry.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/records/inventory_category.h"
#include "game/inventory/ui/buy_multiple_item_view_populator.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/inventory/ui/item_list_view_populator.h"
#include "game/inventory/ui/use_multiple_item_view_populator.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

/// The view of the player's inventory. Its "tabs" contain the player's items, the furniture for the home, the furniture
/// for heroes, and the items for sale. Each of these tabs has its own "category_tabs".
class InventoryViewPopulator final : public ItemListViewPopulator {
public:
    static void Describe(Fields<InventoryViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void RefreshItems() override;
    /// Returns the type of the furniture in the current tab, or nothing if the tab doesn't list furniture.
    std::optional<std::string> CurrentEquipmentType() const;

    void OnMainTabPageChanged(int index);
    void OnUseInventoryItem(const Entry& entry) override;
    void OnUseInventoryItemMulti(const Entry& entry) override;
    void OnBuyInventoryItem(const Entry& entry) override;
    void OnUsed(const Entry& entry, int64_t amount, const Value& answer);
    void OnPurchased(const Entry& entry, int amount) override;
    void OnFurnitureSelected(const Value& argument);
    void OnEquipmentMassRecycle();

    ViewLayerPair furnitureDetailsView;
    ViewLayerPair chooseRecycleView;

    // Empty until the view first reports a page. Until then, `CurrentEquipmentType` returns
    // nothing and recycling does nothing.
    std::optional<int> currTabIndex;
};

using Factory = InventoryWidgetDataFactory;
using PieceRef = Ref<UserEquipmentInstance>;

// The keys are positions in the list of pages in `RefreshItems`: 0 holds the player's items, 1 and
// 2 furniture, and 3 the items for sale. Change both together, or recycling will act on the wrong
// type. The item pages are left out on purpose, so that they map to no type.
const Dictionary<int, std::string> TAB_INDEX_TO_EQUIPMENT_TYPE{{1, EquipmentTypes::LAND}, {2, EquipmentTypes::HERO}};

// Both item pages use this order and keep empty categories, so a category has the same index on
// each page.
std::vector<Ref<InventoryCategory>> SortedCategories() {
    std::vector<Ref<InventoryCategory>> categories = TechTreeStore::Tables().inventoryCategories.Values();
    SortBy(categories, &InventoryCategory::sortOrder);
    return categories;
}

DictionaryRef ItemCategoryTab(const InventoryCategory& category, bool buyMode) {
    const ListRef cells;
    const ListRef itemIds;
    for (const InventoryItemDatum& entry : InventoryCategoryExtension::GetItemData(category)) {
        // An entry can appear on both pages, on one or on neither. With a price and an amount of
        // 0, it is listed only for sale. With an amount of 3 and no price, it is listed only among
        // the player's items.
        const bool isListed = buyMode ? entry.pointsCost.has_value() : entry.amount >= 1;
        if (!isListed)
            continue;
        // A cell offers either buying or using, never both: in buy mode, even a usable item can't
        // be used from its cell.
        cells.Add(
            Factory::PopulateInventoryItemWidgetData(entry, /*canBuy=*/buyMode, /*canUse=*/!buyMode && entry.canUse));
        // All entries of a category are items.
        itemIds.Add(ToText(entry.rewardId));
    }
    const DictionaryRef tab = Factory::PopulateCategoryTab(category.name, "UI/Layouts/Inventory/CategoryTabPage",
                                                           {{"inventory_item_list", cells}});
    // `ItemsPage` reads this flag to find the tab to select, so the key must be the same there.
    tab["is_empty"] = cells.IsEmpty();
    // Lets guidance lead through this tab to the player's items. It doesn't lead through the tabs with items for sale.
    if (!buyMode)
        tab["navigation_link_params"] = DictionaryRef{{"item_id", itemIds}};
    return tab;
}

DictionaryRef ItemsPage(bool buyMode) {
    const ListRef tabs;
    for (const Ref<InventoryCategory>& category : SortedCategories())
        tabs.Add(ItemCategoryTab(*category, buyMode));
    const auto hasItems = [](const Value& tab) { return tab.Get("is_empty") == Value(false); };
    const auto firstFilledTab = std::ranges::find_if(tabs, hasItems);
    const DictionaryRef page = Factory::PopulateTopLevelTab(tabs);
    // Opens the page at the first category that has something to show. If the first two of four
    // tabs are empty, this is 2. If all are empty, it falls back to 0.
    page["selected_tab_index"] = firstFilledTab == tabs.end() ? 0 : static_cast<int>(firstFilledTab - tabs.begin());
    return page;
}

} // namespace

void InventoryViewPopulator::Describe(Fields<InventoryViewPopulator>& fields) {
    // The quoted names are independent of the members' names, so a member can be renamed without
    // changing them.
    fields.Inherit<ItemListViewPopulator>()
        .Add("furnitureDetailsViewPair", &InventoryViewPopulator::furnitureDetailsView)
        .Add("chooseRecycleViewPair", &InventoryViewPopulator::chooseRecycleView);
}

void InventoryViewPopulator::RuntimeInitialize() {
    using Self = InventoryViewPopulator;
    ItemListViewPopulator::RuntimeInitialize();
    // Stays off until `OnMainTabPageChanged` knows which page is shown.
    widgetData["is_recycling_unfolded"] = false;
    AddCallback("on_main_tab_page_changed", &Self::OnMainTabPageChanged);
    // The category tabs run this callback, but the view needs to do nothing then.
    AddCallback("on_tab_page_changed", [] {});
    AddCallback("on_furniture_selected", &Self::OnFurnitureSelected);
    AddCallback("on_recycle", &Self::OnEquipmentMassRecycle);
}

void InventoryViewPopulator::StartRuntimePopulating() {
    // The first call fills the pages at once. Both collections are observed because the pages mix
    // items and furniture, and a change to either rebuilds all four.
    CallNowAndOnChange(&InventoryViewPopulator::RefreshItems, ItemStore::Instance().userItems,
                       EquipmentStore::Instance().userEquipmentInstances);
}

void InventoryViewPopulator::RefreshItems() {
    // `PopulateSectionedUserEquipmentSlotGroups` divides the furniture into tabs by group of slots, and
    // `PopulateUserEquipmentSlotGroups` by slot name.
    const ListRef pages{
        ItemsPage(/*buyMode=*/false),
        Factory::PopulateTopLevelTab(
            FurnitureWidgetDataFactory::PopulateSectionedUserEquipmentSlotGroups(EquipmentTypes::LAND)),
        Factory::PopulateTopLevelTab(FurnitureWidgetDataFactory::PopulateUserEquipmentSlotGroups(EquipmentTypes::HERO)),
        ItemsPage(/*buyMode=*/true),
    };
    widgetData["tabs"] = pages;
    UpdateTabData(pages);
    SetDirty();
}

// Returns nothing for the item pages too, which callers take to mean that there is nothing to
// recycle.
std::optional<std::string> InventoryViewPopulator::CurrentEquipmentType() const {
    const std::string* type = currTabIndex ? TAB_INDEX_TO_EQUIPMENT_TYPE.Find(*currTabIndex) : nullptr;
    return type ? std::optional(*type) : std::nullopt;
}

void InventoryViewPopulator::OnMainTabPageChanged(int index) {
    // Must be set before `CurrentEquipmentType` is called below, which would otherwise judge the
    // page that the player has just left.
    currTabIndex = index;
    OnTabChanged(index);
    // This default also switches recycling off again when the player goes from furniture to an
    // item page.
    bool isRecyclingUnfolded = false;
    if (const std::optional<std::string> equipmentType = CurrentEquipmentType()) {
        const EntityType entityType = EquipmentService::GetEntityTypeForEquipmentType(*equipmentType);
        // The unlock step depends on the type of furniture. Index 2, for example, leads to `HERO`,
        // then to its entity type and the step for that, so recycling can be available on one
        // furniture page and not on the other.
        isRecyclingUnfolded = UnfoldingService::IsUnfolded(UIEquipmentService::RecycleFurnitureUnlockStep(entityType));
    }
    // Updates only this key. `SetDirty` would update all keys.
    widgetModel->SetItem("is_recycling_unfolded", isRecyclingUnfolded);
}

void InventoryViewPopulator::OnUseInventoryItem(const Entry& entry) {
    InventoryItemDatumExtension::Consume(entry, /*amount=*/1, /*context=*/nullptr,
                                         {this, &InventoryViewPopulator::OnUsed});
}

void InventoryViewPopulator::OnUseInventoryItemMulti(const Entry& entry) {
    // The amount is chosen in the presented view. It reports to the same `OnUsed` as a single use,
    // so both are announced alike.
    ViewManager::Instance().PresentView(itemSelectionView,
                                        UseMultipleItemViewPopulator::SetupArgs(
                                            {.entry = entry, .onCompleted = {this, &InventoryViewPopulator::OnUsed}}));
}

void InventoryViewPopulator::OnBuyInventoryItem(const Entry& entry) {
    // The player can only buy one of such an item at a time.
    if (entry.cap == 1)
        return BuyOneWithConfirmation(entry);
    // Reached for items with any other cap, such as 5. No maximum is passed from here.
    ViewManager::Instance().PresentView(
        buyItemSelectionView, BuyMultipleItemViewPopulator::SetupArgs(entry, /*maximumAmount=*/std::nullopt,
                                                                      {this, &InventoryViewPopulator::OnPurchased}));
}

// The answer is ignored, because the announcement needs only the entry and the amount.
void InventoryViewPopulator::OnUsed(const Entry& entry, int64_t amount, const Value&) {
    AnnounceAndRefresh(ToastType::ItemConsumptionConfirmation, useCompletionText, entry, amount);
}

void InventoryViewPopulator::OnPurchased(const Entry& entry, int amount) {
    AnnounceAndRefresh(ToastType::ItemPurchaseConfirmation, buyCompletionText, entry, amount);
}

void InventoryViewPopulator::OnFurnitureSelected(const Value& argument) {
    // An argument that holds no furniture piece becomes null here, and then no view opens.
    if (const PieceRef piece = argument.AsOrDefault<PieceRef>())
        ViewManager::Instance().PresentView(furnitureDetailsView, FurnitureDetailDialogPopulator::BuildArgs(*piece));
}

void InventoryViewPopulator::OnEquipmentMassRecycle() {
    // The type is passed on as the only argument, so the recycling view is opened for the
    // furniture of the current page.
    if (const std::optional<std::string> type = CurrentEquipmentType())
        ViewManager::Instance().PresentView(chooseRecycleView, {*type});
}

// The class is in an unnamed namespace, so other code can't name it and relies on this
// registration to create it.
const Registration inventoryViewPopulator([](TypeRegistry& types) { types.Add<InventoryViewPopulator>(); });

} // namespace Pellory

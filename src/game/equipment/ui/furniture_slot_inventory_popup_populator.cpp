#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"

#include "engine/controls/recycling_scroller.h"
#include "engine/data/type_registry.h"
#include "foundation/ui/rect_transform_extension.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/stores/observer_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/furniture_item_tap_preview_inventory_child_populator.h"
#include "game/equipment/ui/furniture_item_tap_preview_store_child_populator.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/inventory/model/player_balances.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_cell_widget.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"
#include "ui/widgets/widget_model.h"

#include <algorithm>

namespace Pellory {
namespace {

Ref<TabWidgetDataHelper> CreateTab(const LocalizedString& title) {
    return New<TabWidgetDataHelper>(
        title, TabOptions{.listKey = "inventory_list", .countKey = "inventory_count", .badgeKey = "badge_count"});
}

} // namespace

void FurnitureSlotInventoryPopupPopulator::RuntimeInitialize() {
    using Self = FurnitureSlotInventoryPopupPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    inventoryTabData = CreateTab("Inventory");
    storeTabData = CreateTab("Store");
    const ListRef tabs{inventoryTabData->GetWidgetData(), storeTabData->GetWidgetData()};
    widgetData["tabs"] = tabs;
    UpdateTabData(tabs); // For the metrics.
    widgetData["search_popup_title"] = EquipmentUtils::searchPopupTitle;
    widgetData["search_popup_description"] = EquipmentUtils::searchPopupFurnitureDescription;
    widgetData["search_popup_no_results"] = EquipmentUtils::searchPopupNoResults;

    AddCallback("on_inventory", &Self::OnInventorySelected);
    AddCallback("on_product", [this](const Ref<EquipmentProduct>& product, int index) {
        Select(*storeGridWidget, index, New<EquipmentPreviewDatum>(slot.slotId, product));
    });
    AddCallback("on_tab_change", &Self::OnTabChange);
    AddCallback("on_mass_recycle", &Self::OnMassRecycle);
    GetViewController()->AddWillTransitionEventListener({this, &Self::OnWillTransition});
    for (const Handle<EnhancedGridWidget>& grid : {inventoryGridWidget, storeGridWidget}) {
        const auto onScrolled = [this, grid](Vector2 normalizedPosition, float position) {
            OnScrolled(*grid, normalizedPosition, position);
        };
        grid->Scroller().onScrolled.Add({this, onScrolled});
    }
}

void FurnitureSlotInventoryPopupPopulator::RuntimeSetup(const ListRef& args) {
    bool toBuy = false;
    ReadArguments(args, slot.entityType, slot.entityId, slot.slotId, onEquipmentEquipped, onEquipmentPurchased,
                  Optional(movesHomeCamera), Optional(toBuy));
    currentTabIndex = toBuy ? Store : Inventory;
    widgetData["start_tab_index"] = currentTabIndex;
    // Also closes other popups, which would be in the way.
    if (movesHomeCamera)
        slot.MoveCameraToSlot(/*popupToKeep=*/GetViewController()->viewHash);
    UIEquipmentService::RegisterUnlockStepObserver(UIEquipmentService::BuyFurnitureUnlockStep(slot.entityType),
                                                   {this, [this](bool /*isUnlocked*/) { PopulateStoreTab(); }});
}

void FurnitureSlotInventoryPopupPopulator::StartRuntimePopulating() {
    widgetData["ui_trigger_name"] = "FurnitureSlotInventoryPopup-" + slot.slotId;
    widgetData["furniture_slot_name_text"] = slot.Name();
    widgetData["is_recycling_unfolded"] =
        UnfoldingService::IsUnfolded(UIEquipmentService::RecycleFurnitureUnlockStep(slot.entityType));
    EquipmentStore& store = EquipmentStore::Instance();
    CallNowAndOnChange(&FurnitureSlotInventoryPopupPopulator::PopulateInventoryTab, store.userEquipmentInstances,
                       store.unviewedEquipmentInstancesObservable);
    const ObservationSource productPrerequisites = PrerequisitesOf<EquipmentProductExtension>(ProductsOnSale());
    CallNowAndOnChange(&FurnitureSlotInventoryPopupPopulator::PopulateStoreTab, store.viewedEquipmentProductsObservable,
                       PlayerBalances, productPrerequisites);
}

void FurnitureSlotInventoryPopupPopulator::StopRuntimePopulating() {
    MarkCurrentTabViewed();
}

std::vector<Ref<EquipmentProduct>> FurnitureSlotInventoryPopupPopulator::ProductsOnSale() const {
    auto products = EquipmentUtils::GetProductsOnSaleForSlot(slot.entityType, slot.slotId);
    Sort(products, EquipmentProductComparer());
    return products;
}

void FurnitureSlotInventoryPopupPopulator::PopulateInventoryTab() {
    // Closes the bubble about a piece, because the piece may have changed or moved to another place in the list.
    const bool isPieceSelected = selection && !selection->candidate->product;
    if (isPieceSelected)
        CloseBubble();
    const ListRef cells = InventoryCells();
    inventoryTabData->ClearContentList();
    for (const Value& cell : cells)
        inventoryTabData->AddContentListItem(cell);
    inventoryTabData->SetTabBadgeCount(
        EquipmentStore::Instance().ExistsUnviewedEquipmentInstancesInSlot(slot.entityType, slot.slotId) ? 1 : 0);
    widgetData["enable_furniture_sorting"] = CanSort();
    SetDirty();
}

ListRef FurnitureSlotInventoryPopupPopulator::InventoryCells() const {
    const ListRef cells;
    auto pieces = EquipmentUtils::GetEquippableEquipmentInstancesInSlot(slot.entityType, slot.slotId);
    Sort(pieces, [](const auto& a, const auto& b) { return UserEquipmentInstanceExtension::CompareEquipment(*a, *b); });
    for (const Ref<UserEquipmentInstance>& piece : pieces) {
        const DictionaryRef cell{{"data_identifier", piece->instanceId}};
        FurnitureWidgetDataFactory::PopulateEquipmentInstanceForSlot(cell, *piece, slot.entityType, slot.entityId,
                                                                     slot.slotId);
        cells.Add(cell);
    }
    return cells;
}

// The search needs the cells only to find out whether it would have any results.
void FurnitureSlotInventoryPopupPopulator::PopulateDummyInventoryData(ListRef cells) {
    std::ranges::copy(InventoryCells(), std::back_inserter(cells.Items()));
}

void FurnitureSlotInventoryPopupPopulator::PopulateStoreTab() {
    const std::vector<Ref<EquipmentProduct>> products = ProductsOnSale();
    // Closes the bubble if its product is no longer on sale, or if new tables have replaced the product, perhaps with
    // another price.
    const Ref<EquipmentProduct> selectedProduct = selection ? selection->candidate->product : nullptr;
    if (selectedProduct && std::ranges::count(products, selectedProduct) == 0)
        CloseBubble();
    storeTabData->ClearContentList();
    for (const Ref<EquipmentProduct>& product : products) {
        const DictionaryRef cell{{"data_identifier", Format("{0} {1}", product->equipmentId, product->productId)}};
        FurnitureWidgetDataFactory::PopulateEquipmentProductForSlot(cell, product, slot.entityType, slot.entityId,
                                                                    slot.slotId);
        storeTabData->AddContentListItem(cell);
    }
    storeTabData->SetTabBadgeCount(
        EquipmentStore::Instance().ExistsUnviewedEquipmentProductsInSlot(slot.entityType, slot.slotId) ? 1 : 0);
    SetDirty();
}

bool FurnitureSlotInventoryPopupPopulator::CanSort() const {
    // The player can sort and search their own pieces, if they have any for this slot. This doesn't look at the list
    // itself, because a search may have removed all pieces from it.
    return currentTabIndex == Inventory &&
           inventoryTabData->GetWidgetData().Get("contents").Get("inventory_count") != Value(0);
}

void FurnitureSlotInventoryPopupPopulator::OnInventorySelected(int64_t instanceId, int index) {
    if (const auto piece = EquipmentStore::Instance().userEquipmentInstances.Get(instanceId))
        Select(*inventoryGridWidget, index, New<EquipmentPreviewDatum>(slot.slotId, piece));
}

void FurnitureSlotInventoryPopupPopulator::Select(EnhancedGridWidget& grid, int index,
                                                  const Ref<EquipmentPreviewDatum>& candidate) {
    CloseBubble();
    selection = Selection{.candidate = candidate};
    const auto onArrived = [this, &grid, index, candidate] {
        // The player may have tapped another entry in the meantime.
        if (selection && selection->candidate == candidate)
            PresentBubble(grid, index);
    };
    grid.JumpToDataIndex(
        index,
        {.useSpacing = true, .ease = scrollTweenType, .seconds = scrollTweenTime, .onComplete = {this, onArrived}});
    ShowPreviewInRoomAndHud(candidate);
}

void FurnitureSlotInventoryPopupPopulator::PresentBubble(EnhancedGridWidget& grid, int index) {
    const RecyclingScroller& scroller = grid.Scroller();
    // The list scrolls to the entry that the player has tapped, before a bubble opens beside the entry's cell. Only
    // entries in view have a cell. Without one, `CloseBubble` only clears the selection and its preview.
    if (!scroller.ActiveCell(grid.GetCellIndexAtDataIndex(index)))
        return CloseBubble();
    // `OnScrolled` closes the bubble when the list has moved too far from this position. A list that is pulled beyond
    // one of its ends springs back to this end.
    selection->scrollPosition = Clamp(scroller.ScrollPosition(), 0, scroller.ScrollSize());
    ViewController& popup = *GetViewController();
    const Vector2 position = RectTransformExtension::GetCenterPositionRelativeTo(
        *grid.GetCellViewAtDataIndex(index)->GetComponent<RectTransform>(), popup.GetRectTransform());
    const EquipmentPreviewDatum& candidate = *selection->candidate;
    const ListRef args =
        candidate.product
            ? FurnitureItemTapPreviewStoreChildPopulator::BuildArgs(slot, candidate.product, onEquipmentPurchased)
            : FurnitureItemTapPreviewInventoryChildPopulator::BuildArgs(slot, candidate.instance->instanceId,
                                                                        onEquipmentEquipped);
    selection->childView = ViewManager::Instance().PresentChildView(
        candidate.product ? storeChildView : inventoryChildView, popup, position, args);
}

void FurnitureSlotInventoryPopupPopulator::CloseBubble() {
    const std::optional<Selection> oldSelection = std::exchange(selection, std::nullopt);
    if (oldSelection && oldSelection->childView)
        ViewManager::Instance().DismissView(*oldSelection->childView);
    ClearPreview();
}

// Shows the candidate in the room, and in the HUD how it would change the player's status. If the candidate is already
// in the slot, only clears the preview. For a product, `candidate->instance` is a temporary piece.
void FurnitureSlotInventoryPopupPopulator::ShowPreviewInRoomAndHud(const Ref<EquipmentPreviewDatum>& candidate) const {
    const Ref<UserEquipmentInstance> pieceInSlot = slot.Piece();
    if (pieceInSlot && pieceInSlot->instanceId == candidate->instance->instanceId)
        return ClearPreview();
    const std::string roomKey = UIEquipmentService::GetLocalEquipmentInstancePreviewKey(slot.entityType, slot.entityId);
    const std::string hudKey = UIEquipmentService::GetGlobalEquipmentInstancePreviewKey();
    ObserverStore& store = ObserverStore::Instance();
    store.SetObservableData(roomKey, candidate);
    store.SetObservableData(hudKey, Value::Box(EquipmentPreviewPair{pieceInSlot, candidate}));
}

void FurnitureSlotInventoryPopupPopulator::ClearPreview() const {
    ObserverStore& store = ObserverStore::Instance();
    store.ClearObservableData(UIEquipmentService::GetGlobalEquipmentInstancePreviewKey());
    store.ClearObservableData(UIEquipmentService::GetLocalEquipmentInstancePreviewKey(slot.entityType, slot.entityId));
}

void FurnitureSlotInventoryPopupPopulator::OnScrolled(const EnhancedGridWidget& grid, Vector2 normalizedPosition,
                                                      float position) {
    // Closes the bubble when the player scrolls away from its entry. Scrolling beyond an end of the list doesn't count,
    // because the list then scrolls back by itself.
    const bool isBubbleOpen = selection && selection->childView;
    const bool isWithinList = normalizedPosition.y >= 0 && normalizedPosition.y <= 1;
    if (isBubbleOpen && isWithinList && !grid.Scroller().IsTweening() &&
        std::abs(position - selection->scrollPosition) > dismissChildViewScrollThreshold)
        CloseBubble();
}

void FurnitureSlotInventoryPopupPopulator::OnTabChange(int index) {
    TabMetricsViewPopulator::OnTabChanged(index);
    if (index == currentTabIndex)
        return;
    CloseBubble();
    // Marks the tab that the player leaves. Marking it earlier would have removed its badges while it was open.
    MarkCurrentTabViewed();
    currentTabIndex = index;
    // Sets only this value in the widget model. `SetDirty` would update all values.
    widgetModel->SetItem("enable_furniture_sorting", CanSort());
}

void FurnitureSlotInventoryPopupPopulator::MarkCurrentTabViewed() {
    EquipmentStore& store = EquipmentStore::Instance();
    if (currentTabIndex == Store)
        store.MarkEquipmentProductsViewedForSlot(slot.entityType, slot.slotId);
    else
        store.MarkEquipmentInstancesViewedForSlot(slot.entityType, slot.slotId);
}

void FurnitureSlotInventoryPopupPopulator::OnMassRecycle() {
    const bool isForHero = slot.entityType == EntityType::Hero;
    ViewManager::Instance().PresentView(chooseRecycleView,
                                        {isForHero ? EquipmentTypes::HERO : EquipmentTypes::LAND, slot.slotId});
}

void FurnitureSlotInventoryPopupPopulator::OnWillTransition(TransitionType transition) {
    // If the slot contains a piece, this popup usually covers the preview popup, which has dimmed the surroundings. So
    // this popup leaves them dimmed, unless the slot has become empty, for example because the player has put the piece
    // away.
    if (IsShowTransition(transition)) {
        hadEquippedFurnitureOnShow = HasEquippedFurniture();
        if (!hadEquippedFurnitureOnShow)
            slot.DimSurroundings();
    } else {
        const bool hasDimmedItself = !hadEquippedFurnitureOnShow;
        const bool isSlotEmpty = !HasEquippedFurniture();
        if (hasDimmedItself || isSlotEmpty)
            slot.EndDimming();
    }
    if (transition != TransitionType::Dismiss)
        return;
    selection.reset();
    ClearPreview();
    if (movesHomeCamera)
        slot.MoveCameraBack();
}

void FurnitureSlotInventoryPopupPopulator::Describe(Fields<FurnitureSlotInventoryPopupPopulator>& fields) {
    using Self = FurnitureSlotInventoryPopupPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("inventoryChildView", &Self::inventoryChildView)
        .Add("storeChildView", &Self::storeChildView)
        .Add("chooseRecycleView", &Self::chooseRecycleView)
        .Add("inventoryGrid", &Self::inventoryGridWidget)
        .Add("storeGrid", &Self::storeGridWidget)
        .Add("dismissChildViewScrollThreshold", &Self::dismissChildViewScrollThreshold)
        .Add("scrollTweenType", &Self::scrollTweenType)
        .Add("scrollTweenTime", &Self::scrollTweenTime);
}

const Registration furnitureSlotInventoryPopupPopulator([](TypeRegistry& types) {
    types.Add<FurnitureSlotInventoryPopupPopulator>()
        .Method("PopulateInventoryTab", &FurnitureSlotInventoryPopupPopulator::PopulateInventoryTab)
        .Method("PopulateDummyInventoryData", &FurnitureSlotInventoryPopupPopulator::PopulateDummyInventoryData);
});

} // namespace Pellory

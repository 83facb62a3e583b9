#pragma once

#include "engine/math/ease.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/equipment/ui/furniture_slot.h"
#include "runtime/enum_names.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class EnhancedGridWidget;
}

namespace Pellory {

class TabWidgetDataHelper;
struct EquipmentPreviewDatum;
struct EquipmentProduct;

/// Lists the furniture for one slot, with a tab for the player's own pieces and a tab for products. When the player
/// taps an entry, the room shows how the furniture would look there, and a bubble with buttons opens beside the entry.
class FurnitureSlotInventoryPopupPopulator final : public TabMetricsViewPopulator {
public:
    /// Returns the arguments for opening this popup. `movesHomeCamera` makes the popup move the home's camera to the
    /// slot and back. `toBuy` makes it begin with the tab for products.
    static ListRef BuildArgs(EntityType entityType, int entityId, const std::string& slotId,
                             const FurnitureChangeCallback& onEquipped = {},
                             const FurnitureChangeCallback& onPurchased = {}, bool movesHomeCamera = false,
                             bool toBuy = false) {
        return {entityType, entityId, slotId, onEquipped, onPurchased, movesHomeCamera, toBuy};
    }

    /// Fills the tab with the player's own pieces. The view's sorting bar calls this before it sorts and filters them.
    void PopulateInventoryTab();
    /// Adds the cells of that tab to `cells`, and leaves the tab as it is. The view's sorting bar searches these cells
    /// to find out whether a search has any results.
    void PopulateDummyInventoryData(ListRef cells);

    static void Describe(Fields<FurnitureSlotInventoryPopupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    enum TabIndex { Inventory, Store };

    /// The entry that the player has tapped, and its bubble.
    struct Selection {
        Ref<EquipmentPreviewDatum> candidate;
        /// The view with the bubble beside the entry. Null until the list has scrolled to the entry.
        std::optional<ViewHash> childView;
        float scrollPosition = 0;
    };

    bool HasEquippedFurniture() const { return slot.Piece() != nullptr; }
    std::vector<Ref<EquipmentProduct>> ProductsOnSale() const;
    /// Returns a cell for each of the player's pieces that fit the slot.
    ListRef InventoryCells() const;
    void PopulateStoreTab();
    bool CanSort() const;

    void OnInventorySelected(int64_t instanceId, int index);
    void OnTabChange(int index);
    void OnMassRecycle();
    void OnWillTransition(TransitionType transition);
    void OnScrolled(const EnhancedGridWidget& grid, Vector2 normalizedPosition, float position);
    void MarkCurrentTabViewed();

    void Select(EnhancedGridWidget& grid, int index, const Ref<EquipmentPreviewDatum>& candidate);
    void PresentBubble(EnhancedGridWidget& grid, int index);
    void CloseBubble();
    void ShowPreviewInRoomAndHud(const Ref<EquipmentPreviewDatum>& candidate) const;
    void ClearPreview() const;

    std::string inventoryChildView;
    std::string storeChildView;
    ViewLayerPair chooseRecycleView;
    Handle<EnhancedGridWidget> inventoryGridWidget;
    Handle<EnhancedGridWidget> storeGridWidget;
    float dismissChildViewScrollThreshold = 50;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0;

    FurnitureSlot slot;
    FurnitureChangeCallback onEquipmentEquipped;
    FurnitureChangeCallback onEquipmentPurchased;
    bool movesHomeCamera = false;

    Ref<TabWidgetDataHelper> inventoryTabData;
    Ref<TabWidgetDataHelper> storeTabData;
    int currentTabIndex = Inventory;
    std::optional<Selection> selection;
    bool hadEquippedFurnitureOnShow = false;
};

} // namespace Pellory

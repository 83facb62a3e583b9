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

/// What can go into one slot: the player's own pieces, and those for sale. A tap on one tries it out in the room, and
/// opens a bubble beside it.
class FurnitureSlotInventoryPopupPopulator final : public TabMetricsViewPopulator {
public:
    /// With `triggerHomeEvents` the popup itself leads the home to the slot. `toBuy` opens it at the store.
    static ValueList BuildArgs(EntityType entityType, int entityId, const std::string& slotId,
                               const FurnitureChangeCallback& onEquipped = {},
                               const FurnitureChangeCallback& onPurchased = {}, bool triggerHomeEvents = false,
                               bool toBuy = false) {
        return {entityType, entityId, slotId, onEquipped, onPurchased, triggerHomeEvents, toBuy};
    }

    /// These two are for sorting and searching the player's own pieces.
    void PopulateInventoryTab();
    void PopulateDummyInventoryData(ValueList cells);

    static void Describe(Fields<FurnitureSlotInventoryPopupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    enum TabIndex { Inventory, Store };

    /// What the bubble is about, from the tap that asks for it.
    struct Selection {
        Ref<EquipmentPreviewDatum> candidate;
        /// Once the cell has been scrolled into view.
        std::optional<ViewHash> childView;
        float scrollPosition = 0;
    };

    bool HasEquippedFurniture() const { return slot.Piece() != nullptr; }
    std::vector<Ref<EquipmentProduct>> ProductsOnSale() const;
    void PopulateStoreTab();
    bool CanSort() const;

    void OnInventorySelected(int64_t instanceId, int index);
    void OnTabChange(int index);
    void OnMassRecycle();
    void OnWillTransition(TransitionType transition);
    void OnScrolled(const EnhancedGridWidget& grid, Vector2 normalized, float position);
    void MarkTabViewed();

    void Select(EnhancedGridWidget& grid, int index, const Ref<EquipmentPreviewDatum>& candidate);
    void PresentChild(EnhancedGridWidget& grid, int index);
    void CloseChild();
    void PublishPreview(const Ref<EquipmentPreviewDatum>& candidate) const;
    void ClearPreview() const;

    std::string inventoryChildView;
    std::string storeChildView;
    ViewLayerPair chooseRecycleViewPair;
    Handle<EnhancedGridWidget> inventoryGridWidget;
    Handle<EnhancedGridWidget> storeGridWidget;
    float dismissChildViewScrollThreshold = 50;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0;

    FurnitureSlot slot;
    FurnitureChangeCallback onEquipmentEquipped;
    FurnitureChangeCallback onEquipmentPurchased;
    bool triggerHomeEvents = false;

    Ref<TabWidgetDataHelper> inventoryTabData;
    Ref<TabWidgetDataHelper> storeTabData;
    int currentTabIndex = Inventory;
    std::optional<Selection> selection;
    bool hadEquippedFurnitureOnShow = false;
};

} // namespace Pellory

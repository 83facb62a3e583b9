#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/ui/furniture_slot.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct EquipmentProduct;

/// The bubble that opens when the player taps a product in the list for a slot. If the player buys the product, the new
/// piece is put into the slot.
class FurnitureItemTapPreviewStoreChildPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const FurnitureSlot& slot, const Ref<EquipmentProduct>& product,
                             const FurnitureChangeCallback& onPurchased) {
        return {slot.entityType, slot.entityId, slot.slotId, product, onPurchased};
    }

    static void Describe(Fields<FurnitureItemTapPreviewStoreChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnBuy();

    ViewLayerPair detailsView;

    FurnitureSlot targetSlot;
    Ref<EquipmentProduct> equipmentProduct;
    FurnitureChangeCallback onEquipmentPurchased;
};

} // namespace Pellory

#pragma once

#include "game/inventory/ui/item_list_view_populator.h"

namespace Pellory {

/// The player's storage. Its "tabs" are the items owned, the home's furniture, the heroes' furniture and the
/// items for sale, each with its own "category_tabs".
class InventoryViewPopulator final : public ItemListViewPopulator {
public:
    static void Describe(Fields<InventoryViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void RefreshItems() override;
    /// Nothing unless the current tab lists furniture.
    std::optional<std::string> CurrentEquipmentType() const;

    void OnMainTabPageChanged(int index);
    void OnUseInventoryItem(const Entry& entry) override;
    void OnUseInventoryItemMulti(const Entry& entry) override;
    void OnBuyInventoryItem(const Entry& entry) override;
    void OnUsed(const Entry& entry, int64_t amount, const Value& answer);
    void OnPurchased(const Entry& entry, int amount) override;
    void OnFurnitureSelected(const Value& argument);
    void OnEquipmentMassRecycle();

    ViewLayerPair furnitureDetailsViewPair;
    ViewLayerPair chooseRecycleViewPair;

    std::optional<int> currTabIndex;
};

} // namespace Pellory

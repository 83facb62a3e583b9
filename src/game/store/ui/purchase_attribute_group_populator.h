#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {

/// Sells the products that grant an attribute group, such as a second builder. Its arguments are the group's name and,
/// where the group needs one, the context.
class PurchaseAttributeGroupPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    virtual void Populate();
    /// Each product once.
    StoreService::Products GetProducts() const;
    void PopulateProducts(const StoreService::Products& products);

    std::string attributeGroupName;
    ValueDictionary attributeContext;

private:
    void OnBuy(const Ref<StoreProductContentsViewAdapter>& viewAdapter);

    bool isPurchaseInProgress = false;
};

} // namespace Pellory

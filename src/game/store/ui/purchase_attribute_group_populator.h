#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {

/// Shows and sells the products that grant attributes of a certain group, such as more construction slots. The view's
/// arguments are the name of the group and, if needed, the context of the attributes.
class PurchaseAttributeGroupPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    virtual void Populate();
    /// Returns the products that grant attributes of the group, without duplicates.
    StoreService::Products GetProducts() const;
    void PopulateProducts(const StoreService::Products& products);

    std::string attributeGroupName;
    DictionaryRef attributeContext;

private:
    void OnBuy(const Ref<StoreProductContentsViewAdapter>& viewAdapter);

    bool isPurchaseInProgress = false;
};

} // namespace Pellory

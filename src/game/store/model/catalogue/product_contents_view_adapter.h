/*
 * Lets a view show a product without knowing how it is paid for. The base class takes the name and
 * the sorting category from the product record, and gives empty answers for what a kind of product
 * may lack. Each subclass overrides the getters that its kind can fill. It must also define the
 * purchase mode and the reward amount, which have no default.
 */
#pragma once

#include "game/store/records/product_details.h"
#include "platform/device/platform_product.h"

namespace Pellory {

/// Gives views one interface for local products and app-store products. Only local products have costs and
/// requirements, and only app-store products have a price, so check `GetPurchaseMode` first.
class StoreProductContentsViewAdapter : public Object {
public:
    virtual std::string GetProductName() const { return productDetails->productName; }
    virtual std::vector<Ref<Cost>> GetLocalStoreProductCosts() const;
    virtual std::string GetIAPPrice() const { return {}; }
    virtual bool IsBundle() const { return false; }
    virtual Ref<PrerequisiteSet> GetRequirements() const { return nullptr; }
    virtual std::string GetUnmetRequirementMessage() const { return {}; }
    virtual PurchaseMode GetPurchaseMode() const = 0;
    virtual int GetSortingCategory() const { return productDetails->sortingCategory; }
    virtual bool ShowFooter() const { return true; }
    virtual int64_t GetRewardAmount(const Reward& reward) const = 0;

    // Must not be null, because `GetProductName` and `GetSortingCategory` read it without a check.
    Ref<AbstractProductDetails> productDetails;

protected:
    explicit StoreProductContentsViewAdapter(Ref<AbstractProductDetails> product)
        : productDetails(std::move(product)) {}
};

// The product must be an `AppStoreProductDetails`, because `IsBundle` and `GetRewardAmount` cast
// it and use the result unchecked.
class IAPProductContentsViewAdapter : public StoreProductContentsViewAdapter {
public:
    IAPProductContentsViewAdapter(Ref<AbstractProductDetails> product, Ref<PlatformProduct> productListing,
                                  std::string overrideTitle = {}, bool showFooter = true);

    std::string GetIAPPrice() const override;
    bool IsBundle() const override;
    PurchaseMode GetPurchaseMode() const override { return PurchaseMode::IAP; }
    bool ShowFooter() const override { return showFooter; }
    int64_t GetRewardAmount(const Reward& reward) const override;

    // May be null, and then `GetIAPPrice` returns an empty text.
    Ref<PlatformProduct> productListing;
    // `GetProductName` ignores this title and still returns the product's own name, so a view that
    // wants it must read this field.
    std::string overrideTitle;
    bool showFooter;
};

class LocalStoreProductContentsViewAdapter : public StoreProductContentsViewAdapter {
public:
    explicit LocalStoreProductContentsViewAdapter(Ref<AbstractProductDetails> product)
        : StoreProductContentsViewAdapter(std::move(product)) {}

    std::vector<Ref<Cost>> GetLocalStoreProductCosts() const override;
    Ref<PrerequisiteSet> GetRequirements() const override;
    std::string GetUnmetRequirementMessage() const override;
    PurchaseMode GetPurchaseMode() const override { return PurchaseMode::LOCAL_STORE; }
    int64_t GetRewardAmount(const Reward& reward) const override;

private:
    // Null if the product isn't a local one, so callers must check the result before they use it.
    Ref<LocalStoreProductDetails> Local() const { return productDetails.As<LocalStoreProductDetails>(); }
};

} // namespace Pellory

/*
 * Turns a product's record, style and catalogue adapter into the key-value data that a product
 * view shows. `PopulateProductDetails` looks up the adapter and passes the same dictionary to the
 * other functions, which keep no state of their own. They write their keys even when there is
 * nothing to show, using a false flag, a null or a default value. A view can therefore fill the
 * same dictionary again after a change, without keeping an outdated value under these keys.
 */
#include "game/store/ui/product_widget_data_factory.h"

#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {
namespace {

using ProductRules = AbstractProductDetailsExtension;
using Promo = AbstractPromoProductDetailsExtension;

/// Writes the timer under `key`, and `isShown` under "has_" followed by `key`. If the tracker is null, the timer is
/// empty.
void PopulateTimer(const DictionaryRef& data, const std::string& key, bool isShown,
                   const Ref<AbstractTimerTracker>& tracker) {
    data["has_" + key] = isShown;
    data[key] = TimerWidgetPopulator::PopulateWidgetData(tracker);
}

// A null `product` turns the timer off: the flag becomes false, and no tracker is requested,
// because `GetTimerTracker` needs a product to work on.
void PopulateProductTimer(const DictionaryRef& data, const std::string& key, TimerType type,
                          const AbstractProductDetails* product) {
    PopulateTimer(data, key, product != nullptr, product ? ProductRules::GetTimerTracker(*product, type) : nullptr);
}

} // namespace

void ProductWidgetDataFactory::PopulateProductDetails(const DictionaryRef& data,
                                                      const AbstractProductDetails& product) {
    // The adapter is looked up on each call, so the data follows the current catalogue.
    // `ProductsViewPopulatorHelper`, in contrast, keeps its old adapter when the product
    // disappears.
    const Adapter viewAdapter = StoreService::GetViewAdapterForProduct(product.productId);
    // The cast gives null for a product that isn't a promotion. The three functions that take
    // `promo` then write their "no limit" and "no timer" values.
    const auto* promo = dynamic_cast<const AbstractPromoProductDetails*>(&product);
    // Copies the style first, because the functions below may replace its values.
    for (const auto& [key, value] : product.style)
        data[key] = value;
    PopulateBasicInfo(data, product, viewAdapter);
    PopulateMacaron(data, product);
    PopulatePriceSavings(data, product, viewAdapter);
    PopulateAvailableAmount(data, promo);
    PopulatePromoTimer(data, promo);
    PopulateCooldownTimer(data, promo);
    PopulateVipState(data, product);
}

void ProductWidgetDataFactory::PopulateBasicInfo(const DictionaryRef& data, const AbstractProductDetails& product,
                                                 const Adapter& viewAdapter) {
    // `viewAdapter` is null, for example, if the product has left the catalogue.
    const auto fullscreenImage = ProductRules::GetStyle<std::optional<std::string>>(product, "fullscreen_background");
    // At most one of `price` and `costs` has a value: the price for a real-money product, the
    // costs for other products. Without an adapter, `isIap` is false and both stay empty.
    const bool isIap = viewAdapter && viewAdapter->GetPurchaseMode() == PurchaseMode::IAP;
    const auto price = isIap ? std::optional(viewAdapter->GetIAPPrice()) : std::nullopt;
    const auto costs = viewAdapter && !isIap ? std::optional(viewAdapter->GetLocalStoreProductCosts()) : std::nullopt;
    // Writes a null instead of skipping the key, so that a name from an earlier call doesn't
    // remain.
    data["name_text"] = viewAdapter ? Value(viewAdapter->GetProductName()) : Value();
    data["description_text"] = product.productDescription;
    data["has_fullscreen_background"] = fullscreenImage && !fullscreenImage->empty();
    data["fullscreen_image_address"] = fullscreenImage;
    data["has_background"] = !product.backgroundAsset.empty();
    data["background_address"] = product.backgroundAsset;
    data["has_image"] = !product.titleAsset.empty();
    data["image_address"] = product.titleAsset;
    data["is_iap"] = isIap;
    data["price_text"] = price;
    data["is_bundle_product"] = viewAdapter ? Value(viewAdapter->IsBundle()) : Value();
    // These costs are for one piece. `ProductsViewPopulatorHelper::PopulateBuyButton` later
    // replaces them under the same key with the costs for the chosen number.
    data["costs"] = CostListWidgetDataFactory::PopulateCostListWidget(costs, /*purchaseCount=*/1, price);
}

void ProductWidgetDataFactory::PopulateMacaron(const DictionaryRef& data, const AbstractProductDetails& product) {
    // The macaron is a label with two texts, such as "50%" and "OFF", or "3x" and "Value". The promo tag of a style
    // only contains the first.
    const auto promoTag = ProductRules::GetStyle<std::string>(product, "promo_tag_text");
    // Explicit macaron texts win, and the promo tag only fills gaps. With just the tag "3x", the
    // label becomes "3x" and "Value". With the tag "50%" and `show_macaron_off_text`, it becomes
    // "50%" and "OFF", because that flag is checked before the tag.
    auto headline = ProductRules::GetStyle<std::string>(product, "macaron_text");
    auto subText = ProductRules::GetStyle<std::string>(product, "macaron_sub_text");
    if (headline.empty())
        headline = promoTag;
    if (subText.empty() && ProductRules::GetStyle<bool>(product, "show_macaron_off_text"))
        subText = LocalizedString("OFF");
    else if (subText.empty() && !promoTag.empty())
        subText = LocalizedString("Value");
    const bool isShown = !headline.empty() || !subText.empty();
    data["has_macaron"] = isShown;
    data["macaron_text"] = headline;
    data["macaron_sub_text"] = subText;
    // These keys describe the same label.
    data["should_show_promo_tag"] = isShown;
    data["promo_tag_text"] = headline;
}

void ProductWidgetDataFactory::PopulatePriceSavings(const DictionaryRef& data, const AbstractProductDetails& product,
                                                    const Adapter& viewAdapter) {
    // The contents are worth this multiple of the price.
    const double worth = product.valueBadge.value_or(0);
    // Null if the product isn't sold for real money. Such a product shows no savings, whatever its
    // badge says.
    const auto realMoneyProduct = viewAdapter.As<IAPProductContentsViewAdapter>();
    // Below 1, the saving would be negative.
    const bool hasSavings = realMoneyProduct && worth >= 1;
    // If `worth` is 3 and the price is 5, the struck price is 3 * 5 = 15 and the saved price is (3
    // - 1) * 5 = 10. A missing badge counts as 0, which hides both.
    data["has_struck_price"] = hasSavings;
    data["struck_price_text"] = hasSavings ? StoreService::GetPriceMultiple(*realMoneyProduct, worth) : "";
    data["has_saved_price"] = hasSavings;
    data["saved_price_text"] = hasSavings ? StoreService::GetPriceMultiple(*realMoneyProduct, worth - 1) : "";
}

void ProductWidgetDataFactory::PopulateAvailableAmount(const DictionaryRef& data,
                                                       const AbstractPromoProductDetails* promo) {
    // Tests whether a limit is set, not how high it is. Without one, both numbers become
    // `INT32_MAX`, which stands for "unlimited".
    const bool isLimited = promo && promo->promoMaxPurchaseCount;
    data["has_amount_limit"] = isLimited;
    data["amount_limit_number"] = isLimited ? *promo->promoMaxPurchaseCount : INT32_MAX;
    // Dereferencing the result relies on `AvailableAmount` returning a value whenever
    // `promoMaxPurchaseCount` is set.
    data["available_amount_number"] = isLimited ? *Promo::AvailableAmount(*promo) : INT32_MAX;
}

void ProductWidgetDataFactory::PopulatePromoTimer(const DictionaryRef& data, const AbstractPromoProductDetails* promo) {
    // An end date alone isn't enough: the style must also ask for the timer.
    const bool isShown =
        promo && promo->promoEndDate && ProductRules::GetStyle<bool>(*promo, "should_show_promo_timer");
    PopulateProductTimer(data, "promo_timer", TimerType::ABSTRACT_PROMO_PRODUCT, isShown ? promo : nullptr);
}

void ProductWidgetDataFactory::PopulateCooldownTimer(const DictionaryRef& data,
                                                     const AbstractPromoProductDetails* promo) {
    // The flag is only as current as the last call. The helper observes the cooldown and fills the
    // data again when it changes.
    const bool isShown = promo && Promo::IsInCooldown(*promo);
    PopulateProductTimer(data, "cooldown_timer", TimerType::PRODUCT_PURCHASE_COOLDOWN, isShown ? promo : nullptr);
}

void ProductWidgetDataFactory::PopulateVipState(const DictionaryRef& data, const AbstractProductDetails& product) {
    // The VIP state is only requested for VIP products. Others get an inactive state, so their
    // keys are written as well.
    const auto vip =
        ProductRules::IsVip(product) ? ProductRules::GetVipState(product) : ProductRules::VipState{.active = false};
    data["is_vip_active"] = vip.active;
    // The tracker comes with the VIP state, not from a `TimerType`, so this bypasses
    // `PopulateProductTimer`. An active VIP state without a tracker shows no timer.
    PopulateTimer(data, "vip_timer", vip.expiryTimerTracker != nullptr, vip.expiryTimerTracker);
}

} // namespace Pellory

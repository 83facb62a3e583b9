/*
 * Maps the shop's products between keyed data and their records, and defines their order. The
 * mappings build on each other through `Inherit`: the common members come first, then those for
 * promotions, then those of either the real-money or the local product. Lists that a product can't
 * do without go through `ProductIncompleteIfAnyNull`, which leaves a trailing null as a marker for
 * `StoreStore`. `GetProductsPacket` holds the finished products of both kinds.
 */
#include "game/store/records/product_details.h"

#include "game/common/records/cost.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

#include <algorithm>
#include <utility>

namespace Pellory {
namespace {

/// Reads a list of costs or rewards, without its null elements. If there were any, adds one null at the end. It tells
/// `StoreStore` that the product is incomplete and must be left out.
struct ProductIncompleteIfAnyNull {
    template <class T>
    static void Read(const Value& data, std::vector<Ref<T>>& target, ReadContext& context) {
        Codec<std::vector<Ref<T>>>::Read(data, target, context);
        // Looks for nulls in the raw data, because the target no longer contains them. For
        // example, [a, null, b, null] becomes a, b and a single null, while [a, b] stays as it is.
        // The `IsList` test comes first so that `AsList` is only called on a list.
        if (data.IsList() && std::ranges::any_of(data.AsList(), &Value::IsNull))
            target.push_back(nullptr);
    }

    template <class T>
    static Value Write(const std::vector<Ref<T>>& source, WriteContext& context) {
        // Does not remove the marker, so a list that was read as incomplete is handed on with its
        // trailing null.
        return Codec<std::vector<Ref<T>>>::Write(source, context);
    }
};

} // namespace

// These keys belong to an object of their own under "properties", not beside the keys of the
// product.
void AbstractProductDetails::Properties::Describe(Fields<Properties>& fields) {
    fields.Add("product_view_title_text", &Properties::productViewTitleText)
        .Add("product_view_owned_text", &Properties::productViewOwnedText)
        .Add("product_view_buy_button_text", &Properties::productViewBuyButtonText)
        .Add("notify_on_cooldown_end", &Properties::notifyOnCooldownEnd);
}

int AbstractProductDetails::CompareTo(const Ref<AbstractProductDetails>& other) const {
    if (!other)
        return 0;
    // Pairs only look at the second member if the first ones are equal. Category 1 with index 9
    // comes before category 2 with index 0, and within category 2, index 0 comes before index 5.
    return Compare(std::pair(sortingCategory, sortingIndex), std::pair(other->sortingCategory, other->sortingIndex));
}

// All other product records take over this mapping, so a key added here is read for both
// real-money and local products, and a null reward description marks either kind as incomplete.
void AbstractProductDetails::Describe(Fields<AbstractProductDetails>& fields) {
    fields.Add("product_id", &AbstractProductDetails::productId)
        .Add("product_name", &AbstractProductDetails::productName)
        .Add("product_description", &AbstractProductDetails::productDescription)
        .Add("product_tagline", &AbstractProductDetails::productTagline)
        .Add("content_title", &AbstractProductDetails::contentTitle)
        .Add("product_type", &AbstractProductDetails::productType)
        .Add("sorting_category", &AbstractProductDetails::sortingCategory)
        .Add("sorting_index", &AbstractProductDetails::sortingIndex)
        .Add("background_asset", &AbstractProductDetails::backgroundAsset)
        .Add("title_asset", &AbstractProductDetails::titleAsset)
        .Add("icon_asset", &AbstractProductDetails::iconAsset)
        .Add("reveal_asset", &AbstractProductDetails::revealAsset)
        .Add("title_top_color", &AbstractProductDetails::titleTopColor)
        .Add("title_bottom_color", &AbstractProductDetails::titleBottomColor)
        .Add("title_in_background", &AbstractProductDetails::titleInBackground)
        .Add("value_badge", &AbstractProductDetails::valueBadge)
        .Add("styled_product_title", &AbstractProductDetails::styledProductTitle)
        .Add("reward_reveal_type", &AbstractProductDetails::rewardRevealType)
        .Add<ProductIncompleteIfAnyNull>("reward_descriptions", &AbstractProductDetails::rewardDescriptions)
        .Add("requirements", &AbstractProductDetails::requirements)
        .Add("properties", &AbstractProductDetails::properties)
        .Add("style", &AbstractProductDetails::style);
}

// The dates, counts and cooldown members are optional, so that a missing value can be told apart
// from zero: a product without a maximum count is not one with a maximum of 0.
void AbstractPromoProductDetails::Describe(Fields<AbstractPromoProductDetails>& fields) {
    fields.Inherit<AbstractProductDetails>()
        .Add("promo_start_date", &AbstractPromoProductDetails::promoStartDate)
        .Add("promo_end_date", &AbstractPromoProductDetails::promoEndDate)
        .Add("promo_purchase_count", &AbstractPromoProductDetails::promoPurchaseCount)
        .Add("promo_max_purchase_count", &AbstractPromoProductDetails::promoMaxPurchaseCount)
        .Add("promo_purchase_cooldown_start_date", &AbstractPromoProductDetails::promoPurchaseCooldownStartDate)
        .Add("promo_purchase_cooldown_end_date", &AbstractPromoProductDetails::promoPurchaseCooldownEndDate)
        .Add("promo_purchase_cooldown_seconds", &AbstractPromoProductDetails::promoPurchaseCooldownSeconds)
        .Add("promo_properties", &AbstractPromoProductDetails::promoProperties)
        .Add("highlight_type", &AbstractPromoProductDetails::highlightType)
        .Add("highlight_sort_order", &AbstractPromoProductDetails::highlightSortOrder)
        .Add("highlight_text", &AbstractPromoProductDetails::highlightText);
}

void AppStoreProductDetails::Item::Describe(Fields<Item>& fields) {
    fields.Add("item_id", &Item::itemId).Add("item_count", &Item::itemCount);
}

// The reward lies one level deeper than the list element. The null check on the list sees this
// element, not the reward inside it.
void AppStoreProductDetails::AppItem::Describe(Fields<AppItem>& fields) {
    fields.Add("item_data", &AppItem::itemData);
}

// The priorities match the items by index, which only holds for a list without the marker. In [a,
// null, b] with the priorities [1, 2, 3], b moves to index 1 and would be paired with 2 instead of
// 3.
void AppStoreProductDetails::Describe(Fields<AppStoreProductDetails>& fields) {
    fields.Inherit<AbstractPromoProductDetails>()
        .Add("product_balance", &AppStoreProductDetails::productBalance)
        .Add("product_points", &AppStoreProductDetails::productPoints)
        .Add<ProductIncompleteIfAnyNull>("product_item_list", &AppStoreProductDetails::productItemList)
        .Add<ProductIncompleteIfAnyNull>("product_app_item_list", &AppStoreProductDetails::productAppItemList)
        .Add("balance_priority", &AppStoreProductDetails::balancePriority)
        .Add("points_priority", &AppStoreProductDetails::pointsPriority)
        .Add("item_list_priority", &AppStoreProductDetails::itemListPriority)
        .Add("app_item_list_priority", &AppStoreProductDetails::appItemListPriority);
}

// A cost that was dropped without the marker would make the product look cheaper than it is, so
// this list needs the null check too.
void LocalStoreProductDetails::Describe(Fields<LocalStoreProductDetails>& fields) {
    fields.Inherit<AbstractPromoProductDetails>()
        .Add<ProductIncompleteIfAnyNull>("costs", &LocalStoreProductDetails::costs)
        .Add("purchase_requirements", &LocalStoreProductDetails::purchaseRequirements)
        .Add("unmet_requirement_message", &LocalStoreProductDetails::unmetRequirementMessage);
}

void GetProductsPacket::Describe(Fields<GetProductsPacket>& fields) {
    fields.Add("iap_products", &GetProductsPacket::iapProducts)
        .Add("local_products", &GetProductsPacket::localProducts);
}

} // namespace Pellory

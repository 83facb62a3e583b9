/*
 * Answers questions about the catalogue in `StoreStore`: which products contain a reward, which
 * one to suggest to a player who wants it, and which products or active subscriptions raise the
 * attributes of a group. A suggestion runs through up to three searches, and the first one that
 * finds a product ends it. For attributes, the group's name is turned into requirement rewards and
 * into attribute names, which are matched against the products' rewards and the subscription
 * table. The functions only read the store, so a result reflects the catalogue at the time of the
 * call.
 */
#include "foundation/collections/list_extension.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/reward_deep_link_extension.h"
#include "game/inventory/records/reward_deep_link.h"
#include "game/research/model/requirement_extension.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/app_store_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"

// The functions of `StoreService` that find products which contain a reward or grant an attribute group.

namespace Pellory {
namespace {

using Iap = AppStoreProductDetailsExtension;
using IapProduct = Ref<AppStoreProductDetails>;

} // namespace

StoreService::Products StoreService::GetProductsGrantingReward(const Reward& reward) {
    Products products;
    // The lambda is generic because the two dictionaries hold different record types. Both convert
    // to the element type of `Products`. App-store products come before local ones in the result.
    const auto collectFrom = [&](const auto& catalogue) {
        for (const auto& [id, product] : catalogue) {
            const bool offersEnoughOfReward = AbstractProductDetailsExtension::IsRewardAvailable(*product, reward);
            if (offersEnoughOfReward)
                products.push_back(product);
        }
    };
    collectFrom(StoreStore::Instance().iapProductDetails);
    collectFrom(StoreStore::Instance().localStoreProductDetails);
    return products;
}

// A null from one step starts the next, and a null from the last one means that there is nothing
// to suggest. A linked product wins even if it contains too little of the reward, so a bundle is
// only tried when there is no link or the link yields no product at all.
IapProduct StoreService::SuggestAvailableProductBasedOnDesiredReward(const Reward& reward) {
    if (IapProduct linked = GetLinkedProductForReward(reward))
        return linked;
    if (IapProduct bundle = GetRandomBundleContainingReward(reward))
        return bundle;
    return GetBestNonBundleContainingReward(reward);
}

IapProduct StoreService::GetLinkedProductForReward(const Reward& reward) {
    const Ref<RewardDeepLink> link =
        TechTreeStore::Tables().rewardDeepLinks[static_cast<int>(reward.rewardType)].Get(reward.rewardId);
    if (!link)
        return nullptr;
    std::vector<IapProduct> products = RewardDeepLinkExtension::GetProducts(*link, /*onlyPurchasable=*/true);
    // If the reward's amount is 100 and the link leads to products with 50 and 200, this loop
    // returns the one with 200. With 50 and 80 it finds none, and the end of the function falls
    // back to the one with 50, as the first in the list.
    for (const IapProduct& product : products) {
        const bool offersEnoughOfReward = Iap::IsRewardAvailable(*product, reward);
        if (offersEnoughOfReward)
            return product;
    }
    // The link's additional products are only meant for the case that it has no others on sale.
    if (products.empty())
        products = RewardDeepLinkExtension::GetAdditionalProducts(*link, /*onlyPurchasable=*/true);
    // Suggest the first product even if it doesn't contain enough of the reward.
    return products.empty() ? nullptr : products.front();
}

IapProduct StoreService::GetRandomBundleContainingReward(const Reward& reward) {
    // This vector is a copy, so erasing from it leaves the catalogue as it is. If no bundle
    // remains, the null return lets the search go on with products that aren't bundles.
    std::vector<IapProduct> bundles = StoreStore::Instance().iapProductDetails.Values();
    std::erase_if(bundles, [&](const IapProduct& product) {
        return !Iap::IsBundle(*product) || !Iap::IsRewardAvailable(*product, reward);
    });
    return bundles.empty() ? nullptr : ListExtension::GetRandomElement(bundles);
}

// For a reward amount of 100 and products with 50, 500, 200 and 300 in this order, the best one is
// first 50, then 500 because 50 doesn't cover the amount, then 200 because it still covers it. 300
// is more than 200 and is passed over. Between equal amounts, the later product wins.
IapProduct StoreService::GetBestNonBundleContainingReward(const Reward& reward) {
    IapProduct best;
    int64_t bestAmount = 0;
    for (const auto& [id, product] : StoreStore::Instance().iapProductDetails) {
        const int64_t amount = Iap::GetMatchingRewardAmount(*product, reward);
        const bool canBeBought = AbstractPromoProductDetailsExtension::IsOnSale(*product);
        if (!canBeBought || Iap::IsBundle(*product) || amount <= 0)
            continue;
        // As long as no product covers the reward's amount, prefer larger products. Then prefer smaller ones that still
        // cover it.
        const bool bestCoversAmount = bestAmount >= reward.amount;
        const bool isBetter = bestCoversAmount ? reward.amount <= amount && amount <= bestAmount : amount >= bestAmount;
        // The test for null matters if the reward's amount is zero. Then the initial `bestAmount`
        // of 0 already counts as covering it, and no positive amount could be at most 0, so
        // without this test nothing would be chosen.
        if (!best || isBetter) {
            best = product;
            bestAmount = amount;
        }
    }
    return best;
}

Ref<Reward> StoreService::GetPelloryRewardPointsReward(int amount) {
    return New<Reward>(PELLORY_REWARD_TYPE, PELLORY_ITEM_ID, amount);
}

bool StoreService::DoesProductGrantAttributeGroup(const AbstractProductDetails& productDetails,
                                                  const std::string& attributeGroupName, const DictionaryRef& context) {
    // A product with rows in this table is judged by these rows alone. If none of them names an
    // attribute of the group, the result is false, and the product's rewards aren't looked at.
    if (const auto* rows = TechTreeStore::Tables().iapSubscriptionAttributes.Find(productDetails.productId)) {
        const HashSet<std::string> names = AttributeService::GetAttributeNamesPartOfAttributeGroup(attributeGroupName);
        return std::ranges::any_of(*rows, [&](const auto& row) { return names.Contains(row->attributeKey); });
    }
    // Despite its name, `GetResearchRewardsForAttributeGroup` also returns other requirements that increase these
    // attributes, such as perks. `IsRewardAvailable` returns false for a product that isn't on sale.
    return std::ranges::any_of(GetResearchRewardsForAttributeGroup(attributeGroupName, context),
                               [&](const Ref<Reward>& reward) {
                                   return AbstractProductDetailsExtension::IsRewardAvailable(productDetails, *reward);
                               });
}

std::vector<Ref<Reward>> StoreService::GetResearchRewardsForAttributeGroup(const std::string& attributeGroupName,
                                                                           const DictionaryRef& context) {
    std::vector<Ref<Reward>> rewards;
    // The amount is 1 because a requirement is either granted or not, so a product has to contain
    // it just once to match.
    for (const int id : RequirementExtension::GetRequirementIdsGrantingAttributeGroup(attributeGroupName, context))
        rewards.push_back(New<Reward>(RewardType::REQUIREMENT, id, 1));
    return rewards;
}

// Joins two separate sources. Subscriptions are found by their rows in the table, so they don't
// need a matching reward among their contents.
StoreService::Products StoreService::GetProductsGrantingAttributeGroup(const std::string& attributeGroupName,
                                                                       const DictionaryRef& context) {
    Products products;
    // These rewards are the requirements, such as perks, that increase the attributes.
    for (const Ref<Reward>& reward : GetResearchRewardsForAttributeGroup(attributeGroupName, context))
        std::ranges::copy(GetProductsGrantingReward(*reward), std::back_inserter(products));
    // `GetProductsGrantingReward` has already left out app-store products without a price there. The subscriptions may
    // still include some.
    for (const IapProduct& subscription : GetSubscriptionsGrantingAttributeGroup(attributeGroupName)) {
        if (Iap::AvailableInStore(*subscription))
            products.push_back(subscription);
    }
    return products;
}

std::vector<IapProduct> StoreService::GetSubscriptionsGrantingAttributes(const HashSet<std::string>& attributeNames) {
    // A set, because a subscription can have several rows with attributes from `attributeNames`
    // and should still be returned once.
    HashSet<IapProduct> subscriptions;
    for (const auto& rows : TechTreeStore::Tables().iapSubscriptionAttributes.Values()) {
        for (const Ref<IapSubscriptionAttribute>& row : rows) {
            const IapProduct product = StoreStore::Instance().iapProductDetails.Get(row->productId);
            // The table may name products that the catalogue doesn't contain at the moment. Their
            // rows are skipped, so callers never get a null.
            if (product && attributeNames.Contains(row->attributeKey))
                subscriptions.Add(product);
        }
    }
    return subscriptions.ToVector();
}

std::vector<IapProduct> StoreService::GetSubscriptionsGrantingAttributeGroup(const std::string& attributeGroupName) {
    return GetSubscriptionsGrantingAttributes(
        AttributeService::GetAttributeNamesPartOfAttributeGroup(attributeGroupName));
}

// The candidates come from the catalogue, so an active subscription counts only while the
// catalogue contains its product. Whether the product has a price doesn't matter here, unlike in
// `GetProductsGrantingAttributeGroup`.
bool StoreService::HasSubscriptionGrantingAttributeGroup(const std::string& attributeGroupName) {
    return std::ranges::any_of(
        GetSubscriptionsGrantingAttributeGroup(attributeGroupName),
        [](const IapProduct& product) { return StoreStore::Instance().HasActiveSubscription(product->productId); });
}

} // namespace Pellory

/*
 * Reads the contents of an app-store product, which are spread over its points, two item lists and
 * its reward descriptions. One group of functions looks for a single reward and decides whether
 * buying the product would supply enough of it. The other group flattens all four sources into one
 * list, either as plain rewards or as descriptions with a sort order. Whether the product can be
 * bought at all depends on the state of its promotion and on the native products in `StoreStore`.
 */
#include "game/store/model/app_store_product_details_extension.h"

#include "foundation/localization/localization_service.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/product_reward_utils.h"

namespace Pellory {
namespace {

// Both a missing entry and a 0 mean that there is no priority. With the priorities {5, 0}, index 0
// gives 5, while indexes 1 and 2 give null.
std::optional<int> PriorityAt(const std::vector<int>& priorities, size_t index) {
    return index < priorities.size() && priorities[index] != 0 ? std::optional(priorities[index]) : std::nullopt;
}

} // namespace

// Points and `rewardDescriptions` don't count here, so a product that has nothing else isn't a
// bundle.
bool AppStoreProductDetailsExtension::IsBundle(const Product& product) {
    return !product.productAppItemList.empty() || !product.productItemList.empty();
}

int64_t AppStoreProductDetailsExtension::GetMatchingRewardAmount(const Product& product, const Reward& reward) {
    // Premium currency is answered from the points alone, so the lists below are never searched
    // for it.
    if (reward.rewardType == RewardType::PREMIUM)
        return product.productPoints;
    // "App items" are rewards of any type. The other list contains only items of the inventory.
    for (const Ref<Product::AppItem>& appItem : product.productAppItemList) {
        // The first match decides. Amounts aren't added up, so two entries of 10 and 20 for the
        // same reward give 10.
        if (appItem->itemData && ProductRewardUtils::IsSameThing(*appItem->itemData, reward))
            return appItem->itemData->amount;
    }
    for (const Ref<Product::Item>& item : product.productItemList) {
        if (reward.rewardType == RewardType::ITEM && item->itemId == reward.rewardId)
            return item->itemCount;
    }
    return -1;
}

bool AppStoreProductDetailsExtension::HasEnough(const Product& product, const Reward& reward) {
    const int64_t offered = GetMatchingRewardAmount(product, reward);
    // The first check rejects both results for a missing reward, 0 and -1, before the amount is
    // compared with what the player still needs.
    return offered > 0 && ProductRewardUtils::CoversMissingAmount(reward, offered);
}

bool AppStoreProductDetailsExtension::AvailableInStore(const Product& product) {
    return StoreStore::Instance().nativeProducts.Contains(product.productId);
}

bool AppStoreProductDetailsExtension::IsRewardAvailable(const Product& product, const Reward& reward) {
    return HasEnough(product, reward) && AbstractPromoProductDetailsExtension::IsOnSale(product) &&
           AvailableInStore(product);
}

std::vector<Ref<Reward>> AppStoreProductDetailsExtension::AsRewardList(const Product& product) {
    std::vector<Ref<Reward>> rewards;
    // There is only one kind of points, so their id has no meaning.
    if (product.productPoints > 0)
        rewards.push_back(New<Reward>(RewardType::PREMIUM, 0, product.productPoints));
    for (const Ref<Product::Item>& item : product.productItemList)
        rewards.push_back(New<Reward>(RewardType::ITEM, item->itemId, item->itemCount));
    // "App items" are rewards of any type.
    for (const Ref<Product::AppItem>& appItem : product.productAppItemList) {
        // An entry without a reward is skipped. Otherwise the list gets the product's own reward
        // object, not a new one.
        if (appItem->itemData)
            rewards.push_back(appItem->itemData);
    }
    for (const Ref<RewardDescription>& description : product.rewardDescriptions)
        rewards.push_back(description->ToReward());
    return rewards;
}

std::vector<Ref<RewardDescription>> AppStoreProductDetailsExtension::AsRewardDescriptionList(const Product& product) {
    std::vector<Ref<RewardDescription>> descriptions;
    const auto addDescription = [&](const Reward& reward, std::optional<int> sortOrder) {
        // A shared record can only be changed while it is new, so the sort order is set in a copy.
        const auto description = New<RewardDescription>(*ICloneableRewardExtensions::AsRewardDescription(reward));
        // Replaces any sort order that the description already had, even with null if the product
        // sets no priority.
        description->sortOrder = sortOrder;
        descriptions.push_back(description);
    };
    if (product.productPoints > 0)
        addDescription({RewardType::PREMIUM, /*rewardId=*/1, product.productPoints}, product.pointsPriority);
    for (size_t i = 0; i < product.productItemList.size(); ++i) {
        const Product::Item& item = *product.productItemList[i];
        addDescription({RewardType::ITEM, item.itemId, item.itemCount}, PriorityAt(product.itemListPriority, i));
    }
    // "App items" are rewards of any type.
    for (size_t i = 0; i < product.productAppItemList.size(); ++i) {
        // The priority belongs to the position in the product's list. An entry without a reward is
        // left out but still uses up its index, so the entries after it keep their own priorities.
        if (const Ref<Reward>& reward = product.productAppItemList[i]->itemData)
            addDescription(*reward, PriorityAt(product.appItemListPriority, i));
    }
    // These are added as they are, so they keep their own sort order and are shared with the
    // product.
    descriptions.insert(descriptions.end(), product.rewardDescriptions.begin(), product.rewardDescriptions.end());
    return descriptions;
}

// The style entry only matters by being a non-empty string. If it is missing, the title isn't
// shown.
bool AppStoreProductDetailsExtension::ShowLocalizedTitle(const Product& product) {
    return LocalizationService::IsEnabled() &&
           !product.style.Get("textless_background").AsOrDefault<std::string>().empty();
}

} // namespace Pellory

#pragma once

#include "game/common/records/reward_reveal_type.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Cost;
struct Reward;
struct RewardDescription;

enum class PurchaseMode { LOCAL_STORE, IAP };

/// The members that all products of the shop have.
struct AbstractProductDetails : Object {
    enum class StoreProductType { BASIC, PROMO, PROMO_MARKET };

    struct Properties : Object {
        std::string productViewTitleText;
        std::string productViewOwnedText;
        std::string productViewBuyButtonText;
        bool notifyOnCooldownEnd = false;

        static void Describe(Fields<Properties>& fields);
    };

    std::string productId;
    std::string productName;
    std::string productDescription;
    std::string productTagline;
    std::string contentTitle;
    StoreProductType productType = StoreProductType::BASIC;
    int sortingCategory = 0;
    int sortingIndex = 0;
    std::string backgroundAsset;
    std::string titleAsset;
    std::string iconAsset;
    std::string revealAsset;
    int titleTopColor = 0;
    int titleBottomColor = 0;
    bool titleInBackground = false;
    /// The value of the product as a multiple of its price.
    std::optional<double> valueBadge;
    std::string styledProductTitle;
    RewardRevealType rewardRevealType{};
    std::vector<Ref<RewardDescription>> rewardDescriptions;
    Ref<PrerequisiteSet> requirements;
    Ref<Properties> properties;
    DictionaryRef style;

    /// Compares first the sorting categories, and then the positions in the category. Returns 0 if `other` is null.
    int CompareTo(const Ref<AbstractProductDetails>& other) const;

    static void Describe(Fields<AbstractProductDetails>& fields);
};

/// A product that can have a start and an end date, a purchase limit and a cooldown between purchases.
struct AbstractPromoProductDetails : AbstractProductDetails {
    enum class HighlightType {
        NONE,
        HIGHLIGHT_ONLY,
        ON_SESSION_START,
        ON_VIEWABLE_AND_ON_AVAILABLE,
        ON_PREREQUISITE_MET
    };

    std::optional<int64_t> promoStartDate;
    std::optional<int64_t> promoEndDate;
    std::optional<int> promoPurchaseCount;
    std::optional<int> promoMaxPurchaseCount;
    std::optional<int64_t> promoPurchaseCooldownStartDate;
    std::optional<int64_t> promoPurchaseCooldownEndDate;
    std::optional<int> promoPurchaseCooldownSeconds;
    Dictionary<std::string, std::string> promoProperties;
    HighlightType highlightType = HighlightType::NONE;
    int highlightSortOrder = 0;
    std::string highlightText;

    static void Describe(Fields<AbstractPromoProductDetails>& fields);
};

/// A product sold for real money.
struct AppStoreProductDetails : AbstractPromoProductDetails {
    struct Item : Object {
        int itemId = 0;
        int64_t itemCount = 0;

        static void Describe(Fields<Item>& fields);
    };

    struct AppItem : Object {
        Ref<Reward> itemData;

        static void Describe(Fields<AppItem>& fields);
    };

    int productBalance = 0;
    int productPoints = 0;
    std::vector<Ref<Item>> productItemList;
    std::vector<Ref<AppItem>> productAppItemList;
    std::optional<int> balancePriority;
    std::optional<int> pointsPriority;
    /// The display positions of the items in `productItemList`, at the same indexes. 0 means that the item has no fixed
    /// position.
    std::vector<int> itemListPriority;
    std::vector<int> appItemListPriority;

    static void Describe(Fields<AppStoreProductDetails>& fields);
};

/// A product sold for the game's own currencies and items.
struct LocalStoreProductDetails : AbstractPromoProductDetails {
    std::vector<Ref<Cost>> costs;
    Ref<PrerequisiteSet> purchaseRequirements;
    std::string unmetRequirementMessage;

    static void Describe(Fields<LocalStoreProductDetails>& fields);
};

struct GetProductsPacket : Object {
    std::vector<Ref<AppStoreProductDetails>> iapProducts;
    std::vector<Ref<LocalStoreProductDetails>> localProducts;

    static void Describe(Fields<GetProductsPacket>& fields);
};

} // namespace Pellory

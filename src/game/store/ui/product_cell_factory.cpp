#include "game/store/ui/product_cell_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/rewards/cost_list_widget_data_factory.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/heroes/records/hero.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/research/records/requirement.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/product_contents_view_adapter.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/local_store_product_details_extension.h"
#include "game/store/model/product_reward_utils.h"
#include "game/store/model/video/rewarded_video_service.h"
#include "game/store/ui/product_widget_data_factory.h"
#include "game/store/ui/ui_store_service.h"
#include "runtime/console.h"
#include "runtime/text.h"
#include "ui/views/view_hash.h"

namespace Pellory {
namespace {

using ProductRules = AbstractProductDetailsExtension;
using Promo = AbstractPromoProductDetailsExtension;
using Rewards = std::vector<Ref<RewardDescription>>;

/// The largest number of cells in a row. No screen is wide enough for more.
constexpr int mostCellsPerRow = 12;

/// Returns a number of cells from the product's style, where it may also be written as a text. Returns `fallback` if
/// the number is missing, unreadable, or not between 1 and `mostCellsPerRow`.
int GetProductStyleInt(const AbstractProductDetails& product, std::string_view key, int fallback) {
    const Value value = product.style.Get(key);
    if (value.IsNull())
        return fallback;
    const std::optional<int> number = value.IsText() ? TryParse<int>(value.AsText()) : value.TryAs<int>();
    if (number && *number >= 1 && *number <= mostCellsPerRow)
        return *number;
    const char* unreadable = value.IsText() ? "is not formatted correctly." : "could not be casted.";
    const char* problem = number ? "is outside the range of a row." : unreadable;
    Console::LogError(Format("{0} {1} {2}", product.productName, key, problem));
    return fallback;
}

/// Returns how many columns the product's cell fills. `CellsPerRowOf` returns how many columns its row has.
int CellSizeOf(const AbstractProductDetails& product) {
    return GetProductStyleInt(product, "cell_size", ProductCellFactory::DEFAULT_CELL_SIZE);
}

int CellsPerRowOf(const AbstractProductDetails& product) {
    return GetProductStyleInt(product, "cells_per_row", ProductCellFactory::DEFAULT_CELLS_PER_ROW);
}

std::string GetSubCellTemplate(const AbstractProductDetails& product, PurchaseMode mode, const Rewards& rewards,
                               const ProductCellFactory::SubCellIdentifiers& templatesForSingleReward) {
    if (const int size = CellSizeOf(product); size > 1)
        return Format("product_item_size_{0}", size);
    if (CellsPerRowOf(product) == 4)
        return "product_item_quarter";
    // A product for real money has this template even if it contains a single reward.
    if (mode != PurchaseMode::LOCAL_STORE || rewards.size() != 1)
        return "product_item_multiple";
    return templatesForSingleReward.Get(rewards.front()->rewardType, "product_item_single");
}

/// Gives the cell an id, by which the navigation finds the cell when it guides the player to the product.
void PopulateProductNavigationLink(const DictionaryRef& cell, const std::string& productId) {
    const DictionaryRef params{{"product_id", productId}};
    const ViewHash id = ViewHash::OfView(productId, /*layerKey=*/{}, {params});
    params["navigation_link_id"] = id;
    cell["navigation_link_params"] = params;
    cell["navigation_link_id"] = id;
}

void PopulateTimedRequirementDuration(const DictionaryRef& cell, const RewardDescription& reward) {
    const Ref<Requirement> requirement = TechTreeStore::Tables().requirements[reward.RewardId()];
    const Ref<RequirementLevel> level =
        requirement ? requirement->levels.Get(static_cast<int>(RewardDescriptionExtension::Count(reward))) : nullptr;
    if (level && level->expiryDurationSeconds)
        cell["amount"] = LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(*level->expiryDurationSeconds);
}

void PopulateSingleRewardForProduct(const DictionaryRef& cell, const RewardDescription& reward) {
    const int rewardId = reward.RewardId();
    if (reward.rewardType == RewardType::ITEM) {
        InventoryWidgetDataFactory::PopulateCounterUnitCard(cell, rewardId, /*valueTextKey=*/"value_text",
                                                            /*hasValueKey=*/"has_value");
    } else if (reward.rewardType == RewardType::HERO_UNLOCK) {
        if (const Ref<Hero> hero = TechTreeStore::Tables().heroes[rewardId])
            cell["roomy_rarity"] = hero->rarity;
    } else if (reward.rewardType == RewardType::EQUIPMENT) {
        FurnitureWidgetDataFactory::PopulateEquipmentCard(cell, rewardId);
    } else if (reward.rewardType == RewardType::REQUIREMENT) {
        PopulateTimedRequirementDuration(cell, reward);
    }
}

void PopulateRewards(const DictionaryRef& cell, const AbstractProductDetails& product, PurchaseMode mode,
                     const Rewards& rewards) {
    if (rewards.empty()) {
        Logging::LogError("{0} {1} does not have displayable any rewards", product.productId, product.productName);
    } else if (rewards.size() == 1) {
        if (mode == PurchaseMode::LOCAL_STORE)
            cell["amount"] = ProductRewardUtils::FormatCount(RewardDescriptionExtension::Count(*rewards.front()));
        PopulateSingleRewardForProduct(cell, *rewards.front());
    }
    // A product without a picture of its own shows its first reward.
    if (product.titleAsset.empty() && !rewards.empty())
        cell["image_address"] = ProductRewardUtils::IconOf(*rewards.front());
    // The style can list the most important rewards. "show_more_rewards" then says whether there are more.
    const ListRef highlights = ProductRules::GetStyle<ListRef>(product, "rewards_list");
    cell["rewards_list"] = highlights;
    cell["show_more_rewards"] = !highlights.IsEmpty() && std::ssize(rewards) > highlights.Count();
}

void PopulateProductCosts(const DictionaryRef& cell, const LocalStoreProductDetails* local) {
    const std::vector<Ref<Cost>> costs = local ? local->costs : std::vector<Ref<Cost>>();
    // The button has room for one cost. If there are several, the list only contains the first.
    if (local)
        cell["costs"] = CostListWidgetDataFactory::PopulateCostListWidget(costs, /*purchaseCount=*/1, /*iapPrice=*/{},
                                                                          /*hideMultipleCosts=*/true);
    // The number is at least 1. For example, a price in real money counts as one cost.
    cell["costs_count"] = std::max<int>(1, static_cast<int>(costs.size()));
    cell["is_rewarded_video_cost"] = CostExtension::ContainsRewardedVideo(costs);
    cell["can_skip_ads"] = RewardedVideoService::SkipAdsAllowed();
}

} // namespace

DictionaryRef ProductCellFactory::PopulateProduct(const Product& product,
                                                  const SubCellIdentifiers& templatesForSingleReward, int rowNumber) {
    const DictionaryRef cell{{"data_identifier", product.productId}};
    // The adapter is null, for example, if the product has just left the catalogue.
    const Ref<StoreProductContentsViewAdapter> adapter = StoreService::GetViewAdapterForProduct(product.productId);
    if (!adapter)
        return cell;
    const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product);
    const PurchaseMode mode = adapter->GetPurchaseMode();
    const Rewards rewards = ProductRules::GetDeliverableRewardDescriptions(product);
    // These are defaults, such as the cell's template. `PopulateProductDetails` replaces them with the values that the
    // product's style contains.
    cell["sub_cell_identifier"] = GetSubCellTemplate(product, mode, rewards, templatesForSingleReward);
    cell["row_number"] = rowNumber;
    cell["bundle_rarity"] = 0;
    ProductWidgetDataFactory::PopulateProductDetails(cell, product);
    PopulateProductNavigationLink(cell, product.productId);
    PopulateRewards(cell, product, mode, rewards);
    cell["info_params"] = UIStoreService::GetProductContentsViewParams(adapter, /*fadeInBuyButton=*/false);
    PopulateProductCosts(cell, local);
    PopulateCanBuy(cell, product);
    cell["enable_locked"] = local && local->purchaseRequirements && !local->purchaseRequirements->AreMet();
    cell["show_badge"] = ShowsBadge(product);
    return cell;
}

void ProductCellFactory::PopulateCanBuy(const DictionaryRef& cell, const Product& product) {
    const auto* local = dynamic_cast<const LocalStoreProductDetails*>(&product);
    const bool isAffordable = !local || LocalStoreProductDetailsExtension::CanAffordProductCost(*local);
    const bool isSoldOut = Promo::IsMaxAmountPurchased(product);
    cell["are_costs_owned"] = isAffordable;
    cell["is_max_purchase_reached"] = isSoldOut;
    cell["can_buy"] = isAffordable && !isSoldOut;
}

int ProductCellFactory::LayOutRows(const std::vector<Ref<Product>>& products, const ListRef& cells) {
    int rowCount = 0;
    size_t start = 0;
    while (start < products.size()) {
        // Add the first product, and then more as long as they fit into the row and need a row of the same width.
        const int cellsPerRow = CellsPerRowOf(*products[start]);
        std::vector<std::string> sizes;
        int filledCells = 0;
        size_t end = start;
        do {
            const int size = CellSizeOf(*products[end++]);
            sizes.push_back(std::to_string(size));
            filledCells += size;
        } while (end < products.size() && CellsPerRowOf(*products[end]) == cellsPerRow &&
                 filledCells + CellSizeOf(*products[end]) <= cellsPerRow);
        for (; filledCells < cellsPerRow; ++filledCells)
            sizes.push_back("1");
        // `cells` has one entry for each product, whatever its size. The entry names the template of its row, such as
        // "product_row_2_1" for a wide and a narrow product. The list begins a new row at each entry that "starts_row".
        const std::string rowTemplate = "product_row_" + Join(sizes, CELL_SIZE_DELIMITER);
        for (size_t i = start; i < end; ++i) {
            const DictionaryRef cell = cells[static_cast<int>(i)].AsDictionary();
            cell["cell_identifier"] = rowTemplate;
            cell["starts_row"] = i == start;
        }
        start = end;
        ++rowCount;
    }
    return rowCount;
}

bool ProductCellFactory::ShowsBadge(const Product& product) {
    const StoreStore& store = StoreStore::Instance();
    if (dynamic_cast<const LocalStoreProductDetails*>(&product))
        return store.seenProducts.unviewedPurchasableProducts.Contains(product.productId) &&
               !ProductRules::HasStyleFlag(product, NO_BADGE_STYLE_KEY);
    return store.seenProducts.unviewedIapPurchasableProducts.Contains(product.productId);
}

} // namespace Pellory

#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "game/research/ui/research_widget_data_factory.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using OptionalCell = RewardDetailWidgetDataFactory::OptionalCell;

const LocalizedString COUNT_FORMAT("×{0}");

const Dictionary<RewardType, const char*> CUSTOM_SUB_CELL_IDENTIFIERS{
    {RewardType::EQUIPMENT, "equipment_reward_cell"},
    {RewardType::HERO_SHARD, "hero_shard_reward_cell"},
    {RewardType::ITEM, "item_reward_cell"},
    {RewardType::REQUIREMENT, "timed_requirement_reward_cell"},
};

std::optional<Reward::Detail> DetailOrLog(RewardType rewardType, int rewardId) {
    const bool isKnown = RewardService::HasDetailFactory(rewardType);
    auto detail = isKnown ? RewardService::GetRewardTypeDetailFactory(rewardType).GetDetail(rewardId) : std::nullopt;
    if (!detail)
        Logging::LogError("Reward Detail does not exist for this reward: ({0}, {1})", rewardType, rewardId);
    return detail;
}

void PopulateCardOfType(const DictionaryRef& data, RewardType rewardType, int rewardId, int64_t amount) {
    if (rewardType == RewardType::ITEM)
        InventoryWidgetDataFactory::PopulateCounterUnitCard(data, rewardId, /*valueTextKey=*/"reward_value_text",
                                                            /*hasValueKey=*/"has_reward_value");
    if (rewardType == RewardType::EQUIPMENT)
        FurnitureWidgetDataFactory::PopulateEquipmentCard(data, rewardId);
    if (rewardType == RewardType::REQUIREMENT)
        RequirementWidgetDataFactory::PopulateRequirementReward(data, rewardId, /*level=*/SaturatingCast<int>(amount));
    if (rewardType == RewardType::HERO_SHARD)
        HeroWidgetDataFactory::PopulateHeroShardReward(data, rewardId);
}

void PopulateAmount(const DictionaryRef& data, int64_t amount) {
    data["reward_amount_number"] = amount;
    data["reward_amount_text"] = LocalizationUtility::FormatItemCount(amount, /*positiveZero=*/true,
                                                                      /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

ListRef DetailViewParams(const Ref<ICloneableRewardInfo>& reward, std::optional<int64_t> amount) {
    return RewardModelUtility::BuildRewardDetailArgs(reward->GetRewardType(), reward->RewardId(), amount,
                                                     /*showOwnedCount=*/true,
                                                     &PelloryViewConstants::Instance().viewRewardDetailPopup,
                                                     /*showInventory=*/false, /*protectedCapContext=*/{}, reward);
}

/// Replaces the content of `dataList` with the cells of the rewards. Rewards for which `populate` returns nothing get
/// no cell.
template <class T, class Populate>
ListRef FillList(const ListRef& dataList, const std::vector<Ref<T>>& rewards, Populate populate) {
    std::vector<Value> cells;
    for (const Ref<T>& reward : rewards) {
        // If the list already has cells, this reuses their dictionaries.
        const auto existingData = dataList.Get(static_cast<int>(cells.size())).AsOrDefault<DictionaryRef>();
        if (const OptionalCell cell = populate(existingData, reward))
            cells.emplace_back(*cell);
    }
    dataList.Items() = std::move(cells);
    return dataList;
}

} // namespace

OptionalCell RewardDetailWidgetDataFactory::PopulateReward(const DictionaryRef& data,
                                                           const Ref<ICloneableReward>& reward,
                                                           const RewardCellOptions& options) {
    const Ref<ICloneableReward> resolved = RewardService::ResolveReward(reward, options.shouldRemoveHiddenRewards);
    return resolved ? FillRewardCell(data, resolved, options) : std::nullopt;
}

ListRef RewardDetailWidgetDataFactory::PopulateRewards(const ListRef& dataList, const RewardSequence& rewards,
                                                       const RewardCellOptions& options) {
    return FillList(dataList, RewardService::ResolveRewards(rewards, options.shouldRemoveHiddenRewards),
                    [&](const auto& data, const auto& reward) { return FillRewardCell(data, reward, options); });
}

OptionalCell RewardDetailWidgetDataFactory::PopulateRewardDescription(const DictionaryRef& data,
                                                                      const Ref<ICloneableReward>& reward,
                                                                      bool shouldRemoveHiddenRewards,
                                                                      bool useSubCellIdentifiers) {
    const Ref<ICloneableReward> resolved = RewardService::ResolveReward(reward, shouldRemoveHiddenRewards);
    return resolved ? FillDescriptionCell(data, resolved, useSubCellIdentifiers) : std::nullopt;
}

ListRef RewardDetailWidgetDataFactory::PopulateRewardDescriptions(const ListRef& dataList,
                                                                  const RewardSequence& rewards,
                                                                  bool shouldRemoveHiddenRewards,
                                                                  bool useSubCellIdentifiers,
                                                                  std::optional<int64_t> timestamp) {
    // Replaces reward proxies with the rewards for which they stand at `timestamp`, or now if this is null.
    const auto resolvedRewards = RewardService::ResolveRewards(rewards, shouldRemoveHiddenRewards, timestamp);
    // `useSubCellIdentifiers` adds the key by which a grid can choose the template of each cell.
    return FillList(dataList, resolvedRewards, [&](const auto& data, const auto& reward) {
        return FillDescriptionCell(data, reward, useSubCellIdentifiers);
    });
}

ListRef
RewardDetailWidgetDataFactory::PopulateRewardDescriptions(const ListRef& dataList,
                                                          const std::vector<Ref<RewardDescription>>& rewardDescriptions,
                                                          bool shouldRemoveHiddenRewards, bool useSubCellIdentifiers) {
    // Replaces reward proxies with the rewards for which they stand now.
    const auto resolvedRewards = RewardService::ResolveRewards(rewardDescriptions, shouldRemoveHiddenRewards);
    return FillList(dataList, resolvedRewards, [&](const auto& data, const auto& description) {
        return FillDescriptionCell(data, description, useSubCellIdentifiers);
    });
}

OptionalCell RewardDetailWidgetDataFactory::PopulateCost(const DictionaryRef& data, const ICloneableReward& cost) {
    const auto detail = DetailOrLog(cost.GetRewardType(), cost.RewardId());
    if (!detail)
        return std::nullopt;
    const int64_t requiredAmount = cost.Amount();
    const int64_t ownedAmount = ICloneableRewardInfoExtensions::GetOwnedAmount(cost);
    constexpr auto shortenFrom = NameOfNumber::k_KILO;
    data["cost_icon_address"] = detail->assetName;
    data["cost_require_amount_number"] = requiredAmount;
    data["cost_require_amount_text"] =
        LocalizationUtility::FormatDecimal(requiredAmount, shortenFrom, /*truncated=*/true);
    data["cost_owned_amount_number"] = ownedAmount;
    data["cost_owned_amount_text"] = LocalizationUtility::FormatDecimal(ownedAmount, shortenFrom, /*truncated=*/true);
    data["cost_progress_amount_text"] = Format("{0} / {1}", ownedAmount, requiredAmount);
    data["cost_progress_amount"] = CommonWidgetDataFactory::Progress(ownedAmount, requiredAmount);
    data["cost_item_rarity"] = ICloneableRewardInfoExtensions::GetRarity(cost);
    data["is_enough"] = ownedAmount >= requiredAmount;
    data["present_view_params"] = ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewCostDetailPopup, {cost.GetRewardType(), cost.RewardId(), requiredAmount});
    return data;
}

ListRef RewardDetailWidgetDataFactory::PopulateCosts(const ListRef& dataList, const RewardSequence& costs,
                                                     bool shouldRemoveHiddenRewards) {
    return FillList(dataList, RewardService::ResolveRewards(costs, shouldRemoveHiddenRewards),
                    [](const auto& data, const auto& cost) { return PopulateCost(data, *cost); });
}

OptionalCell RewardDetailWidgetDataFactory::GetRewardDetailWidgetData(
    const DictionaryRef& data, RewardType rewardType, int rewardId, std::optional<int64_t> amount, bool showOwnedCount,
    const std::optional<DictionaryRef>& protectedCapContext, const AttributeSourceFilter& protectedCapSourceFilterFn,
    const ICloneableRewardInfo* reward) {
    const int64_t earnedAmount = amount.value_or(0);
    // Writes the keys that all reward cells have, unless the reward is unknown.
    if (!PopulateRewardHelper(data, rewardType, rewardId, reward, earnedAmount))
        return std::nullopt;

    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(rewardType);
    const int64_t ownedAmount = factory.GetOwnedAmount(rewardId, /*offsetAmount=*/0);
    data["is_owned_amount_visible"] = showOwnedCount;
    data["owned_amount_number"] = ownedAmount;
    data["earned_amount_number"] = earnedAmount;
    // Compares the owned or the earned amount with a cap. For rewards that attackers can take, this is the protected
    // cap: the amount that they can't take.
    PopulateOverCapHelper(data, rewardType, rewardId, showOwnedCount ? ownedAmount : earnedAmount, protectedCapContext,
                          protectedCapSourceFilterFn);

    const ListRef properties;
    for (const auto& [name, value] : factory.GetDisplayProperties(rewardId))
        properties.Add(DictionaryRef{{"name_text", name}, {"value_text", value}});
    data["property_list"] = properties;
    data["property_count"] = properties.Count();
    if (rewardType == RewardType::REQUIREMENT)
        RequirementWidgetDataFactory::PopulateRequirementRewardAttributes(data, rewardId,
                                                                          /*level=*/SaturatingCast<int>(earnedAmount));

    const std::optional<DictionaryRef> deepLink = factory.GetDeepLinkWidgetData(rewardId);
    data["has_deep_link"] = deepLink.has_value();
    data["deep_link"] = deepLink.value_or(DictionaryRef());
    return data;
}

OptionalCell RewardDetailWidgetDataFactory::PopulateRewardHelper(const DictionaryRef& data, RewardType rewardType,
                                                                 int rewardId, const ICloneableRewardInfo* reward,
                                                                 int64_t rewardAmount, bool useSubCellIdentifiers) {
    const auto detail = DetailOrLog(rewardType, rewardId);
    if (!detail)
        return std::nullopt;
    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(rewardType);
    // The value of one item, such as an amount of a resource or a time. Values up to 1 aren't shown.
    const float value = factory.GetValue(rewardId).value_or(0);
    data["reward_name_text"] = detail->name;
    data["reward_description_text"] = detail->description;
    data["reward_icon_address"] = detail->assetName;
    data["reward_background_address"] = detail->backgroundAssetName;
    data["has_background"] = !detail->backgroundAssetName.empty();
    data["has_reward_value"] = value > 1;
    data["reward_value_text"] =
        LocalizationUtility::FormatDouble(value, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
    data["reward_rarity_number"] = factory.GetRarity(rewardId, reward).value_or(0);
    data["is_reward_overcap"] = false;
    data["reward_cap_progress"] = 0;
    data["is_granted"] = true;
    data["is_giftable"] = factory.IsGiftable(rewardId);
    // The cell may have shown another reward before, so these keys must be reset.
    data["is_special"] = false;
    data["is_new_hero"] = false;
    data["can_upgrade"] = false;
    PopulateCardOfType(data, rewardType, rewardId, rewardAmount);
    if (useSubCellIdentifiers) {
        const auto* customIdentifier = CUSTOM_SUB_CELL_IDENTIFIERS.Find(rewardType);
        data["sub_cell_identifier"] = customIdentifier ? *customIdentifier : DEFAULT_SUB_CELL_IDENTIFIER;
    }
    return data;
}

void RewardDetailWidgetDataFactory::PopulateOverCapHelper(const DictionaryRef& data, RewardType rewardType,
                                                          int rewardId, int64_t shownAmount,
                                                          const std::optional<DictionaryRef>& protectedCapContext,
                                                          const AttributeSourceFilter& protectedCapSourceFilterFn) {
    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(rewardType);
    // Attackers can take what exceeds the protected cap. Rewards that are safe from them are compared with the owned
    // cap, which is the cap for the player's amount.
    const bool isLootable = factory.IsLootable(rewardId);
    const int64_t ownedCap = factory.GetOwnedCap(rewardId, /*offsetAmount=*/0);
    const float comparedCap = isLootable
                                  ? factory.GetProtectedCap(rewardId, protectedCapContext.value_or(DictionaryRef()),
                                                            protectedCapSourceFilterFn)
                                  : static_cast<float>(std::max<int64_t>(ownedCap, 0));
    const auto amountAsFloat = static_cast<float>(shownAmount);
    data["is_reward_overcap"] = isLootable && comparedCap < amountAsFloat;
    // Without an owned cap, the player can always get more, so the reward is never full. With one, a lootable reward
    // counts as full at its protected cap.
    const bool hasOwnedCap = ownedCap > 0;
    data["is_reward_full"] = hasOwnedCap && comparedCap <= amountAsFloat;
    data["reward_cap_progress"] = comparedCap > 0 ? amountAsFloat / comparedCap : 1.0f;
    data["reward_cap_number"] = comparedCap;
}

OptionalCell RewardDetailWidgetDataFactory::FillRewardCell(const DictionaryRef& data,
                                                           const Ref<ICloneableReward>& reward,
                                                           const RewardCellOptions& options) {
    const RewardType type = reward->GetRewardType();
    const int id = reward->RewardId();
    const int64_t amount = reward->Amount();
    // The helper writes the keys that all reward cells have. `useSubCellIdentifiers` adds the key by which a grid
    // can choose the template of each cell.
    if (!PopulateRewardHelper(data, type, id, reward.Get(), amount, options.useSubCellIdentifiers))
        return std::nullopt;
    PopulateAmount(data, amount);
    if (options.showOverCap)
        PopulateOverCapHelper(data, type, id, amount, options.protectedCapContext, options.protectedCapSourceFilterFn);
    if (options.includePresentViewParams) {
        const PelloryViewConstants& views = PelloryViewConstants::Instance();
        const ViewLayerPair& view =
            options.showOverCap ? views.viewRewardWithCapDetailPopup : views.viewRewardDetailPopup;
        data["present_view_params"] =
            RewardModelUtility::BuildRewardDetailArgs(type, id, amount, /*showOwnedCount=*/true, &view,
                                                      /*showInventory=*/true, options.protectedCapContext, reward);
    } else { // The screen can pass the reward to its own callback.
        data["reward_params"] = ListRef{Value(reward)};
    }
    return data;
}

OptionalCell RewardDetailWidgetDataFactory::FillDescriptionCell(const DictionaryRef& data,
                                                                const Ref<ICloneableReward>& reward,
                                                                bool useSubCellIdentifiers) {
    const int64_t amount = reward->Amount();
    // The helper writes the keys that all reward cells have. `useSubCellIdentifiers` adds the key by which a grid
    // can choose the template of each cell.
    if (!PopulateRewardHelper(data, reward->GetRewardType(), reward->RewardId(), reward.Get(), amount,
                              useSubCellIdentifiers))
        return std::nullopt;
    PopulateAmount(data, amount);
    data["is_granted"] = false;
    // Repeats the icon and the amount under other names.
    data.Set("reward_description_icon_address", data.Get("reward_icon_address"));
    data["reward_description_amount_number"] = amount;
    data["present_view_params"] = DetailViewParams(reward, amount);
    return data;
}

OptionalCell RewardDetailWidgetDataFactory::FillDescriptionCell(const DictionaryRef& data,
                                                                const Ref<RewardDescription>& description,
                                                                bool useSubCellIdentifiers) {
    // The helper writes the keys that all reward cells have. `useSubCellIdentifiers` adds the key by which a grid
    // can choose the template of each cell.
    if (!PopulateRewardHelper(data, description->rewardType, description->RewardId(), description.Get(),
                              RewardDescriptionExtension::Count(*description), useSubCellIdentifiers))
        return std::nullopt; // The reward is unknown.
    const std::string count = RewardDescriptionExtension::CountText(*description);
    data["is_granted"] = false;
    data["reward_amount_text"] = count.empty() ? Value() : Format(COUNT_FORMAT, count);
    data["is_special"] = description->isSpecial.value_or(false);
    data["present_view_params"] = DetailViewParams(description, /*amount=*/std::nullopt);
    return data;
}

} // namespace Pellory

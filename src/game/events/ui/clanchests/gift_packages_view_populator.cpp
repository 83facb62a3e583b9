/*
 * Fills the dialog of crew chests and sends the player's actions to the server. Changes in
 * ClanRewardStore lead to Refill, which first updates the shared loyalty gift data and then builds
 * a tab for each active chest group other than that of the loyalty gifts. The tabs and cells carry
 * parameter lists such as "open_all_params", which come back as the arguments of the callbacks
 * registered in RuntimeInitialize. Keys, order and types of these lists therefore have to match
 * the handlers.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/clanchests/clan_reward_utility.h"
#include "game/groups/model/group_service.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The dialog with the chests that the player has received through their crew. Each active chest group has its own tab.
/// Only the group of the loyalty gifts has none, because every tab shows the loyalty gifts.
class GiftPackagesViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<GiftPackagesViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void UpdateCanJoinGroup();
    void FillLoyaltyGiftStats(const ClanChestRewardStats& stats) const;
    DictionaryRef BuildTab(const ClanChestGroup& group) const;
    static DictionaryRef BuildCell(const UserClanChest& chest);

    void OnOpenLoyaltyGift(int64_t instanceId);
    void OnOpenAll(int groupId, const ListRef& instanceIds);
    void OnJoinGroup();

    // Shown in place of the experience when the crew is at the highest loyalty level.
    LocalizedString maxString = "MAX";
    Ref<ViewLayerPairAsset> loyaltyGiftDetailsView;
    ViewLayerPair joinGroupView;
    /// The widget data about loyalty gifts, which all tabs share. It stays as it was while
    /// `ClanRewardStore::rewardStats` is null, for example because the player has no crew.
    DictionaryRef loyaltyGiftStats;
};

const LocalizedString OPEN_ALL_LOCKED_MESSAGE("Upgrade living room to level 2 to open all!");

// Returns null if the chest isn't in the store, has no definition, or its definition has no group.
// Callers have to handle this.
Ref<ClanChestGroup> ChestGroupOf(int64_t instanceId) {
    const Ref<UserClanChest> chest = ClanRewardStore::Instance().chests.Get(instanceId);
    const Ref<ClanChest> definition = chest ? UserClanChestExtension::GetClanChest(*chest) : nullptr;
    return definition ? ClanChestExtension::GetClanChestGroup(*definition) : nullptr;
}

// Shared by ordinary chests and loyalty gifts. The group's display mode decides whether the chest
// is also cleared when it is opened. If the group is unknown, the chest is opened without being
// cleared.
void OpenChest(int64_t instanceId, bool sendReceiptByMail, ClanRewardAPI::Success success) {
    const Ref<ClanChestGroup> group = ChestGroupOf(instanceId);
    const bool clearOnOpen = group && group->displayMode == ClanChestGroup::DisplayMode::FULLSCREEN_DISPLAY_MODE;
    ClanRewardAPI::CollectClanChest(instanceId, sendReceiptByMail, clearOnOpen, std::move(success),
                                    GetPlayerFacingFailureCallback(), /*retry=*/true);
}

} // namespace

void GiftPackagesViewPopulator::Describe(Fields<GiftPackagesViewPopulator>& fields) {
    using Self = GiftPackagesViewPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("maxString", &Self::maxString)
        .Add("loyaltyGiftDetailsView", &Self::loyaltyGiftDetailsView)
        .Add("joinGroupView", &Self::joinGroupView);
}

void GiftPackagesViewPopulator::RuntimeInitialize() {
    using Self = GiftPackagesViewPopulator;
    // The base class overrides the same method, so its own setup has to be run explicitly.
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_open_loyalty_gift", &Self::OnOpenLoyaltyGift);
    AddCallback("on_loyalty_gift_details", [](const ListRef& args) {
        // The argument is the asset that FillLoyaltyGiftStats puts into
        // "loyalty_gift_details_params".
        ViewManager::Instance().PresentView(*args[0].As<Ref<ViewLayerPairAsset>>());
    });
    // Receives the group id and the list of chest ids, in the order of "open_all_params" in
    // BuildTab.
    AddCallback("on_open_all", &Self::OnOpenAll);
    AddCallback("on_clear_all", [](int chestGroupId) {
        ClanRewardAPI::ClearAll(chestGroupId, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
    });
    // Has no success callback, so unlike OnOpenLoyaltyGift it doesn't start a reveal of the
    // rewards.
    AddCallback("on_open_chest",
                [](int64_t instanceId) { OpenChest(instanceId, /*sendReceiptByMail=*/false, /*success=*/{}); });
    AddCallback("on_clear_chest", [](int64_t instanceId) {
        ClanRewardAPI::ClearClanChest(instanceId, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
    });
    AddCallback("on_join_group", &Self::OnJoinGroup);
}

void GiftPackagesViewPopulator::StartRuntimePopulating() {
    ClanRewardStore& store = ClanRewardStore::Instance();
    // The tabs depend on the chests, and the loyalty gift data on both the chests and the stats,
    // so a change of either one refills everything.
    CallNowAndOnChange(&GiftPackagesViewPopulator::Refill, store.chests, store.rewardStats);
    // Watched separately, so that a change of the unfoldings updates one entry and doesn't rebuild
    // the tabs.
    CallNowAndOnChange(&GiftPackagesViewPopulator::UpdateCanJoinGroup, UnfoldingStore::Instance().userUnfoldings);
}

void GiftPackagesViewPopulator::UpdateCanJoinGroup() {
    widgetData["can_join_group"] = UnfoldingService::IsUnfolded(UnfoldingStep::GROUP);
}

void GiftPackagesViewPopulator::Refill() {
    const bool isInGroup = GroupService::IsInGroup();
    widgetData["is_in_group"] = isInGroup;
    // Runs before the tabs are built, because BuildTab puts the same dictionary into each of them.
    // Missing stats are normal for a player without a crew. For a crew member they are logged, and
    // the tabs are still built with the earlier loyalty gift data.
    if (const Ref<ClanChestRewardStats> stats = ClanRewardStore::Instance().rewardStats.Val())
        FillLoyaltyGiftStats(*stats);
    else if (isInGroup)
        Logging::LogError("Reward stats should be available when the user is in a group.");

    const ListRef tabs;
    for (const Ref<ClanChestGroup>& chestGroup : TechTreeStore::Tables().clanChestGroups.ActiveRows()) {
        if (chestGroup->id != ClanChestGroup::LOYALTY_GIFT_GROUP_ID)
            tabs.Add(BuildTab(*chestGroup));
    }
    SetTabs(tabs);
}

void GiftPackagesViewPopulator::FillLoyaltyGiftStats(const ClanChestRewardStats& stats) const {
    // Never rounds up, so that 999,999 of a million doesn't look complete.
    const auto formatCurrent = [](int64_t amount) {
        return LocalizationUtility::FormatTruncatedDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
    };
    const auto formatTotal = [](int64_t amount) {
        return LocalizationUtility::FormatDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
    };
    // Chests can contain experience, which raises the crew's loyalty level, and keys, which bring loyalty gifts. The
    // view calls them "level points" and "reward points".
    const auto& unopenedGifts = ClanRewardStoreUtility::UnopenedLoyaltyGifts();
    // The dictionary is reached through a reference type, which is why this const method can fill
    // it. The tabs refer to the member, so it is refilled and not replaced.
    const DictionaryRef& data = loyaltyGiftStats;
    // Some keys below are set only under a condition. Without this call,
    // "open_loyalty_gift_params" would stay after the last gift was opened, and
    // "level_point_total_number" after the highest level was reached.
    data.Clear();
    data["unlocked_count"] = unopenedGifts.size();
    data["gift_icon_address"] = unopenedGifts.empty() ? ClanChestRewardStatsExtension::GetInactiveDisplayedAsset(stats)
                                                      : ClanChestRewardStatsExtension::GetActiveDisplayedAsset(stats);
    // Offers one gift at a time, the first unopened one. After it is opened, the change in the
    // store leads to a refill that offers the next.
    if (!unopenedGifts.empty())
        data["open_loyalty_gift_params"] = ListRef{unopenedGifts.front()->instanceId};
    data["loyalty_gift_details_params"] = ListRef{loyaltyGiftDetailsView};

    const std::optional<int64_t> nextLevelExperience = stats.levelExperienceEnd;
    data["level"] = stats.level;
    data["level_point_icon_address"] = ClanRewardUtility::GetLoyaltyGiftLevelPointDetail().assetName;
    // An empty levelExperienceEnd stands for the highest level. The number is then maxString, the
    // bar is full, and there is no total.
    data["is_max_level"] = !nextLevelExperience;
    data["level_point_current_number"] = nextLevelExperience ? formatCurrent(stats.experience) : std::string(maxString);
    if (nextLevelExperience)
        data["level_point_total_number"] = formatTotal(*nextLevelExperience);
    // Uses the same two amounts as the numbers above, so that bar and text agree. Both branches
    // are wrapped in Value to give the conditional expression one type.
    data["level_point_progress"] =
        nextLevelExperience ? Value(CommonWidgetDataFactory::Progress(stats.experience, *nextLevelExperience))
                            : Value(1);

    // The number of keys for a loyalty gift comes from the configuration and not from the stats.
    const int keysNeeded = ConfigStore::Config().keysForClanChest;
    data["reward_point_icon_address"] = ClanRewardUtility::GetLoyaltyGiftRewardPointDetail().assetName;
    data["reward_point_current_number"] = formatCurrent(stats.keys);
    data["reward_point_total_number"] = formatTotal(keysNeeded);
    data["reward_point_progress"] = CommonWidgetDataFactory::Progress(stats.keys, keysNeeded);
}

DictionaryRef GiftPackagesViewPopulator::BuildTab(const ClanChestGroup& group) const {
    const ClanRewardStore& store = ClanRewardStore::Instance();
    const CellList cells;
    const ListRef unopenedIds;
    // chestsByGroup holds only ids, and the chests themselves are looked up in chests. The two
    // must agree: an id listed here needs its chest there.
    for (const int64_t id : store.chestsByGroup.Get(group.id)) {
        const Ref<UserClanChest>& chest = store.chests.At(id);
        cells.Add(BuildCell(*chest));
        if (!chest->collected)
            unopenedIds.Add(id);
    }
    // With five chests of which two are unopened, the list has five cells, "current_chest_count"
    // is 2 and "is_all_opened" is false. Once these two are opened, the count is 0 and
    // "is_all_opened" is true. A group without chests has neither "has_chests" nor "is_all_opened"
    // set, so an empty tab can be told from a finished one.
    const DictionaryRef contents{{"loyalty_gift_stats", loyaltyGiftStats},
                                 {"chest_list", cells},
                                 {"has_chests", cells.Count() > 0},
                                 {"current_chest_count", unopenedIds.Count()},
                                 {"is_limited", group.limited},
                                 {"max_chest_count", AttributeService::Query(PelloryAttributeGroups::CLAN_CHEST_SLOTS)},
                                 {"is_all_opened", cells.Count() > 0 && unopenedIds.Count() == 0},
                                 {"can_open_all", AttributeService::Query(PelloryAttributeGroups::OPEN_ALL_LEVEL) > 0 &&
                                                      unopenedIds.Count() > 0},
                                 {"open_all_params", ListRef{group.id, unopenedIds}},
                                 {"clear_all_params", ListRef{group.id}}};
    TabWidgetDataHelper tab(group.header, {.pageAddress = "UI/Layouts/Package/Cells/TabPageWidget_Package",
                                           .tabAddress = "UI/Layouts/Shared/Cells/TabWidgetWithBadge",
                                           .contents = contents});
    // The badge counts unopened chests only, like "current_chest_count".
    tab.SetTabBadgeCount(unopenedIds.Count());
    return tab.GetWidgetData();
}

DictionaryRef GiftPackagesViewPopulator::BuildCell(const UserClanChest& chest) {
    const Ref<ClanChest> definition = UserClanChestExtension::GetClanChest(chest);
    // These entries are the same for opened and unopened chests. What the player can do with the
    // chest is added below.
    const DictionaryRef cell{{"data_identifier", chest.instanceId},
                             {"name", definition->name},
                             {"chest_asset_address", definition->displayedAsset},
                             {"is_opened", chest.collected},
                             {"sender_name", chest.thanksUsername},
                             {"reward_list", RewardDetailWidgetDataFactory::PopulateRewards(
                                                 /*dataList=*/{}, chest.rewards, {.useSubCellIdentifiers = true})}};
    // An opened chest without rewards keeps its closed picture, and has no "Clear" button.
    if (!chest.collected) {
        // A cell gets at most one of the two parameter lists, so a chest can be opened or cleared
        // but not both.
        cell["open_chest_params"] = ListRef{chest.instanceId};
    } else if (!chest.rewards.empty()) {
        // Replaces the address set above: "box" becomes "box_opened".
        cell["chest_asset_address"] = definition->displayedAsset + "_opened";
        cell["clear_chest_params"] = ListRef{chest.instanceId};
    }
    return cell;
}

void GiftPackagesViewPopulator::OnOpenLoyaltyGift(int64_t instanceId) {
    const Ref<ClanChestGroup> group = ChestGroupOf(instanceId);
    // The id comes from the widget data, so the group is checked again before the call. This also
    // rejects an id whose chest is no longer in the store.
    if (!group || group->id != ClanChestGroup::LOYALTY_GIFT_GROUP_ID)
        return Logging::LogError("Invalid loyalty gift, instance_id: {0}", instanceId);
    const auto reveal = [](const Ref<RewardCollectingPacket>& answer) {
        // An answer without rewards would give an empty summary, so nothing is revealed then.
        if (answer && !answer->collectedRewards.empty())
            RewardService::RevealRewards(answer->collectedRewards, RewardRevealType::REWARD_SUMMARY);
    };
    // Asks for a receipt by mail, which the other ways of opening chests in this dialog don't.
    OpenChest(instanceId, /*sendReceiptByMail=*/true, reveal);
}

void GiftPackagesViewPopulator::OnOpenAll(int chestGroupId, const ListRef& instanceIds) {
    // The same attribute is part of "can_open_all". If the call arrives although the level is
    // below 1, the player gets the reason as a toast and nothing is sent.
    if (AttributeService::Query(PelloryAttributeGroups::OPEN_ALL_LEVEL) < 1)
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::ClanChestError, OPEN_ALL_LOCKED_MESSAGE);
    // The callback delivers untyped values, while the API takes 64-bit ids. They are the chests
    // that were unopened when the tab was built.
    std::vector<int64_t> ids;
    for (const Value& id : instanceIds)
        ids.push_back(id.As<int64_t>());
    ClanRewardAPI::CollectAll(chestGroupId, ids, /*sendReceiptByMail=*/false, /*success=*/{},
                              GetPlayerFacingFailureCallback(),
                              /*retry=*/true);
}

void GiftPackagesViewPopulator::OnJoinGroup() {
    // The view for joining a crew is presented only if this call returns false. Otherwise the
    // feature isn't unfolded yet, and the service has taken over.
    if (!UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::GROUP))
        ViewManager::Instance().PresentView(joinGroupView);
}

// No code refers to this constant. It exists so that its function can add the populator to the
// type registry.
const Registration giftPackagesViewPopulator([](TypeRegistry& types) { types.Add<GiftPackagesViewPopulator>(); });

} // namespace Pellory

#include "game/inventory/ui/reward_with_cap_detail_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/records/other_user.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/records/skill_attribute.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"
#include "game/inventory/model/resource_utility.h"
#include "game/inventory/ui/rewards/reward_detail_view_populator.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

std::vector<int> FindReinforcerUserIds(const Site& homeSite) {
    std::vector<int> userIds;
    for (const Ref<March>& march :
         RealmService::GetMarchesToSite(homeSite.Key(), /*filter=*/{}, {Intent::DEFENSIVE_REINFORCE})) {
        if (march->ownerUserId)
            userIds.push_back(*march->ownerUserId);
    }
    return userIds;
}

/// Adds the attributes that the hero's skills grant to a home that the hero reinforces.
void AddAttributesForReinforcedHome(AttributeSources& sources, const UserHeroShallow& hero) {
    constexpr auto sourceType = AttributeSourceType::SOURCE_TYPE_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL;
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(hero.heroType, hero.heroTier)) {
        const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(*skill, hero.heroRank);
        if (!level)
            continue;
        const auto grantedAttributes = SkillLevelExtension::GetAttributes(
            *level, /*filter=*/&SkillAttributeExtension::IsValidSkillAttribute, /*wantedSource=*/sourceType);
        for (const auto& [name, amount] : grantedAttributes.value_or(AttributeValues()))
            sources[AttributeSourceKey(sourceType, hero.heroType)][name] += amount;
    }
}

std::string WholeNumberText(float value) {
    return LocalizationUtility::FormatDouble(RoundToInt(value), /*shortenDecimal=*/true, /*shortenToKilo=*/false);
}

} // namespace

ListRef RewardWithCapDetailPopulator::BuildArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount,
                                                bool showOwnedCount, const ViewLayerPair* viewLayerPair,
                                                bool showInventory,
                                                const std::optional<DictionaryRef>& protectedCapContext) {
    const ListRef args = RewardModelUtility::BuildRewardDetailArgs(rewardType, rewardId, amount, showOwnedCount,
                                                                   viewLayerPair, showInventory, protectedCapContext);
    // Removes the last argument, `reward`, which this view doesn't take.
    args.Items().pop_back();
    return args;
}

void RewardWithCapDetailPopulator::Describe(Fields<RewardWithCapDetailPopulator>& fields) {
    using Self = RewardWithCapDetailPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("protectedCapPointer1", &Self::capLabelInsideBar)
        .Add("protectedCapPointer2", &Self::capLabelAboveBar)
        .Add("protectedCapPointer3", &Self::capLabelBelowBar)
        .Add("storeDialog", &Self::storeDialog)
        .Add("protectedCapInfoDialog", &Self::protectedCapInfoDialog);
}

void RewardWithCapDetailPopulator::RuntimeInitialize() {
    AddCallback("on_get_more", &RewardWithCapDetailPopulator::OnGetMore);
    AddCallback("open_protected_cap_detail", &RewardWithCapDetailPopulator::OpenProtectedCapDetail);
}

void RewardWithCapDetailPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewardType, rewardId, showOwnedCount, amount, Optional(shouldShowGetMore),
                  Optional(protectedCapContext));
}

void RewardWithCapDetailPopulator::StartRuntimePopulating() {
    RegisterObservers();
    // The heroes with whom other players reinforce the home can protect more of its resources.
    if (rewardType == RewardType::RESOURCE)
        RequestReinforcerHeroes();
    PopulateUnchangingData();
    PopulateRewardAmountAndCap();
    PopulateCountdown();
}

const IRewardDetailFactory& RewardWithCapDetailPopulator::DetailFactory() const {
    return RewardService::GetRewardTypeDetailFactory(rewardType);
}

void RewardWithCapDetailPopulator::RegisterObservers() {
    observations.Add(RewardService::AddObservationOnAmountChangeSafe(
        Reward(rewardType, rewardId, 0), {this, &RewardWithCapDetailPopulator::OnAmountChange}));
    const ObserverCallback<> onCapChange{this, &RewardWithCapDetailPopulator::PopulateRewardAmountAndCap};
    observations.Observe(HeroStore::Instance().userHeroes, onCapChange);
    observations.Observe(AttributeService::ValueOf(PelloryAttributeGroups::PROTECTED_CAP), onCapChange);
}

void RewardWithCapDetailPopulator::OnAmountChange(int64_t oldAmount, int64_t newAmount) {
    // For energy, `oldAmount` is the amount of one second ago. If the last tick came late, the view may show an even
    // older amount, so this also compares `newAmount` with the amount in the view.
    if (oldAmount != newAmount || newAmount != widgetData.Get("owned_amount_number").TryAs<int64_t>())
        PopulateRewardAmountAndCap();
}

void RewardWithCapDetailPopulator::RequestReinforcerHeroes() {
    const Ref<Site> homeSite = RealmStore::Instance().UserCitySite();
    const std::vector<int> userIds = homeSite ? FindReinforcerUserIds(*homeSite) : std::vector<int>();
    // Clears the stored heroes if no other player's hero defends the home any more. They may have left the home while
    // another popup covered this one.
    if (userIds.empty())
        return reinforcerHeroShallowStats.Clear();
    // Doesn't repeat the same call after a failure, because other players may defend the home by then. Instead,
    // `RetryLater` usually runs this function again.
    const auto onFailure = RetryLater({this, &RewardWithCapDetailPopulator::RequestReinforcerHeroes});
    WorldAPI::GetUserHeroesAtLocation(userIds, homeSite->objectType, homeSite->objectId,
                                      {this, &RewardWithCapDetailPopulator::OnOtherUserInfoReceived}, onFailure,
                                      /*retry=*/false);
}

void RewardWithCapDetailPopulator::OnOtherUserInfoReceived(const Ref<OtherUsersHeroesInfo>& info) {
    if (IsDestroyed() || !info)
        return;
    reinforcerHeroShallowStats = info->otherUsersHeroesShallowStats;
    PopulateRewardAmountAndCap();
}

bool RewardWithCapDetailPopulator::HasStorageCap() const {
    return DetailFactory().GetOwnedCap(rewardId, /*offsetAmount=*/0) > 0;
}

void RewardWithCapDetailPopulator::PopulateUnchangingData() {
    widgetData["is_get_more_visible"] = shouldShowGetMore;
    widgetData["is_lootable"] = DetailFactory().IsLootable(rewardId);
    widgetData["has_owned_cap"] = HasStorageCap();
    if (rewardType == RewardType::RESOURCE)
        widgetData.At("navigation_link_params").As<DictionaryRef>()["resource_type"] =
            ResourceUtility::GetNavigationLinkValue(static_cast<ResourceType>(rewardId));
}

void RewardWithCapDetailPopulator::PopulateRewardAmountAndCap() {
    // `GetRewardDetailWidgetData` fills `widgetData`, and returns null for an unknown reward. The heroes who defend the
    // home can change how much is protected.
    const bool isKnownReward = RewardDetailWidgetDataFactory::GetRewardDetailWidgetData(
                                   widgetData, rewardType, rewardId, amount, showOwnedCount, protectedCapContext,
                                   HeroService::GetDefendingHeroSourceFilterFn())
                                   .has_value();
    if (!isKnownReward)
        return DismissView();
    // The view hides the bar with the protected caps if the reward has a storage cap.
    if (DetailFactory().IsLootable(rewardId) && !HasStorageCap())
        PopulateProtectedCaps();
    SetDirty();
}

void RewardWithCapDetailPopulator::PopulateProtectedCaps() {
    // With an empty set, only those attributes count that don't depend on who defends the home.
    permanentCap = DetailFactory().GetProtectedCap(
        rewardId, protectedCapContext, HeroAttributeUtils::GetAttributeSourceFilterFnMany(/*heroTypes=*/{}));
    capWithDefenderSlotHeroes = GetProtectedCapWithDefenders();
    capWithDefenderSlotAndReinforcerHeroes = GetProtectedCapWithDefenderSlotAndReinforcerHeroContribution();

    const int64_t ownedAmount = DetailFactory().GetOwnedAmount(rewardId, /*offsetAmount=*/0);
    const auto ownedAmountAsFloat = static_cast<float>(ownedAmount);
    const float fullCap = capWithDefenderSlotAndReinforcerHeroes;
    widgetData["is_reward_overcap"] = fullCap < ownedAmountAsFloat;
    const Ref<Site> homeSite = RealmStore::Instance().UserCitySite();
    const bool isShielded = homeSite && homeSite->IsShielded();
    const int64_t unprotectedAmount = isShielded ? 0 : ownedAmount - SaturatingCast<int64_t>(fullCap);
    widgetData["danger_text"] = unprotectedAmount > 0
                                    ? Format(LocalizedString("{1} {0} in danger!"),
                                             DetailFactory().GetDetail(rewardId).value_or(Reward::Detail()).name,
                                             LocalizationUtility::FormatDecimal(unprotectedAmount))
                                    : "";
    widgetData["reward_cap_number"] = fullCap;
    // Each cap includes the one before, so the three bars lie on top of each other.
    widgetData["reward_cap_progress"] = ShareOfBar(std::min(permanentCap, ownedAmountAsFloat));
    widgetData["reward_cap_progress_2"] = ShareOfBar(std::min(capWithDefenderSlotHeroes, ownedAmountAsFloat));
    widgetData["reward_cap_progress_3"] = ShareOfBar(std::min(fullCap, ownedAmountAsFloat));
    PositionCapLabels();
}

void RewardWithCapDetailPopulator::PopulateCountdown() {
    const bool canRefresh = rewardType == RewardType::ENERGY;
    widgetData["can_refresh"] = canRefresh;
    if (canRefresh)
        widgetData["refresh_countdown"] =
            RewardRefreshCountdownChildPopulator::PopulateWidgetData(rewardType, rewardId);
}

void RewardWithCapDetailPopulator::PositionCapLabels() const {
    const float capWithDefenders = capWithDefenderSlotHeroes;
    const float fullCap = capWithDefenderSlotAndReinforcerHeroes;
    // Each label marks another cap. The label inside the bar is only needed for three different caps. Otherwise, the
    // permanent cap moves to the label below the bar.
    if (permanentCap != capWithDefenders && capWithDefenders != fullCap) {
        ShowCapLabel(*capLabelInsideBar, permanentCap);
        ShowCapLabel(*capLabelAboveBar, capWithDefenders);
        ShowCapLabel(*capLabelBelowBar, fullCap);
    } else {
        capLabelInsideBar->Node().SetActive(false);
        if (fullCap != permanentCap)
            ShowCapLabel(*capLabelAboveBar, fullCap);
        else
            capLabelAboveBar->Node().SetActive(false);
        ShowCapLabel(*capLabelBelowBar, permanentCap);
    }
}

void RewardWithCapDetailPopulator::ShowCapLabel(Text& label, float cap) const {
    label.Node().SetActive(true);
    label.SetText(LocalizationUtility::FormatDouble(cap, /*shortenDecimal=*/true, /*shortenToKilo=*/true));
    const Vector2 anchor(ShareOfBar(cap), 0.5f);
    label.GetRectTransform().SetAnchors(anchor, anchor);
    label.GetRectTransform().SetAnchoredPosition({0, 0});
}

float RewardWithCapDetailPopulator::ShareOfBar(float value) const {
    return value / std::max(capWithDefenderSlotAndReinforcerHeroes, 1.0f);
}

float RewardWithCapDetailPopulator::GetProtectedCapWithDefenders() const {
    return DetailFactory().GetProtectedCap(rewardId, protectedCapContext,
                                           HeroService::GetDefendingHeroSourceFilterFn());
}

// Returns the cap with the player's own defenders and the heroes with which other players reinforce the home.
float RewardWithCapDetailPopulator::GetProtectedCapWithDefenderSlotAndReinforcerHeroContribution() const {
    AttributeSources reinforcerAttributes;
    for (const auto& [userId, heroes] : reinforcerHeroShallowStats) {
        // Only one hero of each player counts.
        if (!heroes.empty() && heroes.front())
            AddAttributesForReinforcedHome(reinforcerAttributes, *heroes.front());
    }
    // Reinforcers are only requested for resources. Other rewards must return here, because `GetProtectedCapWith` takes
    // `rewardId` for the id of a resource.
    if (reinforcerAttributes.IsEmpty())
        return GetProtectedCapWithDefenders();
    return ResourceRewardDetailFactory::GetProtectedCapWith(reinforcerAttributes, rewardId, protectedCapContext,
                                                            HeroService::GetDefendingHeroSourceFilterFn());
}

void RewardWithCapDetailPopulator::OpenProtectedCapDetail() {
    ViewManager::Instance().PresentView(
        protectedCapInfoDialog,
        ProtectedCapDetailPopulator::BuildArgs(permanentCap, capWithDefenderSlotHeroes - permanentCap,
                                               capWithDefenderSlotAndReinforcerHeroes - capWithDefenderSlotHeroes));
}

void RewardWithCapDetailPopulator::OnGetMore() {
    if (rewardType == RewardType::RESOURCE || rewardType == RewardType::ENERGY) {
        const int64_t cap = rewardType == RewardType::RESOURCE
                                ? SaturatingCast<int64_t>(GetProtectedCapWithDefenders())
                                : DetailFactory().GetOwnedCap(rewardId, /*offsetAmount=*/0);
        // The view expects an amount, but the player needs no certain one, so this passes a cap. The view shows it for
        // energy, and not for resources.
        UIInventoryService::PresentContextualInventoryViewForReward(rewardType, rewardId, cap,
                                                                    /*needsCertainAmount=*/false);
    } else if (!UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::STORE)) {
        // Opens the shop at its first tab. If the shop is already open below this view, it may show another tab, so it
        // is opened anew.
        ViewPresentorUtility::FollowLink(ViewLayerPairExtension::ToViewParams(storeDialog));
    }
}

ListRef ProtectedCapDetailPopulator::BuildArgs(float permanentCap, float defendersPart, float reinforcersPart) {
    return {permanentCap, defendersPart, reinforcersPart};
}

void ProtectedCapDetailPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, permanentCap, defendersPart, reinforcersPart);
}

void ProtectedCapDetailPopulator::StartRuntimePopulating() {
    // Despite the names of the last two keys, the view shows the parts of the cap, and not totals.
    widgetData["base_cap"] = WholeNumberText(permanentCap);
    widgetData["base_and_defenders_cap"] = WholeNumberText(defendersPart);
    widgetData["full_cap"] = WholeNumberText(reinforcersPart);
    SetDirty();
}

const Registration rewardWithCapDetailPopulator([](TypeRegistry& types) {
    types.Add<RewardWithCapDetailPopulator>().Add<ProtectedCapDetailPopulator>();
});

} // namespace Pellory

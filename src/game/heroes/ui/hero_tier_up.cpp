/*
 * Fills the shared data of the tier-up views and starts, speeds up or explains a tier-up.
 * `Populate` writes the hero's details first, then either the next tier or neutral values for a
 * maxed hero, and last the state of the timer. From then on, `PopulateTimer` runs again at each
 * tick while a timer exists, and reads the hero and the timer afresh from their stores. The static
 * actions look the hero up by type as well, so they act on the current record and not on the one
 * that was shown.
 */
#include "game/heroes/ui/hero_tier_up.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/heroes/model/hero_api.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_utility.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

/// The costs of reaching the tier: the items first, then the resources.
std::vector<Ref<Reward>> CostsOf(const HeroTier& tier) {
    // Item costs keep the order of the tier's table, and resource costs follow the order of
    // `ResourceTypes`. Other reward types in `tierCosts` are skipped here, and a resource with
    // amount 0 gets no entry.
    std::vector<Ref<Reward>> costs;
    for (const Ref<HeroTierCost>& cost : tier.tierCosts) {
        if (cost->rewardType == RewardType::ITEM)
            costs.push_back(New<Reward>(cost->rewardType, cost->rewardId, cost->amount));
    }
    for (const ResourceType type : InventoryService::ResourceTypes()) {
        if (const int amount = HeroTierExtension::GetResourceCost(tier, type); amount != 0)
            costs.push_back(New<Reward>(RewardType::RESOURCE, static_cast<int>(type), amount));
    }
    return costs;
}

// Expects the hero's current tier, because the lookup itself goes one tier ahead. Each entry also
// carries the tier that the skill requires and the hero's rank.
ListRef SkillsUnlockedAtNextTier(const HeroTier& tier, const UserHero& hero) {
    const ListRef skills;
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkillsUnlockedAtNextTier(tier))
        skills.Add(HeroWidgetDataFactory::PopulateUnlockSkill(
            *skill, SkillExtension::GetRequiredHeroTier(*skill, hero.heroType), hero.heroRank));
    return skills;
}

// `next` has to be the tier directly above `current`: the costs, the duration and the level
// requirement come from `next`, but the skills are looked up from `current`.
void PopulateNextTier(const DictionaryRef& data, const UserHero& hero, const HeroTier& current, const HeroTier& next) {
    data["next_tier"] = next.heroTier;
    data["next_cap"] = next.maxLevel;
    // A tier-up that takes 0 seconds shows no duration. `PopulateTimer` can set this to false
    // later, while a tier-up is running.
    data["time_cost_enabled"] = next.costTime > 0;
    data["txt_UpgradeTime"] = LocalizationUtility::FormatTimeSpan(
        TimeSpan::FromSeconds(next.costTime), /*alwaysShowsHours=*/true, /*shorten=*/true, /*roundUp=*/true);
    data["require_razeze_level_text"] = ToText(next.levelRequired);
    // The required level itself is enough: with `levelRequired` 20, a hero at level 20 passes and
    // one at level 19 doesn't.
    data["is_level_enough"] = hero.level >= next.levelRequired;
    const std::vector<Ref<Reward>> costs = CostsOf(next);
    // `data` itself also describes the first cost.
    if (!costs.empty())
        RewardDetailWidgetDataFactory::PopulateCost(data, *costs.front());
    const ListRef costCells;
    RewardDetailWidgetDataFactory::PopulateCosts(costCells, costs);
    data["costs"] = costCells;
    const ListRef skills = SkillsUnlockedAtNextTier(current, hero);
    data["unlock_ability_list"] = skills;
    data["unlock_ability_list_number"] = skills.Count();
}

/// Writes the data for a hero at the highest tier, who has no next tier.
void PopulateLastTier(const DictionaryRef& data) {
    // The same dictionary is filled again on each `Populate`, so these keys are overwritten here.
    // Otherwise the duration, requirement and skills of the tier that the hero has just reached
    // would stay visible.
    data["txt_UpgradeTime"] = 0;
    data["time_cost_enabled"] = false;
    data["require_razeze_level_text"] = "";
    // No requirement is left to meet, so the view must not report the level as too low.
    data["is_level_enough"] = true;
    data["unlock_ability_list"] = ListRef();
    data["unlock_ability_list_number"] = 0;
    // No view shows the next four values at present.
    data["upgrade_button_enabled"] = false;
    data["resource_icon"] = "";
    data["resource_current_number"] = 0;
    data["resource_require_number"] = 0;
}

Value ShardImageOf(int heroType) {
    // The image comes from tier 1, whatever tier the hero has now. A missing row and a row with an
    // empty asset both lead to the default image.
    const Ref<HeroTier> firstTier = HeroService::GetHeroTier(heroType, 1);
    return firstTier && !firstTier->avatarAsset.empty() ? firstTier->avatarAsset
                                                        : "Core/Razeze/Default/Razeze_Shard_Default";
}

/// Returns the timer of the hero's tier-up, or null if there is none. The timer exists until the server has completed
/// the tier-up, even if no time remains.
Ref<AbstractTimerTracker> UncompletedTierUpTimer(int heroType) {
    // A tracker that exists but hasn't started counts as no tier-up.
    const Ref<AbstractTimerTracker> tracker =
        TimerTrackingController::Instance().GetTracker(TimerType::HERO_TIER, heroType);
    return tracker && tracker->IsStarted() ? tracker : nullptr;
}

} // namespace

// The hero must have a row for its current tier, and unless it is maxed, one for the next tier
// too. The order of the steps matters, because later ones overwrite keys of earlier ones.
void HeroTierUp::Populate(const UserHero& hero, const RazezeDetailData& detailData) {
    HeroWidgetDataFactory::PopulateHeroDetailData(data, hero);
    const Ref<HeroTier> currentTier = UserHeroExtension::GetHeroTier(hero);
    const bool isMaxed = UserHeroExtension::AtMaxTier(hero);
    data["require_shard_item_img"] = ShardImageOf(hero.heroType);
    data["is_max_tier"] = isMaxed;
    data["value_enable_next_tier"] = !isMaxed;
    // The value is a localized text for a maxed hero and a number otherwise, for example "MAX" or
    // 3.
    data["current_tier"] = isMaxed ? Value(LocalizedString("MAX").ToString()) : Value(hero.heroTier);
    data["current_cap"] = currentTier->maxLevel;
    // No view reads this key at present.
    data["razeze_pin_address"] =
        isMaxed ? std::string() : HeroExtension::GetPinAsset(*UserHeroExtension::GetHeroTechTree(hero));
    if (isMaxed) {
        PopulateLastTier(data);
    } else {
        const Ref<HeroTier> nextTier = HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
        PopulateNextTier(data, hero, *currentTier, *nextTier);
        data["tier_up_info_params"] = detailData.TierInfoParams(hero);
    }
    // The timer widget counts down by itself. `PopulateTimer` updates other values that depend on the time.
    data["timer"] = TimerWidgetPopulator::PopulateWidgetData(UncompletedTierUpTimer(hero.heroType));
    // Has to come after `PopulateNextTier`. For a tier that takes 3600 seconds, that method sets
    // "time_cost_enabled" to true, and a running timer must then set it back to false.
    PopulateTimer(hero.heroType);
}

// Runs once from `Populate` and then at each tick. It distinguishes three states: no timer, a
// timer with time left, and a timer at zero that waits for the server. In the last state
// "timer_enabled" is true, while "timer_buttons_enabled" and "upgrade_available" are both false,
// so the player can neither pay for a speedup nor start again.
void HeroTierUp::PopulateTimer(int heroType) {
    const Ref<AbstractTimerTracker> timer = UncompletedTierUpTimer(heroType);
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    data["timer_enabled"] = timer != nullptr;
    // The time can be over before the server completes the tier-up.
    const bool hasTimeLeft = timer && timer->IsOngoing();
    data["timer_buttons_enabled"] = hasTimeLeft;
    data["time_left"] = timer ? Value(timer->GetTimeRemainingFormatted()) : Value(0);
    data["instant_cost"] =
        timer ? Value(ResourceUtility::GetResourceCostFormatted(timer->GetSpeedupResourcePrice())) : Value(0);
    // A hero without a record in the store can't be upgraded, and neither can one whose tier-up is
    // still uncompleted.
    data["upgrade_available"] = !timer && hero && UserHeroExtension::CanTierUp(*hero);
    // Each tick calls this method again, so the old subscription is dropped before a new one is
    // made. Without this, the subscriptions would pile up. Once the timer is gone, none is added
    // and the updates stop.
    ticks.Clear();
    if (timer) {
        // The duration of the tier-up isn't shown together with the timer.
        data["time_cost_enabled"] = false;
        ticks.Observe(TimerObservations::Ticks, {screen, [this, heroType] { PopulateTimer(heroType); }});
    }
    screen->SetDirty();
}

// Does nothing if the player has no record of the hero.
void HeroTierUp::Start(int heroType) {
    if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType))
        UIHeroService::TierHero(*hero);
}

// The price is taken from the timer at the moment of the call, so it can differ from the
// "instant_cost" that was last shown. Without a hero or an uncompleted tier-up, nothing is sent.
void HeroTierUp::BuySpeedup(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    const Ref<AbstractTimerTracker> timer = UncompletedTierUpTimer(heroType);
    if (!hero || !timer)
        return;
    // The request takes the resource types as plain integers, so the keys are converted.
    Dictionary<int, int> price;
    for (const auto& [type, amount] : timer->GetSpeedupResourcePrice())
        price.Set(static_cast<int>(type), amount);
    // The request names the tier being reached, for example 4 for a hero at tier 3. No success
    // callback is passed, and failures go to the general handler for errors that the player sees.
    HeroAPI::SpeedupTierUpWithResources(heroType, hero->heroTier + 1, price, /*success=*/{},
                                        GetPlayerFacingFailureCallback(), /*retry=*/false);
}

// An empty cost opens no popup.
void HeroTierUp::ViewRequirement(const ListRef& cost) {
    if (!cost.IsEmpty())
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewCostDetailPopup, cost);
}

} // namespace Pellory

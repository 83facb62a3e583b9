/*
 * Fills a view that previews a home: its shield, the possible loot, and the heroes of its owner
 * one at a time. Setup stores the site. Populating then writes what needs no server data and asks
 * the subclass for the heroes. When they arrive, `ShowHeroes` puts them into a looper, and
 * `ShowCurrentHero` copies the current one into the widget data. The callbacks for the next and
 * the previous hero move the looper and run `ShowCurrentHero` again. The subclass at the end
 * fetches the heroes with a server call, and supplies the title and the health.
 */
#include "game/realm/ui/cities/user_city_preview_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/core/records/other_user.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/inventory/records/resource.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/records/site.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// Both the stamina bar and its label use this limit, so they agree. It is the same for all heroes,
// unlike the maximum health, which comes from the stats.
constexpr int maxStamina = 100;

// Casts before dividing to keep the fraction: 30 of 100 gives 0.3, where an integer division would
// give 0. A maximum of 0 or less gives 0 instead of dividing by zero. The result isn't clamped, so
// an amount above the maximum gives more than 1.
float RatioOrZero(int amount, int maximum) {
    return maximum > 0 ? static_cast<float>(amount) / static_cast<float>(maximum) : 0.0F;
}

} // namespace

void UserCityPreviewPopulator::RuntimeInitialize() {
    using Self = UserCityPreviewPopulator;
    AddCallback("move_next_hero_btn", &Self::MoveNextHero);
    AddCallback("move_prev_hero_btn", &Self::MovePrevHero);
    AddCallback("power_breakdown_btn", &Self::OnPowerBreakdownClicked);
    // These keys need values before the first hero arrives. They also stay in place if the owner
    // has no heroes, because `ShowCurrentHero` then writes nothing.
    for (const char* key : {"roomy_power_count", "fitness_count", "wits_count", "charm_count", "roomy_health_number",
                            "roomy_name_id", "roomy_stamina_number"})
        widgetData[key] = PLACEHOLDER;
    for (const char* key : {"hero_count", "roomy_health_bar", "roomy_stamina_bar"})
        widgetData[key] = 0.0F;
    for (const char* key : {"roomy_level_count", "roomy_rarity", "skill_level_count"})
        widgetData[key] = 0;
    widgetData["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(0);
    widgetData["page_count"] = "0/0";
}

void UserCityPreviewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetSite);
}

void UserCityPreviewPopulator::StartRuntimePopulating() {
    // The later steps, including those of the subclass, dereference `targetSite` without a check,
    // so this must come first.
    if (!targetSite)
        return DismissView();
    UpdatePageTitle();
    // The two pictures of a skill are for other designs of this view. The present one doesn't show them.
    widgetData["skill_frame_img"] = "Skill_frame";
    widgetData["skill_icon_img"] = "Skill_mic";
    widgetData["roomy_img"] = UserHeroExtension::DEFAULT_ROOMY_FULL;
    widgetData["defence_condition_value"] = targetSite->IsShielded();
    // This may only start a server call. The heroes then come later through `ShowHeroes`, so the
    // loot and the title don't wait for them.
    PopulateHeroes();
    UpdateWithLoots();
    SetDirty();
}

void UserCityPreviewPopulator::UpdateWithLoots() {
    // The reward names a resource but sets no amount, so the grid tells what can be won and not
    // how much.
    const auto loot = New<RewardDescription>();
    loot->rewardType = RewardType::RESOURCE;
    loot->rewardAssetId = static_cast<int>(ResourceType::RES4);
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData({loot});
}

void UserCityPreviewPopulator::ShowHeroes(const Ref<OtherUserInfo>& info) {
    otherUserInfo = info;
    // Replaces an earlier looper, if there is one, and starts at the first hero. An empty list is
    // reported to the status below, which keeps it apart from a failed call.
    browsableHeroes.emplace(info->heroShallowStats, /*startingIndex=*/0);
    heroesCallStatus.SetIsEmpty(info->heroShallowStats.empty());
    ShowCurrentHero();
}

void UserCityPreviewPopulator::MoveNextHero() {
    // The player can press the button before the heroes have arrived. The optional is still empty
    // then, and `ShowCurrentHero` returns early too.
    if (browsableHeroes)
        browsableHeroes->MoveNext();
    ShowCurrentHero();
}

void UserCityPreviewPopulator::MovePrevHero() {
    if (browsableHeroes)
        browsableHeroes->MovePrevious();
    ShowCurrentHero();
}

void UserCityPreviewPopulator::ShowCurrentHero() {
    // Also stops for an empty list, so `GetCurrent` is called only if there is a hero to return.
    if (!browsableHeroes || browsableHeroes->GetCount() == 0)
        return;
    const Ref<UserHeroShallow> hero = browsableHeroes->GetCurrent();
    // A hero has the same name in all tiers.
    const Ref<HeroTier> firstTier = HeroService::GetHeroTier(hero->heroType, /*heroTier=*/1);
    widgetData["roomy_name_id"] = firstTier ? firstTier->name : LocalizedString("Unknown").ToString();
    widgetData["roomy_img"] =
        hero->displayedAsset.empty() ? UserHeroExtension::DEFAULT_ROOMY_FULL : hero->displayedAsset;
    UpdateStats(*hero);
    UpdateHeroHealth(*hero);
    UpdateHeroCard(hero);
    widgetData["page_count"] = browsableHeroes->GetDisplayPagination(); // Such as "2/5".
    // Stored as a float, like the initial value, so the type under this key doesn't change.
    widgetData["hero_count"] = static_cast<float>(browsableHeroes->GetCount());
    SetDirty();
}

void UserCityPreviewPopulator::UpdateStats(const UserHeroShallow& hero) {
    using Stats = AbstractHeroStats;
    widgetData["roomy_power_count"] = hero.statsMap.Get(Stats::DAMAGE); // "razeze_power" has the total influence.
    widgetData["fitness_count"] = hero.statsMap.Get(Stats::FITNESS);
    widgetData["wits_count"] = hero.statsMap.Get(Stats::WITS);
    widgetData["charm_count"] = hero.statsMap.Get(Stats::CHARM);
    widgetData["luck_count"] = hero.statsMap.Get(Stats::LUCK);
    widgetData["style_count"] = hero.statsMap.Get(Stats::STYLE);
}

void UserCityPreviewPopulator::UpdateHeroCard(const Ref<UserHeroShallow>& hero) {
    // With 45 stamina, the bar gets 0.45 and the label gets "45/100".
    widgetData["roomy_stamina_bar"] = RatioOrZero(hero->stamina, maxStamina);
    widgetData["roomy_stamina_number"] = Format("{0}/{1}", hero->stamina, maxStamina);
    widgetData["roomy_level_count"] = hero->level;
    widgetData["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(hero->heroTier);
    if (const Ref<Hero> heroRow = HeroService::GetHeroTechTree(hero->heroType)) {
        widgetData["hero_rarity"] = heroRow->rarity;
        heroRow->style.CopyTo(widgetData); // Adds further pictures of the hero.
    }
    // Uses the stats that the server has sent. `UserHeroStats` would add the bonuses of the player who looks at this
    // hero.
    widgetData["razeze_power"] = UserHeroShallowExtension::GetTotalInfluenceStat(*hero);
    // Holds the one argument that `OnPowerBreakdownClicked` takes. It is written again for each
    // hero shown, so the breakdown matches the card.
    widgetData["bt_power_breakdown_params"] = ListRef{hero};
}

void UserCityPreviewPopulator::OnPowerBreakdownClicked(const Ref<UserHeroShallow>& hero) {
    // Until `UpdateHeroCard` has run for the first time, the widget data holds no hero for this
    // button.
    if (hero)
        ViewManager::Instance().PresentView(heroPowerBreakdown, RazezePowerBreakdownPopulator::BuildArgs(hero));
}

void UserCityPreviewPopulator::Describe(Fields<UserCityPreviewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("powerBreakdown", &UserCityPreviewPopulator::heroPowerBreakdown);
}

void OtherUserCityPreviewPopulator::PopulateHeroes() {
    // A home without an owner has no heroes to ask for. Returning here also protects the
    // dereference of the id below, and no call is tracked.
    if (!targetSite->ownerUserId)
        return;
    const auto onHeroes = [this](const Ref<OtherUserInfo>& info) { ShowHeroes(info); };
    // Until the heroes arrive, the view shows that the call is running or has failed. After a failure,
    // `repeatAfterFailure` can make a new call, so the call needn't retry by itself.
    const auto call =
        heroesCallStatus.TrackCall(/*repeatAfterFailure=*/{this, &OtherUserCityPreviewPopulator::PopulateHeroes});
    WorldAPI::GetOtherUserInfo(*targetSite->ownerUserId, {this, call.OnSuccess(onHeroes)}, {this, call.OnFailure()},
                               /*retry=*/false);
}

void OtherUserCityPreviewPopulator::UpdateHeroHealth(const UserHeroShallow& hero) {
    // The maximum comes from the hero's own stats. With 30 of 120 health, the bar gets 0.25 and
    // the label gets "30/120".
    const int maxHealth = hero.statsMap.Get(AbstractHeroStats::MAX_HEALTH);
    widgetData["roomy_health_bar"] = RatioOrZero(hero.health, maxHealth);
    widgetData["roomy_health_number"] = Format("{0}/{1}", hero.health, maxHealth);
}

void OtherUserCityPreviewPopulator::UpdatePageTitle() {
    widgetData["page_title"] = Format(LocalizedString("Previewing {0}"), targetSite->DisplayName());
}

// The base class has pure virtual methods and can't be created, so only the subclass is
// registered.
const Registration userCityPreviewPopulator([](TypeRegistry& types) { types.Add<OtherUserCityPreviewPopulator>(); });

} // namespace Pellory

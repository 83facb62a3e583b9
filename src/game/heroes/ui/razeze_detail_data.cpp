/*
 * Turns a hero's record into the values that a hero page displays, and opens the views that the
 * page's buttons lead to. A page gets a record from `UserHeroToShow`, which makes one up if the
 * hero isn't hired, and passes it to `Populate`. `Populate` checks the tables, writes the values
 * common to both cases, and adds level and rank progress only for an active hero. The views, the
 * text for a maximum and the navigation hints come from the asset's fields, which these methods
 * only read.
 */
#include "game/heroes/ui/razeze_detail_data.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_tier_upgrade_info_populator.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_bio_populator.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/inventory/model/inventory_service.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using enum HeroProgressionType;

// Only the left number is shortened; the requirement is written in full.
std::string FormatProgress(int64_t current, int64_t required) {
    return LocalizationUtility::FormatDecimal(current, /*shortenDecimal=*/true) + " / " +
           LocalizationUtility::FormatDecimal(required);
}

} // namespace

// An active record is returned as it is. Otherwise the result is a preview, which this method
// doesn't put in the store, so callers can read a tier and a level without asking whether the hero
// is hired.
Ref<UserHero> RazezeDetailData::UserHeroToShow(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    const bool isHired = hero && hero->active;
    if (isHired)
        return hero;
    // A made-up record represents a hero who isn't hired. It contains the number of shards that hiring takes.
    const int shardsToHire = HeroService::GetShardsRequiredForRank(heroType, 1).value_or(0);
    // Without a record, no shards have been collected. If rank 1 takes 10 shards, the preview has
    // 0 shards in a span from 0 to 10.
    if (!hero)
        return UserHeroExtension::CreatePreviewUserHero(heroType, /*shards=*/0, /*rankShardsStart=*/0, shardsToHire);
    // An inactive record can already hold shards, and the preview keeps them. The cost from the
    // tables is used only if the record has no end of its own: 4 shards, a start of 0, no end and
    // a cost of 10 give 4 in a span from 0 to 10.
    return UserHeroExtension::CreatePreviewUserHero(heroType, hero->shards, hero->rankShardsStart,
                                                    hero->rankShardsEnd.value_or(shardsToHire));
}

Ref<UserHero> RazezeDetailData::HiredHeroOrNull(int heroType) {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    // The null check must come first, because `GetHeroTier` is given the dereferenced record.
    return hero && UserHeroExtension::GetHeroTier(*hero) ? hero : nullptr;
}

void RazezeDetailData::Populate(const DictionaryRef& data, const UserHero& hero) const {
    const Ref<Hero> techTreeHero = HeroService::GetHeroTechTree(hero.heroType);
    // `techTreeHero` is dereferenced further down, so this check has to stay ahead of that.
    // Nothing has been written yet, so after a failed check `data` still holds whatever it held
    // before.
    const bool isInTables = techTreeHero && HeroService::GetHeroTier(hero.heroType, /*heroTier=*/1);
    if (!isInTables)
        return;
    data["is_razeze_locked"] = !hero.active;
    // Runs before the check for an active hero, so the three button keys are also written for
    // heroes who aren't hired.
    UpdateProgressionButtons(data, hero);

    const int maxHealth = UserHeroExtension::GetMaxHealth(hero);
    data["health_progress"] = UserHeroExtension::GetHealthPercentage(hero);
    data["health_text"] =
        LocalizationUtility::FormatDecimal(hero.health) + " / " + LocalizationUtility::FormatDecimal(maxHealth);
    // Healing is offered only below full health: 80 of 100 makes the button actionable, 100 of 100
    // doesn't.
    data["heal_button"] = HeroProgressionButtons::PopulateButtonWidgetData(/*actionable=*/hero.health < maxHealth);

    HeroWidgetDataFactory::PopulateHeroDetailData(data, hero);
    HeroWidgetDataFactory::PopulateHeroTagData(data, *techTreeHero);
    HeroWidgetDataFactory::PopulateHeroStatsData(data, hero);

    // With `getAll`, the list also contains the skills that only higher tiers have.
    const ListRef abilities;
    // `abilities` refers to a list, so the call can fill it although the variable is const. The
    // emptiness check below depends on this call having run.
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank,
                                                       /*locked=*/!hero.active, /*getAll=*/true);
    data["abilities"] = abilities;
    data["has_abilities"] = !abilities.IsEmpty();
    // These are the attributes that the hero's tier grants at the hero's level.
    data["attributes"] = AttributeWidgetDataFactory::PopulateAttributeList(
        UserHeroExtension::GetAggregatedTierLevelAttributes(hero), /*next=*/{}, /*previous=*/{},
        /*enableCountUpAnimation=*/false, /*hideAttributesWithoutIcons=*/true);
    // The level and rank keys stay unwritten for a hero who isn't hired.
    // `RazezeDetailPopulator::Refill` relies on this: its `PopulateShards` sets `shards_progress`
    // before this method runs, and `UpdateRankProgress` would overwrite it.
    if (!hero.active)
        return;
    UpdateLevelProgress(data, hero);
    // The highest tier is the one without a successor in the tables: at tier 5, the value is true
    // if there is no tier 6.
    data["is_max_tier"] = !HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
    UpdateRankProgress(data, hero);
}

void RazezeDetailData::UpdateProgressionButtons(const DictionaryRef& data, const UserHero& hero) const {
    // Whether an upgrade is possible and whether a navigation hint points to it are decided
    // independently, so one doesn't imply the other.
    const auto buttonData = [this](bool actionable, HeroProgressionType type) {
        return HeroProgressionButtons::PopulateButtonWidgetData(
            actionable, HeroProgressionButtons::ShouldHighlightProgressionType(type, heroProgressionNavigationHints));
    };
    data["level_up_button"] = buttonData(UserHeroExtension::CanUpgradeLevel(hero), HERO_LEVEL);
    data["tier_up_button"] = buttonData(UserHeroExtension::CanTierUp(hero), HERO_TIER);
    data["rank_up_button"] = buttonData(UserHeroExtension::CanRankUp(hero), HERO_RANK);
}

// Counts the experience in owned items as if the hero already had it. With 30 of 100 earned and 50
// in items, the bar stands at 0.8 and the numbers are 80 and 100. With 90 in items, the bar stops
// at 1, but the current number is 120.
void RazezeDetailData::UpdateLevelProgress(const DictionaryRef& data, const UserHero& hero) const {
    const bool hasNextLevel = UserHeroExtension::GetLevelExperienceEnd(hero).has_value();
    const bool isAtCapOfTier = UserHeroExtension::AtMaxLevel(hero);
    // The last level and the cap of the current tier are shown alike, with a full bar and
    // `maxString`, however much experience there is.
    const bool isMaxed = !hasNextLevel || isAtCapOfTier;
    const int64_t experienceInItems = InventoryService::GetOwnedHeroExperience();
    const int64_t progressWithItems = UserHeroExtension::GetExperienceProgress(hero) + experienceInItems;
    // A level without a span gives 0, which the `required < 1` test below catches before the
    // division.
    const int64_t required = UserHeroExtension::GetExperienceSpanForCurrentLevel(hero).value_or(0);
    data["xp_current_number"] = progressWithItems;
    data["xp_require_number"] = required;
    data["xp_progress"] =
        isMaxed || required < 1 ? 1.0f : Clamp01(static_cast<float>(progressWithItems) / static_cast<float>(required));
    data["xp_progress_text"] = isMaxed ? maxString : FormatProgress(progressWithItems, required);
}

void RazezeDetailData::UpdateRankProgress(const DictionaryRef& data, const UserHero& hero) const {
    // `AtMaxRank` also returns true if there is a higher rank that costs no shards.
    const bool needsNoMoreShards = UserHeroExtension::AtMaxRank(hero);
    // The same flag selects the bar and its text, so that `maxString` never appears beside a
    // partly filled bar.
    data["shards_progress"] = needsNoMoreShards ? 1.0f : UserHeroExtension::GetShardsProgress(hero);
    data["shards_progress_text"] = needsNoMoreShards
                                       ? maxString
                                       : FormatProgress(UserHeroExtension::GetShardsAtCurrentRank(hero),
                                                        UserHeroExtension::GetRequiredShardsAtCurrentRank(hero));
    const bool hasHigherRank = HeroService::GetHeroRank(hero.heroType, hero.heroRank + 1) != nullptr;
    // No view reads this key at present.
    data["is_max_ability"] = !hasHigherRank;
}

// The view takes a tier and a level even for a hero who isn't hired, so they come from the record
// to show and not directly from the store.
void RazezeDetailData::ViewPowerBreakdown(int heroType) const {
    const Ref<UserHero> hero = UserHeroToShow(heroType);
    ViewManager::Instance().PresentView(
        roomyPowerBreakdownViewPair, RazezePowerBreakdownPopulator::BuildArgs(
                                         heroType, /*owned=*/true, /*isPveHero=*/false, hero->heroTier, hero->level));
}

void RazezeDetailData::ViewHeal(int heroType) const {
    ViewManager::Instance().PresentView(healViewPair, {heroType});
}

void RazezeDetailData::ViewBio(int heroType) const {
    ViewManager::Instance().PresentView(bioViewPair, RazezeBioPopulator::BuildArgs(heroType, /*isPveHero=*/false));
}

void RazezeDetailData::ViewShardInfo() const {
    ViewManager::Instance().PresentView(shardInfoViewPair);
}

// Uses the same parameter list that `TierInfoParams` gives to buttons, so both ways of opening the
// view stay in step.
void RazezeDetailData::ViewTierInfo(int heroType) const {
    ViewPresentorUtility::PresentView(TierInfoParams(*UserHeroToShow(heroType)));
}

// Packs the view together with its arguments, so that the receiver of the list needs no access to
// `tierInfoViewPair`.
ListRef RazezeDetailData::TierInfoParams(const UserHero& hero) const {
    return ViewLayerPairExtension::ToViewParams(
        tierInfoViewPair, HeroTierUpgradeInfoPopulator::BuildArgs(hero.heroType, hero.heroTier, hero.heroRank));
}

// The caller supplies the parent, because this asset has no view controller of its own.
void RazezeDetailData::ViewAbility(const ListRef& params, ViewController& parent) const {
    HeroWidgetDataFactory::ViewHeroAbilityPopup(params, parent, abilityDetailView);
}

// The names are independent of the members' names, as `powerBreakdown` shows, so renaming a member
// doesn't change them. A new field has to be added here as well to be part of the description.
void RazezeDetailData::Describe(Fields<RazezeDetailData>& fields) {
    fields.Add("powerBreakdown", &RazezeDetailData::roomyPowerBreakdownViewPair)
        .Add("heal", &RazezeDetailData::healViewPair)
        .Add("bio", &RazezeDetailData::bioViewPair)
        .Add("shardInfo", &RazezeDetailData::shardInfoViewPair)
        .Add("tierInfo", &RazezeDetailData::tierInfoViewPair)
        .Add("abilityDetail", &RazezeDetailData::abilityDetailView)
        .Add("maxString", &RazezeDetailData::maxString)
        .Add("progressionHints", &RazezeDetailData::heroProgressionNavigationHints);
}

// An object at namespace scope is constructed without a call from other code, which is why nothing
// else here mentions it.
const Registration razezeDetailData([](TypeRegistry& types) { types.Add<RazezeDetailData>(); });

} // namespace Pellory

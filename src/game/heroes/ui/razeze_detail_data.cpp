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

using Owned = UserHeroExtension;
using enum HeroProgressionType;

std::string Fraction(int64_t held, int64_t required) {
    return LocalizationUtility::FormatDecimal(held, true) + " / " + LocalizationUtility::FormatDecimal(required);
}

} // namespace

Ref<UserHero> RazezeDetailData::RecordToShow(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (hero && hero->active)
        return hero;
    const int shardsToHire = HeroService::GetShardsRequiredForRank(heroType, 1).value_or(0);
    if (!hero)
        return Owned::CreatePreviewUserHero(heroType, 0, 0, shardsToHire);
    return Owned::CreatePreviewUserHero(heroType, hero->shards, hero->rankShardsStart,
                                        hero->rankShardsEnd.value_or(shardsToHire));
}

Ref<UserHero> RazezeDetailData::RecordToImprove(int heroType) {
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
    return hero && Owned::GetHeroTier(*hero) ? hero : nullptr;
}

void RazezeDetailData::Populate(const ValueDictionary& data, const UserHero& hero) const {
    const Ref<Hero> record = HeroService::GetHeroTechTree(hero.heroType);
    if (!record || !HeroService::GetHeroTier(hero.heroType, 1))
        return;
    data["is_razeze_locked"] = !hero.active;
    UpdateProgressionButtons(data, hero);

    const int maxHealth = Owned::GetMaxHealth(hero);
    data["health_progress"] = Owned::GetHealthPercentage(hero);
    data["health_text"] =
        LocalizationUtility::FormatDecimal(hero.health) + " / " + LocalizationUtility::FormatDecimal(maxHealth);
    data["heal_button"] = HeroProgressionButtons::PopulateButtonWidgetData(hero.health < maxHealth);

    HeroWidgetDataFactory::PopulateHeroDetailData(data, hero);
    HeroWidgetDataFactory::PopulateHeroTagData(data, *record);
    HeroWidgetDataFactory::PopulateHeroStatsData(data, hero);

    const ValueList abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank,
                                                       !hero.active, true);
    data["abilities"] = abilities;
    data["has_abilities"] = !abilities.IsEmpty();
    data["attributes"] = AttributeWidgetDataFactory::PopulateAttributeList(
        Owned::GetAggregatedTierLevelAttributes(hero), {}, {}, false, true);
    if (!hero.active)
        return;
    UpdateLevelProgress(data, hero);
    data["is_max_tier"] = !HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
    UpdateRankProgress(data, hero);
}

void RazezeDetailData::UpdateProgressionButtons(const ValueDictionary& data, const UserHero& hero) const {
    const auto button = [this](bool actionable, HeroProgressionType type) {
        return HeroProgressionButtons::PopulateButtonWidgetData(
            actionable, HeroProgressionButtons::ShouldHighlightProgressionType(type, heroProgressionNavigationHints));
    };
    data["level_up_button"] = button(Owned::CanUpgradeLevel(hero), HERO_LEVEL);
    data["tier_up_button"] = button(Owned::CanTierUp(hero), HERO_TIER);
    data["rank_up_button"] = button(Owned::CanRankUp(hero), HERO_RANK);
}

void RazezeDetailData::UpdateLevelProgress(const ValueDictionary& data, const UserHero& hero) const {
    const bool isMaxed = !Owned::GetLevelExperienceEnd(hero) || Owned::AtMaxLevel(hero);
    const int64_t current = Owned::GetExperienceProgress(hero) + InventoryService::GetOwnedHeroExperience();
    const int64_t required = Owned::GetExperienceSpanForCurrentLevel(hero).value_or(0);
    data["xp_current_number"] = current;
    data["xp_require_number"] = required;
    data["xp_progress"] =
        isMaxed || required < 1 ? 1.0f : Clamp01(static_cast<float>(current) / static_cast<float>(required));
    data["xp_progress_text"] = isMaxed ? maxString : Fraction(current, required);
}

void RazezeDetailData::UpdateRankProgress(const ValueDictionary& data, const UserHero& hero) const {
    const bool isMaxed = Owned::AtMaxRank(hero);
    data["shards_progress"] = isMaxed ? 1.0f : Owned::GetShardsProgress(hero);
    data["shards_progress_text"] =
        isMaxed ? maxString
                : Fraction(Owned::GetShardsAtCurrentRank(hero), Owned::GetRequiredShardsAtCurrentRank(hero));
    data["is_max_ability"] = !HeroService::GetHeroRank(hero.heroType, hero.heroRank + 1);
}

void RazezeDetailData::ViewPowerBreakdown(int heroType) const {
    const Ref<UserHero> hero = RecordToShow(heroType);
    ViewManager::Instance().PresentView(
        roomyPowerBreakdownViewPair,
        RazezePowerBreakdownPopulator::BuildArgs(heroType, true, false, hero->heroTier, hero->level));
}

void RazezeDetailData::ViewHeal(int heroType) const {
    ViewManager::Instance().PresentView(healViewPair, {heroType});
}

void RazezeDetailData::ViewBio(int heroType) const {
    ViewManager::Instance().PresentView(bioViewPair, RazezeBioPopulator::BuildArgs(heroType, false));
}

void RazezeDetailData::ViewShardInfo() const {
    ViewManager::Instance().PresentView(shardInfoViewPair);
}

void RazezeDetailData::ViewTierInfo(int heroType) const {
    ViewPresentorUtility::PresentView(TierInfoParams(*RecordToShow(heroType)));
}

ValueList RazezeDetailData::TierInfoParams(const UserHero& hero) const {
    return ViewLayerPairExtension::ToViewParams(
        tierInfoViewPair, HeroTierUpgradeInfoPopulator::BuildArgs(hero.heroType, hero.heroTier, hero.heroRank));
}

void RazezeDetailData::ViewAbility(const ValueList& params, ViewController& parent) const {
    HeroWidgetDataFactory::ViewHeroAbilityPopup(params, parent, abilityDetailView);
}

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

const Registration razezeDetailData([](TypeRegistry& types) { types.Add<RazezeDetailData>(); });

} // namespace Pellory

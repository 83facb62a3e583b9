#include "game/heroes/ui/hero_level_up.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {
namespace {

using Owned = UserHeroExtension;
using Stats = AbstractHeroStats;

struct StatKeys {
    const char* stat;
    const char* current;
    const char* gain;
};

constexpr StatKeys statKeys[] = {
    {Stats::WITS, "wits_number_count", "wits_number_increase_count"},
    {Stats::FITNESS, "fitness_number_count", "fitness_number_increase_count"},
    {Stats::CHARM, "charm_number_count", "charm_number_increase_count"},
    {Stats::MAX_HEALTH, "roomy_max_health_number", "max_health_number_increase_count"},
    {Stats::STYLE, "style_number_count", "style_number_increase_count"},
    {Stats::LUCK, "luck_number_count", "luck_number_increase_count"},
    {Stats::DAMAGE, "power_number_count", "power_number_increase_count"},
    {Stats::CARRY, "carry_number_count", "carry_number_increase_count"},
};

const auto& HeldExperienceItems() {
    return ItemStore::Instance().userItemsByType.GetChildDictionary(CounterUnit::Type::HeroExperienceItem);
}

void PopulateProgress(const ValueDictionary& data, const UserHero& hero) {
    const int64_t owned = InventoryService::GetOwnedHeroExperience();
    const int64_t span = Owned::GetExperienceSpanForCurrentLevel(hero).value_or(0);
    const int64_t available = Owned::GetExperienceProgress(hero) + owned;
    const auto shareOfSpan = [span](int64_t experience) {
        return span < 1 ? 1.0f : static_cast<float>(experience) / static_cast<float>(span);
    };
    const auto brief = [](int64_t experience) {
        return LocalizationUtility::FormatDecimal(experience, NameOfNumber::k_KILO, true);
    };
    data["roomy_level_count"] = hero.level;
    data["roomy_next_lv"] = hero.level + 1;
    data["roomy_level_number"] = Format("{0}/{1}", available, span);
    data["roomy_level_bar"] = Clamp01(shareOfSpan(available));
    data["roomy_level_possible_bar"] = Clamp01(shareOfSpan(available));
    data["level_up_1_cost_count"] = span;
    data["level_up_owned_count"] = owned;
    data["xp_amount_progress_text"] = brief(owned) + " / " + brief(span);
    data["xp_amount_progress"] = shareOfSpan(owned);
}

void PopulateMaxedProgress(const ValueDictionary& data) {
    const std::string maxed = LocalizedString("MAX");
    data["roomy_level_count"] = maxed;
    data["roomy_level_number"] = LocalizedString("MAX REACHED").ToString();
    data["roomy_level_bar"] = 1.0f;
    data["level_up_1_cost_count"] = maxed;
}

/// Writes how many experience items the player has. If there are several kinds, only the first one is counted.
void PopulateItems(const ValueDictionary& data) {
    const auto& held = HeldExperienceItems();
    const int64_t count = held.IsEmpty() ? 0 : held.Values().front()->count;
    data["level_up_cost_icon_img"] = "UI/Icons/XP";
    data["level_up_max_cost_count"] = count;
    data["xp_item_count"] = count;
    for (const char* place : {"XPitem1", "XPitem2", "XPitem3"})
        data[place] = ValueDictionary{{"pic_item", "item"}, {"amount", 0}};
}

void PopulateStats(const ValueDictionary& data, const UserHero& hero, bool isMaxed, bool isBrief) {
    std::optional<HeroStatValues> next;
    if (!isMaxed)
        next = UserHeroStats::GetAllStats(hero.heroType, hero.heroTier, hero.level + 1, {}, false);
    const Stats::FormattedStats texts =
        Stats::FormatStats(Owned::GetAllStats(hero, false), next, isMaxed, false, isBrief, isBrief);
    for (const StatKeys& keys : statKeys) {
        data[keys.current] = texts.At(keys.stat).Get(StatDisplayType::BASE);
        data[keys.gain] = texts.At(keys.stat).Get(StatDisplayType::DELTA);
    }
}

void Feed(const UserHero& hero, const Dictionary<int, int64_t>& items) {
    UIHeroService::LevelHero(hero, items, [] { AudioController::Play("stinger.razeze.level_up"); });
}

} // namespace

void HeroLevelUp::Populate(const ValueDictionary& data, const UserHero& hero, bool isMaxed, bool isBrief) {
    HeroWidgetDataFactory::PopulateHeroDetailData(data, hero);
    data["value_enable_next_lv"] = !isMaxed;
    if (isMaxed)
        PopulateMaxedProgress(data);
    else
        PopulateProgress(data, hero);
    data["is_at_tier_cap"] = !isMaxed && Owned::AtMaxLevel(hero);
    data["roomy_upgrade_enable_value"] = Owned::CanUpgradeLevel(hero);
    data["furniture_upgrade_enable_value"] = false;
    PopulateItems(data);
    PopulateStats(data, hero, isMaxed, isBrief);

    std::optional<AttributeValues> next;
    if (!Owned::AtMaxLevel(hero))
        next = Owned::GetAggregatedTierLevelAttributes(*Owned::CopyWithOffset(hero, 0, 0, 1));
    data["attributes"] = AttributeWidgetDataFactory::PopulateAttributeList(
        Owned::GetAggregatedTierLevelAttributes(hero), next, {}, false, false, isBrief);
}

void HeroLevelUp::UpgradeOneLevel(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (hero)
        Feed(*hero, hero->levelExperienceEnd ? GetMinimumFoodMap(*hero->levelExperienceEnd - hero->experience)
                                             : Dictionary<int, int64_t>());
}

void HeroLevelUp::UpgradeToMax(int heroType) {
    Dictionary<int, int64_t> items;
    for (const auto& [itemId, held] : HeldExperienceItems())
        items.Set(itemId, held->count);
    if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType))
        Feed(*hero, items);
}

Dictionary<int, int64_t> HeroLevelUp::GetMinimumFoodMap(int64_t experience) {
    const auto countOf = [experience](const CounterUnit& item) {
        return CeilToInt(static_cast<double>(experience) / CounterUnitExtension::GetSafeValue(item));
    };
    const auto food =
        InventoryService::GetItemsOfType(CounterUnit::Type::HeroExperienceItem, [&](const CounterUnit& item) {
            // Skips an item that the server has withdrawn if the player owns too few of it, because they can't get any
            // more.
            return CounterUnitExtension::GetSafeValue(item) > 0 &&
                   (item.active || InventoryService::GetOwnedCount(item.id) >= countOf(item));
        });
    const auto least = std::ranges::min_element(
        food, {}, [](const Ref<CounterUnit>& item) { return CounterUnitExtension::GetSafeValue(*item); });
    return least == food.end() ? Dictionary<int, int64_t>()
                               : Dictionary<int, int64_t>{{(*least)->id, countOf(**least)}};
}

} // namespace Pellory

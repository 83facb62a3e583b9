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

using Stats = AbstractHeroStats;

/// The keys in the widget data for the value of a stat, and for how much the next level adds to it.
struct StatKeys {
    const char* stat;
    const char* valueKey;
    const char* gainKey;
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

const auto& OwnedExperienceItems() {
    return ItemStore::Instance().userItemsByType.GetChildDictionary(CounterUnit::Type::HeroExperienceItem);
}

void PopulateProgress(const DictionaryRef& data, const UserHero& hero) {
    const int64_t experienceInItems = InventoryService::GetOwnedHeroExperience();
    const int64_t levelSpan = UserHeroExtension::GetExperienceSpanForCurrentLevel(hero).value_or(0);
    const int64_t progressWithItems = UserHeroExtension::GetExperienceProgress(hero) + experienceInItems;
    const auto shareOfLevel = [levelSpan](int64_t experience) {
        return levelSpan < 1 ? 1.0f : static_cast<float>(experience) / static_cast<float>(levelSpan);
    };
    const auto formatShort = [](int64_t experience) {
        return LocalizationUtility::FormatDecimal(experience, NameOfNumber::k_KILO, /*truncated=*/true);
    };
    data["roomy_level_count"] = hero.level;
    data["roomy_next_lv"] = hero.level + 1;
    // The next three values count the experience in the player's items as if the hero already had it.
    const float barWithItems = Clamp01(shareOfLevel(progressWithItems));
    data["roomy_level_number"] = Format("{0}/{1}", progressWithItems, levelSpan);
    data["roomy_level_bar"] = barWithItems;
    data["roomy_level_possible_bar"] = barWithItems;
    // The next values leave out the hero's own experience: what a whole level needs, and what the items give.
    data["level_up_1_cost_count"] = levelSpan;
    data["level_up_owned_count"] = experienceInItems;
    data["xp_amount_progress_text"] = formatShort(experienceInItems) + " / " + formatShort(levelSpan);
    data["xp_amount_progress"] = shareOfLevel(experienceInItems);
}

void PopulateMaxedProgress(const DictionaryRef& data) {
    const std::string maxText = LocalizedString("MAX");
    data["roomy_level_count"] = maxText;
    data["roomy_level_number"] = LocalizedString("MAX REACHED").ToString();
    data["roomy_level_bar"] = 1.0f;
    data["level_up_1_cost_count"] = maxText;
}

/// Writes how many experience items the player has. If there are several kinds, only the first one is counted.
void PopulateItems(const DictionaryRef& data) {
    const auto& ownedItems = OwnedExperienceItems();
    const int64_t ownedCount = ownedItems.IsEmpty() ? 0 : ownedItems.Values().front()->count;
    data["level_up_cost_icon_img"] = "UI/Icons/XP";
    // `UpgradeToMax` sends all items to the server, which uses only as many as the hero needs.
    data["level_up_max_cost_count"] = ownedCount;
    data["xp_item_count"] = ownedCount;
    // Placeholders, which no view shows at present.
    data["furniture_upgrade_enable_value"] = false;
    for (const char* itemKey : {"XPitem1", "XPitem2", "XPitem3"})
        data[itemKey] = DictionaryRef{{"pic_item", "item"}, {"amount", 0}};
}

void PopulateStats(const DictionaryRef& data, const UserHero& hero, bool isMaxed, bool shortenNumbers) {
    const HeroStatValues currentStats = UserHeroExtension::GetAllStats(hero, /*includeEquipmentSources=*/false);
    std::optional<HeroStatValues> nextLevelStats;
    if (!isMaxed)
        nextLevelStats = UserHeroStats::GetAllStats(hero.heroType, hero.heroTier, hero.level + 1, /*contexts=*/{},
                                                    /*includeEquipmentSources=*/false);
    const Stats::FormattedStats texts =
        Stats::FormatStats(currentStats, nextLevelStats, isMaxed, /*hideZeroDiff=*/false,
                           /*shortenDecimal=*/shortenNumbers, /*shortenToKilo=*/shortenNumbers);
    for (const StatKeys& keys : statKeys) {
        data[keys.valueKey] = texts.At(keys.stat).Get(StatDisplayType::BASE);
        data[keys.gainKey] = texts.At(keys.stat).Get(StatDisplayType::DELTA);
    }
}

void GiveExperienceItems(const UserHero& hero, const Dictionary<int, int64_t>& items) {
    UIHeroService::LevelHero(hero, items, [] { AudioController::Play("stinger.razeze.level_up"); });
}

} // namespace

void HeroLevelUp::Populate(const DictionaryRef& data, const UserHero& hero, bool isAtFinalLevel, bool shortenNumbers) {
    HeroWidgetDataFactory::PopulateHeroDetailData(data, hero);
    const bool isAtCapOfTier = UserHeroExtension::AtMaxLevel(hero);
    data["value_enable_next_lv"] = !isAtFinalLevel;
    if (isAtFinalLevel)
        PopulateMaxedProgress(data);
    else
        PopulateProgress(data, hero);
    data["is_at_tier_cap"] = !isAtFinalLevel && isAtCapOfTier;
    data["roomy_upgrade_enable_value"] = UserHeroExtension::CanUpgradeLevel(hero);
    PopulateItems(data);
    PopulateStats(data, hero, isAtFinalLevel, shortenNumbers);

    // The stats can also show a level for which the hero needs a higher tier first, but the attributes don't.
    std::optional<AttributeValues> nextLevelAttributes;
    if (!isAtCapOfTier)
        nextLevelAttributes = UserHeroExtension::GetAggregatedTierLevelAttributes(
            *UserHeroExtension::CopyWithOffset(hero, /*tierOffset=*/0, /*rankOffset=*/0, /*levelOffset=*/1));
    // Without formatting, the attributes are plain numbers, neither shortened nor with a unit.
    data["attributes"] = AttributeWidgetDataFactory::PopulateAttributeList(
        UserHeroExtension::GetAggregatedTierLevelAttributes(hero), nextLevelAttributes, /*previous=*/{},
        /*enableCountUpAnimation=*/false, /*hideAttributesWithoutIcons=*/false, /*formatValues=*/shortenNumbers);
}

void HeroLevelUp::UpgradeOneLevel(int heroType) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!hero)
        return;
    // At the highest level of the tier, the hero needs no items. `GiveExperienceItems` then only shows a message.
    Dictionary<int, int64_t> experienceItems;
    if (hero->levelExperienceEnd) {
        const int64_t missingExperience = *hero->levelExperienceEnd - hero->experience;
        // "Food" stands for experience items.
        experienceItems = GetMinimumFoodMap(missingExperience);
    }
    GiveExperienceItems(*hero, experienceItems);
}

void HeroLevelUp::UpgradeToMax(int heroType) {
    Dictionary<int, int64_t> items;
    for (const auto& [itemId, item] : OwnedExperienceItems())
        items.Set(itemId, item->count);
    if (const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType))
        GiveExperienceItems(*hero, items);
}

/// Returns how many of the least valuable experience item a hero needs to gain `experience`. "Food" stands for these
/// items. The player may own fewer of them. `UIHeroService::LevelHero` then shows where to get more.
Dictionary<int, int64_t> HeroLevelUp::GetMinimumFoodMap(int64_t experience) {
    const auto neededCount = [experience](const CounterUnit& item) {
        return CeilToInt(static_cast<double>(experience) / CounterUnitExtension::GetSafeValue(item));
    };
    const auto isUsable = [&](const CounterUnit& item) {
        // Skips an item that the server has withdrawn if the player owns too few of it, because they can't get any
        // more.
        return CounterUnitExtension::GetSafeValue(item) > 0 &&
               (item.active || InventoryService::GetOwnedCount(item.id) >= neededCount(item));
    };
    const auto valueOf = [](const Ref<CounterUnit>& item) { return CounterUnitExtension::GetSafeValue(*item); };
    const auto items = InventoryService::GetItemsOfType(CounterUnit::Type::HeroExperienceItem, isUsable);
    const auto leastValuable = std::ranges::min_element(items, {}, valueOf);
    if (leastValuable == items.end())
        return {};
    return Dictionary<int, int64_t>{{(*leastValuable)->id, neededCount(**leastValuable)}};
}

} // namespace Pellory

/*
 * Calculates hero stats from table rows and attribute bonuses, and formats them for display. A
 * stat starts as the tier's value plus the level's value, and an attribute query then applies
 * bonuses if the stat names a group. The totals for influence add up single stats, either freshly
 * calculated or read from a stored summary.
 */
#include "game/heroes/records/hero_stats.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Adds up the values that `valueOf` returns for the influence stats. If the server sent absurd values, a plain sum
/// could overflow, which is undefined behaviour.
template <class ValueOf>
int SumInfluence(const ValueOf& valueOf) {
    // Overflow wraps around instead: adding 1 to the largest int gives the smallest one.
    int total = 0;
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS)
        total = WrappingAdd(total, valueOf(stat));
    return total;
}

} // namespace

AbstractHeroStats::FormattedStats AbstractHeroStats::FormatStats(const HeroStatValues& baseStats,
                                                                 const std::optional<HeroStatValues>& targetStats,
                                                                 bool maxed, bool hideZeroDiff, bool shortenDecimal,
                                                                 bool shortenToKilo) {
    const auto format = [&](double value) {
        return LocalizationUtility::FormatDouble(value, shortenDecimal, shortenToKilo);
    };
    FormattedStats table;
    for (const char* stat : ALL_STATS) {
        // Both maps are read for each name in ALL_STATS, which is the same list that
        // UserHeroStats::GetAllStats fills.
        const double base = baseStats.At(stat);
        auto& texts = table[stat];
        texts.Set(StatDisplayType::BASE, format(base));
        // Being maxed takes precedence over a target. With neither, no DELTA entry is set at all,
        // which differs from the empty text for a hidden zero.
        if (maxed) {
            texts.Set(StatDisplayType::DELTA, "MAX");
        } else if (targetStats) {
            // The difference is target minus base, so 120 and 150 give 30, and a target that is
            // lower gives a negative number.
            const double diff = targetStats->At(stat) - base;
            texts.Set(StatDisplayType::DELTA, diff == 0 && hideZeroDiff ? "" : format(diff));
        }
    }
    return table;
}

int UserHeroStats::GetStat(int heroType, const std::string& stat, int tier, int level, const DictionaryRef& context,
                           bool includeEquipmentSources, bool includeNonHeroSources) {
    const Ref<HeroTier> heroTier = HeroTierExtension::GetHeroTier(heroType, tier);
    const Ref<HeroTierStat> tierStat = heroTier ? heroTier->tierStats.Get(stat) : nullptr;
    // A missing tier row or stat counts as 0, so the level's value can still be used alone.
    const int tierValue = tierStat ? tierStat->value : 0;

    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    const Ref<HeroLevelStat> levelStat = tables ? tables->heroLevelStats[heroType].Get(stat) : nullptr;
    // The bonus group is named in the level row, so without that row the tier value is returned
    // without bonuses.
    if (!levelStat)
        return tierValue;
    // If the server sent absurd values, a plain sum could overflow, which is undefined behaviour.
    const int baseValue = WrappingAdd(tierValue, levelStat->GetValueForLevel(level));
    if (levelStat->bonusAttributeGroup.empty())
        return baseValue;
    const AttributeSourceFilter filter = HeroAttributeUtils::GetAttributeSourceFilterFn(
        levelStat->heroType, includeEquipmentSources, includeNonHeroSources);
    const float valueWithBonuses =
        AttributeService::Query(levelStat->bonusAttributeGroup, static_cast<float>(baseValue), context, filter);
    // Fractions are dropped only after the bonuses: 100 from the tier and 40 from the level make
    // 140, and a query result of 151.9 is returned as 151.
    return FloorToInt(valueWithBonuses);
}

HeroStatValues UserHeroStats::GetAllStats(int heroType, int tier, int level,
                                          const Dictionary<std::string, DictionaryRef>& contexts,
                                          bool includeEquipmentSources, bool includeNonHeroSources) {
    HeroStatValues stats;
    for (const char* stat : AbstractHeroStats::ALL_STATS)
        stats.Set(stat, GetStat(heroType, stat, tier, level, contexts.Get(stat), includeEquipmentSources,
                                includeNonHeroSources));
    return stats;
}

int UserHeroStats::GetTotalInfluenceStat(int heroType, int tier, int level, bool includeEquipmentSources,
                                         bool includeNonHeroSources, const DictionaryRef& context) {
    // Each stat is rounded down before it is added, so results of 10.6 and 5.6 contribute 15, not
    // 16.
    return SumInfluence([&](const char* stat) {
        return GetStat(heroType, stat, tier, level, context, includeEquipmentSources, includeNonHeroSources);
    });
}

int UserHeroShallowExtension::GetTotalInfluenceStat(const UserHeroShallow& hero) {
    // This reads the values stored in the summary, so later changes to the hero or its bonuses
    // don't show.
    return SumInfluence([&](const char* stat) { return hero.statsMap.Get(stat); });
}

} // namespace Pellory

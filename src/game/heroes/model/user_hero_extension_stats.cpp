/*
 * Computes a hero's stats, attributes, health and healing figures. The stat methods pass the
 * hero's type, tier and level on to UserHeroStats, and some add a context that describes what is
 * carried or gathered. The attribute methods add up what the tier row and the equipped pieces
 * grant. Healing time and costs start from table rates per 10,000 points, but only the time is
 * then changed by attributes.
 */
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/realm/records/resource_node.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Returns the time or the cost of healing `healPoints` health points. The tables contain it for 10,000 points.
float FromRatePer10000Points(int64_t rate, int healPoints) {
    // The rate becomes a float before the division. An integer division would turn every rate
    // below 10,000 into 0.
    return static_cast<float>(rate) / 10000 * static_cast<float>(healPoints);
}

} // namespace

int UserHeroExtension::GetStat(const UserHero& hero, const std::string& stat, const DictionaryRef& context,
                               bool includeEquipmentSources, bool includeNonHeroSources) {
    return UserHeroStats::GetStat(hero.heroType, stat, hero.heroTier, hero.level, context, includeEquipmentSources,
                                  includeNonHeroSources);
}

int UserHeroExtension::GetCarryForReward(const UserHero& hero, RewardType rewardType, int rewardId,
                                         bool includeEquipmentSources, bool includeNonHeroSources) {
    // The reward enters only through the context of the attribute query. The base value from the
    // tier and level rows doesn't depend on it.
    return GetStat(hero, AbstractHeroStats::CARRY, {{"reward_type", rewardType}, {"reward_id", rewardId}},
                   includeEquipmentSources, includeNonHeroSources);
}

int UserHeroExtension::GetGatheringCarryForBiome(const UserHero& hero, int64_t biomeId, bool includeEquipmentSources,
                                                 bool includeNonHeroSources) {
    return GetStat(hero, AbstractHeroStats::CARRY, {{"biome_id", biomeId}, {"target_type", "gathering"}},
                   includeEquipmentSources, includeNonHeroSources);
}

float UserHeroExtension::GetGatheringCarryForNode(const UserHero& hero, const ResourceNode& node,
                                                  bool includeEquipmentSources, bool includeNonHeroSources) {
    // A node without a biome is queried as biome 0.
    const int carry =
        GetGatheringCarryForBiome(hero, node.biomeId.value_or(0), includeEquipmentSources, includeNonHeroSources);
    // Carry is measured in load, so it is divided by the load of one reward: a carry of 1,000 at 4
    // per reward gives 250. The result isn't rounded.
    return static_cast<float>(carry) / ResourceNodeExtension::GetLoadPerReward(node);
}

HeroStatValues UserHeroExtension::GetAllStats(const UserHero& hero, bool includeEquipmentSources,
                                              bool includeNonHeroSources) {
    // No stat gets a context here, so the carry value can differ from what GetCarryForReward
    // returns for a particular reward.
    return UserHeroStats::GetAllStats(hero.heroType, hero.heroTier, hero.level, /*contexts=*/{},
                                      includeEquipmentSources, includeNonHeroSources);
}

int UserHeroExtension::GetTotalInfluenceStat(const UserHero& hero, bool includeEquipmentSources,
                                             bool includeNonHeroSources, const DictionaryRef& context) {
    return UserHeroStats::GetTotalInfluenceStat(hero.heroType, hero.heroTier, hero.level, includeEquipmentSources,
                                                includeNonHeroSources, context);
}

Ref<UserHeroShallow> UserHeroExtension::GetUserHeroShallow(const UserHero& hero) {
    const auto summary = New<UserHeroShallow>();
    summary->heroType = hero.heroType;
    summary->health = hero.health;
    summary->stamina = hero.stamina;
    summary->level = hero.level;
    summary->heroTier = hero.heroTier;
    summary->heroRank = hero.heroRank;
    // Without a tier row the asset keeps its default value, and the rest of the summary is still
    // filled.
    if (const Ref<HeroTier> tier = GetHeroTier(hero))
        summary->displayedAsset = tier->displayedAsset;
    // The stats are a snapshot. UserHeroShallowExtension::GetTotalInfluenceStat later adds them up
    // without querying attributes again.
    summary->statsMap = GetAllStats(hero);
    return summary;
}

Dictionary<bool, AttributeValues>
UserHeroExtension::GetTierLevelAttributes(const UserHero& hero, Dictionary<bool, AttributeValues> aggregate) {
    // Global and other grants are kept apart by the bool key. Amounts are added to what the caller
    // passed in, so 5 already there and a grant of 3 give 8. Without a tier row the aggregate
    // comes back unchanged.
    if (const Ref<HeroTier> tier = GetHeroTier(hero)) {
        for (const auto& [name, grant] : tier->attributeCurves)
            aggregate[grant->isGlobal][name] += HeroTierExtension::GetAmountAtLevel(*grant, hero.level);
    }
    return aggregate;
}

AttributeValues UserHeroExtension::GetAggregatedTierLevelAttributes(const UserHero& hero, AttributeValues aggregate) {
    // This drops the split by scope: an attribute with 5 under the global key and 3 under the
    // other adds 8 to the aggregate.
    for (const auto& [isGlobal, values] : GetTierLevelAttributes(hero)) {
        for (const auto& [name, value] : values)
            aggregate[name] += value;
    }
    return aggregate;
}

AttributeValues UserHeroExtension::GetEquipmentAttributes(const UserHero& hero) {
    AttributeValues total;
    const auto& equippedPieces =
        EquipmentStore::Instance().GetObservableEquipDict(EntityType::Hero)->Get(hero.heroType);
    // The running sum is moved into each call and assigned back from its result, so it must not be
    // read in between.
    for (const auto& [slotId, piece] : equippedPieces)
        total = UserEquipmentInstanceExtension::GetCombinedEquipmentAttributes(*piece, /*sumSoFar=*/std::move(total));
    return total;
}

float UserHeroExtension::GetHealthPercentage(const UserHero& hero) {
    // An inactive hero gets a maximum of 0, which the next line turns into 0 percent instead of
    // dividing by it.
    const int maxHealth = hero.active ? GetMaxHealth(hero) : 0;
    return maxHealth == 0 ? 0 : static_cast<float>(hero.health) / static_cast<float>(maxHealth);
}

bool UserHeroExtension::AtMaxHealth(const UserHero& hero) {
    // An inactive hero counts as being at full health here, although GetHealthPercentage returns 0
    // for it.
    return !hero.active || hero.health >= GetMaxHealth(hero);
}

bool UserHeroExtension::IsHealing(const UserHero& hero) {
    // The tracker is looked up by hero type, so healing is tracked separately for each type.
    return TimerTrackingController::Instance().GetTracker(TimerType::HERO_HEALING, hero.heroType)->IsOngoing();
}

int UserHeroExtension::GetHealTime(const UserHero& hero, int healPoints) {
    const Ref<Hero> techTreeHero = GetHeroTechTree(hero);
    if (!techTreeHero)
        return 0;
    // A heal time of 600 and 2,500 points give 150 seconds here. The query below then applies the
    // bonuses, and the result is clamped to the range of int.
    const float secondsWithoutBonuses = FromRatePer10000Points(techTreeHero->heroHealTime, healPoints);
    // The filter leaves out the attributes that only affect other heroes.
    return SaturatingCast<int>(AttributeService::Query(PelloryAttributeGroups::HERO_HEALING_TIME, secondsWithoutBonuses,
                                                       HeroExtension::GetHeroTagsContext(*techTreeHero),
                                                       HeroAttributeUtils::GetAttributeSourceFilterFn(hero.heroType)));
}

std::vector<Ref<Reward>> UserHeroExtension::GetHeroHealCosts(const UserHero& hero, int healPoints) {
    const Ref<Hero> techTreeHero = GetHeroTechTree(hero);
    const auto rates = techTreeHero ? HeroExtension::GetHeroHealCosts(*techTreeHero) : std::nullopt;
    // A hero without a table row and a hero without rates both give an empty list.
    if (!rates)
        return {};
    std::vector<Ref<Reward>> costs;
    for (const Ref<HeroHealCost>& rate : *rates) {
        // Each cost is rounded down on its own: a rate of 30 gives 1.5 for 500 points, which
        // becomes 1. For 100 points it becomes 0, and the entry still appears in the list.
        const auto amount = SaturatingCast<int64_t>(std::floor(FromRatePer10000Points(rate->amount, healPoints)));
        costs.push_back(New<Reward>(rate->rewardType, static_cast<int>(rate->rewardId), amount));
    }
    return costs;
}

} // namespace Pellory

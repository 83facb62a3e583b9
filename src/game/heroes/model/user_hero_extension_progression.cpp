/*
 * Works out how far a hero has come in level, rank and tier, and whether the next step is possible
 * now. The hero's own counters are compared with table rows for its type: the current tier row
 * caps the level, while the rows at rank + 1 and tier + 1 hold the requirements for advancing. The
 * methods that decide about an upgrade combine the smaller checks and change nothing themselves.
 * GetSkillLevelToUpgrade also looks ahead to the skills of later tiers when the current ones have
 * nothing left to gain.
 */
#include "game/core/tables/tech_tree_view.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"

namespace Pellory {
namespace {

/// Returns the lowest level among the skills that later tiers unlock, or null if there are none. Such a skill already
/// has a level, because the level only depends on the hero's rank.
Ref<SkillLevel> LowestLevelAmongLockedSkills(const UserHero& hero, const HeroTier& tier) {
    const Ref<Hero> techTreeHero = UserHeroExtension::GetHero(hero);
    const Ref<HeroTier> maxTier = techTreeHero ? HeroExtension::GetMaxTier(*techTreeHero) : nullptr;
    if (!maxTier)
        return nullptr;
    Ref<SkillLevel> lowest;
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkillsGainedUntil(tier, maxTier->heroTier)) {
        const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(*skill, hero.heroRank);
        // The comparison is strict, so the first of several equally low skills is kept.
        if (level && (!lowest || level->level < lowest->level))
            lowest = level;
    }
    return lowest;
}

bool AreRelicSlotsFilled(const UserHero& hero) {
    const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(hero);
    // A hero without a tier row counts as not filled, but a tier without relic slots counts as
    // filled, because all_of is true for an empty range.
    return tier && std::ranges::all_of(tier->relicSlots.Keys(),
                                       [&](int slotId) { return UserHeroExtension::IsRelicSlotFilled(hero, slotId); });
}

bool HasResourcesFor(const HeroTier& tier) {
    return std::ranges::all_of(InventoryService::ResourceTypes(), [&](ResourceType type) {
        // Fractions of a resource don't count: 99.7 is compared as 99.
        const double owned = std::floor(ResourceStore::Instance().GetDisplayedAmount(static_cast<int>(type)));
        return owned >= HeroTierExtension::GetResourceCost(tier, type);
    });
}

} // namespace

bool UserHeroExtension::AtMaxLevel(const UserHero& hero) {
    // Without an end value there is no further level to reach. CanUpgradeLevel relies on this test
    // before it dereferences the field.
    if (!hero.levelExperienceEnd)
        return true;
    const Ref<HeroTier> tier = GetHeroTier(hero);
    // The tier can stop a hero before its experience does. Without a tier row this cap doesn't
    // apply.
    return tier && hero.level >= tier->maxLevel;
}

bool UserHeroExtension::CanUpgradeLevel(const UserHero& hero) {
    // The cost is what is still missing in the current level: with an end of 500 and 420
    // experience, owning 80 is enough.
    return !AtMaxLevel(hero) &&
           InventoryService::GetOwnedHeroExperience() >= *hero.levelExperienceEnd - hero.experience;
}

std::optional<int> UserHeroExtension::GetRankShardsEnd(const UserHero& hero) {
    // The hero's own value takes precedence, and the tables only fill in when it is missing.
    return hero.rankShardsEnd ? hero.rankShardsEnd : HeroService::GetMaxShardsForRank(hero.heroType, hero.heroRank);
}

int UserHeroExtension::GetRequiredShardsAtCurrentRank(const UserHero& hero) {
    // Both bounds are running totals, so an end of 80 and a start of 30 give 50. A missing end
    // counts as 0, and the clamp keeps the result from going negative.
    return std::max(GetRankShardsEnd(hero).value_or(0) - hero.rankShardsStart, 0);
}

float UserHeroExtension::GetShardsProgress(const UserHero& hero) {
    const int required = GetRequiredShardsAtCurrentRank(hero);
    // The test avoids a division by zero, and the casts keep the fraction: 20 of 50 shards give
    // 0.4.
    return required < 1 ? 0 : static_cast<float>(GetShardsAtCurrentRank(hero)) / static_cast<float>(required);
}

bool UserHeroExtension::IsTierRequirementMetToRankUp(const UserHero& hero) {
    const Ref<HeroRank> nextRank = HeroService::GetHeroRank(hero.heroType, hero.heroRank + 1);
    // A rank that names no tier accepts a hero of any tier, but a missing next rank fails.
    return nextRank && (!nextRank->tierRequired || hero.heroTier >= *nextRank->tierRequired);
}

bool UserHeroExtension::IsShardRequirementMetToRankUp(const UserHero& hero) {
    const std::optional<int> requiredShards = GetRankShardsEnd(hero);
    // This compares the total number of shards, not those gathered since the current rank began.
    return requiredShards && hero.shards >= *requiredShards;
}

bool UserHeroExtension::CanRankUp(const UserHero& hero) {
    const Ref<HeroRank> nextRank = HeroService::GetHeroRank(hero.heroType, hero.heroRank + 1);
    // The tier check only needs the next row to exist, so whether that row is active is tested
    // separately.
    return hero.active && IsActiveRow(nextRank) && IsTierRequirementMetToRankUp(hero) &&
           IsShardRequirementMetToRankUp(hero);
}

bool UserHeroExtension::CanHire(const UserHero& hero) {
    // Hiring uses the same shard threshold as ranking up, but applies to a hero that is unlocked
    // and not yet active.
    return !hero.active && hero.unlocked && IsShardRequirementMetToRankUp(hero);
}

Ref<SkillLevel> UserHeroExtension::GetSkillLevelToUpgrade(const UserHero& hero) {
    const Ref<HeroTier> tier = GetHeroTier(hero);
    if (!tier)
        return nullptr;
    // Prefers a skill that improves at the next rank. If there is none, takes the level with the lowest `heroRank`
    // above the hero's rank. This can be a skill's last level, although that also applies at all higher ranks.
    Ref<SkillLevel> fallback;
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(*tier)) {
        const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(*skill, hero.heroRank);
        const bool isMissingInTables = !level;
        if (isMissingInTables)
            continue;
        const int lastRankOfLevel = level->heroRank;
        const bool improvesAtNextRank = lastRankOfLevel == hero.heroRank && !SkillLevelExtension::IsAtMaxLevel(*level);
        if (improvesAtNextRank)
            return level;
        // For a hero of rank 3, levels that last until ranks 5 and 4 make the one with 4 the
        // fallback. A level that ends at 3 and isn't the skill's last has already been returned
        // above.
        if (lastRankOfLevel > hero.heroRank && (!fallback || lastRankOfLevel < fallback->heroRank))
            fallback = level;
    }
    if (fallback)
        return fallback;
    // None of the unlocked skills can change any more.
    return LowestLevelAmongLockedSkills(hero, *tier);
}

bool UserHeroExtension::AtMaxTier(const UserHero& hero) {
    const Ref<HeroTier> nextTier = HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
    return !IsActiveRow(nextTier);
}

bool UserHeroExtension::HasEnoughItemsToTierUp(const UserHero& hero) {
    const auto hasEnough = [](const Ref<HeroTierCost>& cost) {
        // Costs that aren't items pass here. CanTierUp checks resources separately through
        // HasResourcesFor.
        return cost->rewardType != RewardType::ITEM || InventoryService::GetOwnedCount(cost->rewardId) >= cost->amount;
    };
    const Ref<HeroTier> nextTier = HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
    return nextTier && std::ranges::all_of(nextTier->tierCosts, hasEnough);
}

bool UserHeroExtension::CanTierUp(const UserHero& hero) {
    const bool isHired = hero.active;
    // AtMaxTier looks up the same row as the line below, so it has to run before nextTier is
    // dereferenced.
    if (!isHired || AtMaxTier(hero) || !AreRelicSlotsFilled(hero))
        return false;
    const Ref<HeroTier> nextTier = HeroService::GetHeroTier(hero.heroType, hero.heroTier + 1);
    // No tier-up may be running, because only one hero can gain a tier at a time.
    return hero.level >= nextTier->levelRequired && HasEnoughItemsToTierUp(hero) && HasResourcesFor(*nextTier) &&
           HeroStore::Instance().heroTierTimers.IsEmpty();
}

} // namespace Pellory

/*
 * Answers questions about heroes by combining the tables, the player's records in `HeroStore`, the
 * configuration and the server time. The table lookups form the base: `IsHeroTypeValid` builds on
 * them, and the checks for posting and hiring first require a valid type. The functions that pick
 * a hero for healing, tier, rank or influence go through the hired or posted heroes and compare
 * them. The code only reads the stores and keeps no results, so an answer holds just for the
 * moment of the call.
 */
#include "game/heroes/model/hero_service.h"

#include "game/common/attributes/attribute_service.h"
#include "game/core/records/game_config.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "runtime/numeric.h"
#include "ui/utility/looper.h"

namespace Pellory {
namespace {

// Treats a hero of an invalid type like one without a record, so the callers need only one null
// check.
Ref<UserHero> FindUserHeroOfValidType(int heroType) {
    return HeroService::IsHeroTypeValid(heroType) ? HeroStore::Instance().userHeroes.Get(heroType) : nullptr;
}

/// Among the hired heroes for whom `isCapable` returns true, finds the one with the lowest value in `progressField`.
std::optional<int> FindLowestCapableHeroType(bool (*isCapable)(const UserHero&), int UserHero::* progressField) {
    Ref<UserHero> lowest;
    for (const auto& [heroType, hero] : HeroStoreUtils::GetHiredHeroes()) {
        // The strict comparison keeps the first hero found if several share the lowest value.
        if (isCapable(*hero) && (!lowest || (*hero).*progressField < (*lowest).*progressField))
            lowest = hero;
    }
    return lowest ? std::optional(lowest->heroType) : std::nullopt;
}

/// Returns a greater value for a hero who should be healed earlier: a rarer one, or an equally rare one with a lower
/// percentage of health.
std::pair<int, float> HealingUrgency(const UserHero& hero) {
    // Pairs compare by rarity first. The percentage is negated so that less health gives a greater
    // value: {3, -0.4} beats {3, -0.9}, and both beat {2, -0.1}. A hero missing from the tables
    // gets rarity 0.
    const Ref<Hero> techTreeHero = UserHeroExtension::GetHero(hero);
    return {techTreeHero ? techTreeHero->rarity : 0, -UserHeroExtension::GetHealthPercentage(hero)};
}

} // namespace

Ref<Hero> HeroService::GetHeroTechTree(int heroType) {
    // Without tables the result is null, so checks built on this, such as `IsHeroTypeActive`,
    // return false instead of failing.
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->heroes[heroType] : nullptr;
}

Ref<HeroTier> HeroService::GetHeroTier(int heroType, int heroTier) {
    return HeroTierExtension::GetHeroTier(heroType, heroTier);
}

Ref<HeroRank> HeroService::GetHeroRank(int heroType, int heroRank) {
    return HeroRankExtension::GetHeroRank(heroType, heroRank);
}

// Reads the biome from tier 1, whatever tier the player's hero has reached. A missing tier gives
// 0.
int HeroService::GetHeroBiome(int heroType) {
    const Ref<HeroTier> tier = GetHeroTier(heroType, 1);
    return tier ? tier->biome : 0;
}

std::optional<int> HeroService::GetShardsRequiredForRank(int heroType, int heroRank) {
    const Ref<HeroRank> rank = GetHeroRank(heroType, heroRank);
    return rank ? std::optional(rank->shardsRequired) : std::nullopt;
}

std::optional<int> HeroService::GetMaxShardsForRank(int heroType, int heroRank) {
    // The limit for a rank is what the next rank requires: for rank 3, it is the `shardsRequired`
    // of rank 4. There is no value if the tables have no next rank.
    return GetShardsRequiredForRank(heroType, heroRank + 1);
}

// Finds the first rank that needs more than `shards`. If ranks 1 to 3 require 10, 30 and 60
// shards, then 30 shards give rank 3 as the upper and rank 2 as the lower one, because reaching a
// requirement exactly is enough. Below 10 shards, `lowerId` is 0 and `lowerRank` is null. The
// search relies on requirements that rise with the rank.
HeroService::HeroRankRange HeroService::GetRankRangeForShards(int heroType, int shards) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    const int rankCount = tables ? tables->heroRanks[heroType].Count() : 0;
    Ref<HeroRank> previousRank;
    for (int rankNumber = 1; rankNumber <= rankCount; ++rankNumber) {
        const Ref<HeroRank> rank = GetHeroRank(heroType, rankNumber);
        if (!rank)
            continue;
        if (shards < rank->shardsRequired)
            return {.upperId = rankNumber, .upperRank = rank, .lowerId = rankNumber - 1, .lowerRank = previousRank};
        previousRank = rank;
    }
    // In the tables, no rank of this hero needs more shards.
    return HeroRankRange::Empty();
}

int HeroService::CompareHeroType(int heroType, int otherHeroType) {
    const Ref<Hero> hero = GetHeroTechTree(heroType);
    const Ref<Hero> other = GetHeroTechTree(otherHeroType);
    if (hero && other)
        return HeroExtension::CompareTo(*hero, *other);
    // Hero types that the tables lack come first.
    return Compare(std::pair(hero != nullptr, heroType), std::pair(other != nullptr, otherHeroType));
}

bool HeroService::IsHeroTypeActive(int heroType) {
    const Ref<Hero> hero = GetHeroTechTree(heroType);
    if (!IsActiveRow(hero))
        return false;
    const int64_t now = TimeSyncStore::Instance().CurrentServerTimestamp();
    // A missing date is replaced by `now`, which leaves that side of the period open. Both dates
    // themselves belong to the period.
    return hero->activeStartDate.value_or(now) <= now && now <= hero->activeEndDate.value_or(now);
}

// Because the active period is part of this check, a type can become valid or invalid as time
// passes, without a change in the tables.
bool HeroService::IsHeroTypeValid(int heroType) {
    return GetHeroTier(heroType, 1) && GetHeroRank(heroType, 1) && IsHeroTypeActive(heroType);
}

bool HeroService::IsHeroPosted(int heroType) {
    const Ref<UserHero> hero = FindUserHeroOfValidType(heroType);
    return hero && UserHeroExtension::IsPosted(*hero);
}

bool HeroService::CanHireHeroType(int heroType) {
    const Ref<UserHero> hero = FindUserHeroOfValidType(heroType);
    return hero && UserHeroExtension::CanHire(*hero);
}

bool HeroService::IsHeroAvailable(const Ref<UserHero>& hero) {
    // The null check must stay first, since the other conditions dereference `hero`.
    // `IsHeroSendableFromHome` and `IsHeroAvailableAndOutInRealm` rely on it too.
    return hero && hero->health >= 1 && !UserHeroExtension::IsHealing(*hero) && hero->postId;
}

bool HeroService::IsHeroSendableFromHome(const Ref<UserHero>& hero) {
    return IsHeroAvailable(hero) && UserHeroExtension::IsHome(*hero);
}

bool HeroService::IsHeroAvailableAndOutInRealm(const Ref<UserHero>& hero) {
    return IsHeroAvailable(hero) && !UserHeroExtension::IsHome(*hero);
}

int HeroService::GetTotalHeroHealingSlotsUsed() {
    // Each timer takes one slot for as long as it is in the store.
    return HeroStore::Instance().heroHealingTimers.Count();
}

int HeroService::GetMaxHeroHealingSlots() {
    const auto baseSlots = static_cast<float>(ConfigStore::Config().baseHeroHealingSlots);
    // The configured number is the base value of the attribute query, whose result is then
    // converted back to a whole number.
    return SaturatingCast<int>(AttributeService::Query(PelloryAttributeGroups::HERO_HEALING_SLOTS, baseSlots));
}

HeroService::HeroesNeedingHealing HeroService::GetUserHeroNeedingHealing() {
    HeroesNeedingHealing result;
    for (const auto& [heroType, hero] : HeroStoreUtils::GetHiredHeroes()) {
        // Heroes without a room can't go out, so they don't need healing. Heroes who are away can't be healed.
        if (!UserHeroExtension::IsPosted(*hero) || !UserHeroExtension::IsHome(*hero) ||
            !HeroBadgeUtility::IsAtLowHealth(*hero))
            continue;
        ++result.count;
        // Only a strictly greater urgency replaces the current hero, so the first of two equally
        // urgent ones stays. `count` includes them all.
        if (!result.mostUrgent || HealingUrgency(*hero) > HealingUrgency(*result.mostUrgent))
            result.mostUrgent = hero;
    }
    return result;
}

// A `Looper` goes through the heroes in a circle, for example when the player taps arrow buttons.
Looper<Ref<UserHero>> HeroService::GetHeroLooper(std::optional<int> startingHeroType, bool hired, bool posted,
                                                 const HeroComparison& comparison) {
    // If this isn't set, the looper contains all heroes in the store.
    std::optional<std::vector<int>> heroTypes;
    // `posted` takes precedence: if both flags are set, the list is that of the posted heroes.
    if (posted || hired)
        heroTypes = posted ? HeroStoreUtils::GetPostedHeroTypes() : HeroStoreUtils::GetHiredHeroTypes();
    Looper<Ref<UserHero>>::Comparison order;
    // Captures `comparison` by value, because the looper can outlive the reference parameter.
    // Without a comparison, `order` stays empty.
    if (comparison)
        order = [comparison](const Ref<UserHero>& a, const Ref<UserHero>& b) { return comparison(*a, *b); };
    return Looper<Ref<UserHero>>(HeroStore::Instance().userHeroes, startingHeroType, std::move(heroTypes), order);
}

std::optional<int> HeroService::GetTierCapableHeroType() {
    return FindLowestCapableHeroType(&UserHeroExtension::CanTierUp, &UserHero::heroTier);
}

std::optional<int> HeroService::GetRankCapableHeroType() {
    return FindLowestCapableHeroType(&UserHeroExtension::CanRankUp, &UserHero::heroRank);
}

std::optional<int> HeroService::GetHatchCapableHeroType() {
    // Searches all records, not just those of hired heroes, and returns the first hero who can be
    // hired, without ranking the candidates.
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (CanHireHeroType(heroType))
            return heroType;
    }
    return std::nullopt;
}

int HeroService::GetPostedHeroTypeWithMostInfluence() {
    // Stays -1 if no posted hero has an influence above 0. With influences of 5, 8 and 8, the
    // second hero wins, as a tie doesn't replace the best one so far.
    int bestHeroType = -1;
    int mostInfluence = 0;
    for (const int heroType : HeroStoreUtils::GetPostedHeroTypes()) {
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
        const int influence = hero ? UserHeroExtension::GetTotalInfluenceStat(*hero) : 0;
        if (influence > mostInfluence) {
            bestHeroType = heroType;
            mostInfluence = influence;
        }
    }
    return bestHeroType;
}

bool HeroBadgeUtility::IsAtLowHealth(const UserHero& hero) {
    // A hero who is already being healed doesn't count, so `GetUserHeroNeedingHealing` leaves them
    // out as well. Health exactly at the configured ratio isn't low.
    return !UserHeroExtension::IsHealing(hero) &&
           UserHeroExtension::GetHealthPercentage(hero) < ConfigStore::Config().heroHealthRatioToTreatAsStressed;
}

} // namespace Pellory

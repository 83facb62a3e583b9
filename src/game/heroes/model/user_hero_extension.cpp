/*
 * Derives display texts, progress, status and sort order from a `UserHero` record and the tech
 * tree tables. Names, taglines, avatars and level curves are all reached through the hero's tier,
 * so they depend on `GetHeroTier` finding a record. Progress and status come mostly from the
 * fields of the record itself. Other functions build preview records or altered copies, which can
 * be passed to the same lookups. The comparisons fall back on one another, ending with the hero
 * type.
 */
#include "game/heroes/model/user_hero_extension.h"

#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {
namespace {

std::string TextOfTier(const UserHero& hero, std::string HeroTier::* textField) {
    const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(hero);
    return tier ? (*tier).*textField : "";
}

template <class T>
int LowestKeyOrOne(const Dictionary<int, T>& rows) {
    // The minimum of an empty range is undefined, so a table without rows has to be handled first.
    return rows.IsEmpty() ? 1 : std::ranges::min(rows.Keys());
}

} // namespace

Ref<HeroTier> UserHeroExtension::GetHeroTier(const UserHero& hero) {
    // For a hero whom the player doesn't own, tier 0 counts as tier 1, because the tables have no tier 0. `GetHeroRank`
    // does the same with ranks.
    return HeroService::GetHeroTier(hero.heroType, hero.active ? hero.heroTier : std::max(hero.heroTier, 1));
}

Ref<HeroRank> UserHeroExtension::GetHeroRank(const UserHero& hero) {
    return HeroService::GetHeroRank(hero.heroType, hero.active ? hero.heroRank : std::max(hero.heroRank, 1));
}

Ref<Hero> UserHeroExtension::GetHero(const UserHero& hero) {
    return HeroService::GetHeroTechTree(hero.heroType);
}

Ref<Hero> UserHeroExtension::GetHeroTechTree(const UserHero& hero) {
    return HeroExtension::GetHero(hero.heroType);
}

Ref<HeroLevelCurve> UserHeroExtension::GetLevelCurve(const UserHero& hero) {
    const Ref<HeroTier> tier = GetHeroTier(hero);
    return tier ? TechTreeStore::Tables().heroLevelCurves[tier->levelCurveId] : nullptr;
}

const Dictionary<std::string, Ref<HeroLevelStat>>& UserHeroExtension::GetHeroLevelStats(const UserHero& hero) {
    return TechTreeStore::Tables().heroLevelStats[hero.heroType];
}

std::string UserHeroExtension::GetName(const UserHero& hero) {
    return TextOfTier(hero, &HeroTier::name);
}

std::string UserHeroExtension::GetTagline(const UserHero& hero) {
    return TextOfTier(hero, &HeroTier::tagline);
}

std::string UserHeroExtension::GetAvatarAsset(const UserHero& hero) {
    return TextOfTier(hero, &HeroTier::avatarAsset);
}

std::optional<int64_t> UserHeroExtension::GetLevelExperienceEnd(const UserHero& hero) {
    // An end stored in the record wins even if it is 0, as in a preview record. Only without one
    // is the curve read: a hero at level 4 gets the experience required for level 5, or nothing if
    // the curve has no level 5.
    if (hero.levelExperienceEnd)
        return hero.levelExperienceEnd;
    const Ref<HeroLevelCurve> curve = GetLevelCurve(hero);
    const Ref<HeroLevelCurveItem> nextLevel = curve && curve->levels ? curve->levels->Get(hero.level + 1) : nullptr;
    return nextLevel ? std::optional(nextLevel->experienceRequired) : std::nullopt;
}

int64_t UserHeroExtension::GetExperienceProgress(const UserHero& hero) {
    return hero.experience - hero.levelExperienceStart;
}

std::optional<int64_t> UserHeroExtension::GetExperienceSpanForCurrentLevel(const UserHero& hero) {
    // This reads only the record's own end, without the fallback to the curve that
    // `GetLevelExperienceEnd` has.
    if (!hero.levelExperienceEnd)
        return std::nullopt;
    return *hero.levelExperienceEnd - hero.levelExperienceStart;
}

float UserHeroExtension::GetExperienceProgressPercentage(const UserHero& hero) {
    // The span is 0 for a record from `CreatePreviewUserHero`, so this must not divide by it.
    const int64_t span = GetExperienceSpanForCurrentLevel(hero).value_or(0);
    // With a start of 100, an end of 250 and 160 experience, this is 60 / 150 = 0.4. The casts are
    // needed because integer division would give 0. A missing end also leads to 0, through
    // `value_or`.
    return span == 0 ? 0 : static_cast<float>(GetExperienceProgress(hero)) / static_cast<float>(span);
}

// Both fields are running totals: 35 shards with a rank start of 20 give 15.
int UserHeroExtension::GetShardsAtCurrentRank(const UserHero& hero) {
    return hero.shards - hero.rankShardsStart;
}

bool UserHeroExtension::IsRelicSlotFilled(const UserHero& hero, int slotId) {
    return hero.active && HeroTierRelicSlot::IsFilled(slotId, hero.relicsFilled);
}

bool UserHeroExtension::IsOwned(int heroType) {
    // The store can hold records of heroes whom the player doesn't own, so finding a record isn't
    // enough.
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    return hero && hero->active;
}

bool UserHeroExtension::IsHome(const UserHero& hero) {
    return hero.active && !hero.locationType && !hero.locationId;
}

// Not the exact opposite of `IsHome`: a hero with only one of the two location fields set is
// neither at home nor away.
bool UserHeroExtension::IsAway(const UserHero& hero) {
    return hero.active && hero.locationType && hero.locationId;
}

bool UserHeroExtension::IsPosted(const UserHero& hero) {
    return hero.active && hero.postId;
}

bool UserHeroExtension::IsActiveDefender(const UserHero& hero) {
    // The `defending` flag alone isn't enough. A hero who is away, has no health left or is being
    // healed doesn't count, even while the flag is set.
    return hero.defending && IsHome(hero) && hero.health > 0 && !IsHealing(hero);
}

Ref<UserHero> UserHeroExtension::CreatePreviewUserHero(int heroType, int shards, int rankShardsStart,
                                                       int rankShardsEnd) {
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    // Missing tables are only logged. The record is still created, with rank or tier 1 from
    // `LowestKeyOrOne`.
    if (!tables.heroRanks.Contains(heroType) || !tables.heroTiers.Contains(heroType))
        Logging::LogError("Missing Hero Rank or Tier: {0}", heroType);
    const auto hero = New<UserHero>();
    hero->heroType = heroType;
    hero->heroRank = LowestKeyOrOne(tables.heroRanks[heroType]);
    hero->heroTier = LowestKeyOrOne(tables.heroTiers[heroType]);
    // The hero type and tier must be set before this call, because `GetLevelCurve` finds the curve
    // through them.
    const Ref<HeroLevelCurve> curve = GetLevelCurve(*hero);
    hero->level = curve && curve->levels ? LowestKeyOrOne(*curve->levels) : 1;
    // If this weren't set, the hero would count as being at the highest level.
    hero->levelExperienceEnd = 0;
    hero->shards = shards;
    hero->rankShardsStart = rankShardsStart;
    hero->rankShardsEnd = rankShardsEnd;
    // No land has this id, so the hero lives nowhere.
    hero->postId = 0;
    return hero;
}

Ref<UserHero> UserHeroExtension::CopyWithOffset(const UserHero& hero, int tierOffset, int rankOffset, int levelOffset) {
    // The deep copy keeps the caller's record unchanged. Only the three fields below are shifted,
    // and they aren't clamped, so an offset past the last tier makes `GetHeroTier` return null.
    // Experience and shard limits keep their old values: a stored `levelExperienceEnd` still
    // belongs to the original level.
    const Ref<UserHero> copy = UserHero::DeepCopy(hero);
    copy->heroTier += tierOffset;
    copy->heroRank += rankOffset;
    copy->level += levelOffset;
    return copy;
}

int UserHeroExtension::Compare(Sort sort, const UserHero& first, const UserHero& second) {
    switch (sort) {
    case Sort::HERO_TYPE: return CompareByHeroType(first, second);
    case Sort::HERO_TIER: return CompareByHeroTier(first, second);
    case Sort::HERO_LEVEL: return CompareByHeroLevel(first, second);
    default: return CompareByDefault(first, second);
    }
}

int UserHeroExtension::CompareByDefault(const UserHero& first, const UserHero& second) {
    const auto possibleActions = [](const UserHero& hero) {
        // Tuples compare from left to right, and false sorts before true. If only one hero is
        // owned and neither can be hired, `active` decides, whatever the upgrade checks say. All
        // four values are still computed for both heroes at each comparison, which matters when
        // sorting long lists.
        return std::tuple(CanHire(hero), hero.active, CanTierUp(hero), CanRankUp(hero));
    };
    const int order = Engine::Compare(possibleActions(first), possibleActions(second));
    return order != 0 ? order : CompareByHeroLevel(first, second);
}

int UserHeroExtension::CompareByHeroType(const UserHero& first, const UserHero& second) {
    // The last tie-breaker of the other comparisons, so they return 0 only for two records of the
    // same hero type.
    return Engine::Compare(first.heroType, second.heroType);
}

int UserHeroExtension::CompareByHeroLevel(const UserHero& first, const UserHero& second) {
    const int order = Engine::Compare(first.level, second.level);
    return order != 0 ? order : CompareByHeroType(first, second);
}

int UserHeroExtension::CompareByHeroTier(const UserHero& first, const UserHero& second) {
    const int order =
        Engine::Compare(std::tie(first.heroTier, first.heroRank), std::tie(second.heroTier, second.heroRank));
    return order != 0 ? order : CompareByHeroLevel(first, second);
}

} // namespace Pellory

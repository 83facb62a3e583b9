/*
 * Resolves a hero from a battle report into the name, pictures, tier, level, rarity and stats to
 * show for it. The hero's type is looked up among the PvE heroes first, and a match there decides
 * the answer; otherwise the tables of ordinary heroes and their tiers are used, together with the
 * tier and level in the report. The lookups read the tables anew on each call, and nothing is
 * cached here.
 */
#include "game/reports/model/encounter_hero_extensions.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/realm/records/world_pve.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Returns a number from `hero.style`, or 1 if it is missing. The tables contain these values as numbers or as texts.
int StyleNumber(const PveHero& hero, std::string_view key) {
    // A number is rounded, so 2.6 gives 3. A text must parse as an integer: "4" gives 4, while
    // "high" gives 1, just like a missing value.
    const Value& value = hero.style.Get(key);
    return value.IsNumber() ? RoundToInt(value.As<double>()) : TryParse<int>(value.ToString()).value_or(1);
}

} // namespace

Ref<Hero> EncounterHeroExtensions::GetHero(const EncounterHero& hero) {
    return TechTreeStore::Tables().heroes[hero.heroType];
}

Ref<PveHero> EncounterHeroExtensions::GetPveHero(const EncounterHero& hero) {
    return TechTreeStore::Tables().pveHeroes[hero.heroType];
}

Ref<HeroTier> EncounterHeroExtensions::GetHeroTier(const EncounterHero& hero) {
    // Tiers are nested: first by hero type, then by tier number.
    return TechTreeStore::Tables().heroTiers[hero.heroType].Get(hero.heroTier);
}

bool EncounterHeroExtensions::IsPveHero(const EncounterHero& hero) {
    return GetPveHero(hero) != nullptr;
}

std::optional<std::string> EncounterHeroExtensions::GetName(const EncounterHero& hero) {
    if (const Ref<PveHero> pveHero = GetPveHero(hero))
        return pveHero->name;
    const Ref<HeroTier> tier = GetHeroTier(hero);
    return tier ? std::optional(tier->name) : std::nullopt;
}

std::string EncounterHeroExtensions::GetDisplayedAsset(const EncounterHero& hero) {
    if (const Ref<PveHero> pveHero = GetPveHero(hero))
        return PveHeroExtension::GetDisplayedAsset(*pveHero).value_or(UserHeroExtension::DEFAULT_ROOMY_FULL);
    const Ref<HeroTier> tier = GetHeroTier(hero);
    // An empty asset name in the tier counts as missing, so it leads to the default picture too.
    return tier && !tier->displayedAsset.empty() ? tier->displayedAsset : UserHeroExtension::DEFAULT_ROOMY_FULL;
}

std::string EncounterHeroExtensions::GetAvatarAsset(const EncounterHero& hero) {
    if (const Ref<PveHero> pveHero = GetPveHero(hero))
        return PveHeroExtension::GetAvatarAsset(*pveHero).value_or(UserHeroExtension::DEFAULT_ROOMY_THUMBNAIL);
    const Ref<HeroTier> tier = GetHeroTier(hero);
    return tier && !tier->avatarAsset.empty() ? tier->avatarAsset : UserHeroExtension::DEFAULT_ROOMY_THUMBNAIL;
}

int EncounterHeroExtensions::GetDisplayTier(const EncounterHero& hero) {
    const Ref<PveHero> pveHero = GetPveHero(hero);
    // For a PvE hero the tier comes from the style in the tables, and the report's own `heroTier`
    // is ignored.
    return pveHero ? StyleNumber(*pveHero, "tier") : hero.heroTier;
}

int EncounterHeroExtensions::GetDisplayLevel(const EncounterHero& hero) {
    const Ref<PveHero> pveHero = GetPveHero(hero);
    return pveHero ? StyleNumber(*pveHero, "level") : hero.heroLevel;
}

int EncounterHeroExtensions::GetRarity(const EncounterHero& hero) {
    if (const Ref<PveHero> pveHero = GetPveHero(hero))
        return StyleNumber(*pveHero, "hero_rarity");
    const Ref<Hero> heroRow = GetHero(hero);
    return heroRow ? heroRow->rarity : 1;
}

int EncounterHeroExtensions::GetStat(const EncounterHero& hero, const std::string& statName) {
    // A PvE hero's stat depends on the type and stat name alone; the report's tier and level play
    // no part.
    if (IsPveHero(hero))
        return WorldPveHeroStats::GetStat(hero.heroType, statName);
    // A hero whose type and tier aren't in the tables gets 0 here, before the stat computation is
    // asked about them.
    const bool isInTables = GetHeroTier(hero) != nullptr;
    if (!isInTables)
        return 0;
    // Leaves out the logged-in player's furniture and research, because the hero may belong to another player.
    return UserHeroStats::GetStat(hero.heroType, statName, hero.heroTier, hero.heroLevel, /*context=*/{},
                                  /*includeEquipmentSources=*/false, /*includeNonHeroSources=*/false);
}

int64_t EncounterHeroExtensions::GetHeroPowerRating(const EncounterHero& hero) {
    // Summed in 64 bits. An entry without a stat adds nothing: 120, null and 80 give 200.
    int64_t rating = 0;
    for (const auto& [name, stat] : hero.heroStats)
        rating += stat ? stat->value : 0;
    return rating;
}

} // namespace Pellory

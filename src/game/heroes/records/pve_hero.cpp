/*
 * Binds the members of the two PvE hero records to named data fields, and reads a hero's asset
 * names out of its style.
 */
#include "game/heroes/records/pve_hero.h"

#include "runtime/fields.h"

namespace Pellory {

void PveHero::Describe(Fields<PveHero>& fields) {
    fields.Add("hero_type", &PveHero::heroType)
        .Add("name", &PveHero::name)
        .Add("tags", &PveHero::tags)
        .Add("style", &PveHero::style);
}

void PveHeroStat::Describe(Fields<PveHeroStat>& fields) {
    fields.Add("hero_type", &PveHeroStat::heroType)
        .Add("stat", &PveHeroStat::stat)
        .Add("value", &PveHeroStat::value)
        .Add("bonus_attribute_group", &PveHeroStat::bonusAttributeGroup);
}

// The asset is an entry of style, not a member, so the result is empty if the entry yields no
// string.
std::optional<std::string> PveHeroExtension::GetDisplayedAsset(const PveHero& hero) {
    return hero.style.Get("displayed_asset").TryAs<std::string>();
}

std::optional<std::string> PveHeroExtension::GetAvatarAsset(const PveHero& hero) {
    return hero.style.Get("avatar_asset").TryAs<std::string>();
}

} // namespace Pellory

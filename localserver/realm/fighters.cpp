/*
 * Turns heroes and rivals into the parties that an Encounter needs, and adds up hero stats outside
 * of fights. PartyOf and RivalsAt build one Fighter per hero or character, with health and stats
 * copied as numbers, so a fight doesn't change the original records. Skills and ally bonuses stay
 * apart from a hero's plain stats, and rivals have neither.
 */
#include "localserver/realm/fighters.h"

#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/heroes/skills.h"
#include "localserver/realm/city.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr float basisPointsPerWhole = 10000;

std::vector<Fighter::Skill> SkillsOf(const DictionaryRef& hero) {
    std::vector<Fighter::Skill> skills;
    // Skills that help the hero's owner can also raise the hero's own stats.
    for (const SkillEffect& effect : SkillEffectsOf(hero, SkillBeneficiary::Owner)) {
        // An effect raises each stat whose attribute group in the hero type's row equals the
        // effect's group. One effect can therefore yield several skills, or none if no stat
        // matches.
        for (const char* stat : fightStats) {
            const Value& statDefinition =
                World::RequireRow("hero_level_stats", hero.At("hero_type").As<int>()).Get(stat);
            const bool raisesStat = statDefinition.Get("bonus_attribute_group") == Value(effect.group);
            if (raisesStat)
                skills.push_back({effect.skillId, stat, effect.amount});
        }
    }
    return skills;
}

// Designated initializers must follow the order of the members in Fighter. `stats` and
// `allyBonuses` are left out there and filled by the loops below.
Fighter FighterFromHero(const Player& player, const DictionaryRef& hero) {
    Fighter fighter{.heroType = hero.At("hero_type").As<int>(),
                    .health = hero.At("health").As<int>(),
                    .skills = SkillsOf(hero),
                    .detailsForReport = {{"hero_rank", hero.At("hero_rank")},
                                         {"hero_tier", hero.At("hero_tier")},
                                         {"hero_level", hero.At("level")}}};
    for (const char* stat : fightStats)
        fighter.stats[stat] = StatOf(hero, stat);
    // These two aren't in `fightStats`, so no round compares them, but the fighter still carries
    // them.
    for (const char* stat : {"damage", "max_health"})
        fighter.stats[stat] = StatOf(hero, stat);
    // The index must come from `statsRaisedByAllies`, whose order differs from `fightStats`. Index
    // 3 reads "biome4_attack_multiplier" and raises "style", not "luck". A value of 2500 becomes
    // the fraction 0.25.
    for (size_t i = 0; i < statsRaisedByAllies.size(); ++i) {
        const Value& bonusOfAllies = player["ally_stats_info"].Get(KeyOfAllyBonus(i));
        fighter.allyBonuses[statsRaisedByAllies[i]] = bonusOfAllies.AsOrDefault<float>() / basisPointsPerWhole;
    }
    return fighter;
}

Fighter FighterFromRival(const Value& component) {
    // The "size" is the health that is left.
    Fighter fighter{.heroType = component.Get("component_id").As<int>(), .health = component.Get("size").As<int>()};
    // Copies whatever stats the row lists, unlike FighterFromHero, which asks for a fixed set.
    const Value& stats = World::RequireRow("pve_hero_stats", fighter.heroType);
    for (const auto& [stat, row] : stats.AsDictionary())
        fighter.stats[stat] = row.Get("value").As<int>();
    return fighter;
}

} // namespace

std::string KeyOfAllyBonus(size_t statIndex) {
    return Format("biome{0}_attack_multiplier", statIndex + 1);
}

Party PartyOf(const Player& player, Side side, const std::vector<DictionaryRef>& heroes) {
    const Value& user = player["user"];
    Party party{.side = side,
                .ownerType = OwnerType::Player,
                .ownerId = player.Id(),
                .detailsForReport = {{"owner_name", user.Get("username")},
                                     {"owner_group_id", user.Get("group_id")},
                                     {"owner_group_name", user.Get("group_tag")}, // Clients show it as the crew's tag.
                                     {"owner_avatar_id", user.Get("avatar_id")},
                                     {"owner_avatar_type", user.Get("avatar_type")}}};
    // The order of the heroes matters, because in each round the first fighter with health left
    // represents the party.
    for (const DictionaryRef& hero : heroes)
        party.fighters.push_back(FighterFromHero(player, hero));
    return party;
}

// The party's owner id is the id of this one site, while "owner_type_id" in the report is the id
// of its definition.
Party RivalsAt(const DictionaryRef& site) {
    const Value& definition = World::RequireRow("pves", DefinitionIdOf(site).As<int>());
    Party party{.side = Side::Defending,
                .ownerType = OwnerType::World,
                .ownerId = site.At("object_id").As<int64_t>(),
                .detailsForReport = {{"owner_type_id", definition.Get("id")}, {"owner_name", definition.Get("name")}}};
    for (const Value& component : site.At("components").AsList()) {
        const bool isFighter = component.Get("component_type") == Value(ComponentType::Hero);
        if (isFighter)
            party.fighters.push_back(FighterFromRival(component));
    }
    return party;
}

int StatWithSkills(const DictionaryRef& hero, const char* stat) {
    return StatOf(hero, stat) + SumOfSkills(hero, SkillBeneficiary::Owner, stat);
}

int64_t PowerOf(const Player& player) {
    int64_t power = 0;
    for (const auto& [id, row] : player.Rows("user_heroes")) {
        // A hero without an "active" member counts as inactive. An active hero with 10 in each of
        // the five stats and a skill that adds 5 to "wits" contributes 55.
        if (!row.Get("active").AsOr(false))
            continue;
        const DictionaryRef hero = row.AsDictionary();
        for (const char* stat : fightStats)
            power += StatWithSkills(hero, stat);
    }
    return power;
}

} // namespace LocalServer

#include "localserver/realm/fighters.h"

#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr float percentBase = 10000;
/// The stats that hired allies add to, by the number in the name of their sum.
constexpr std::array statsOfAllies{"fitness", "wits", "charm", "style", "luck"};
constexpr const char* statsBesides[] = {"damage", "max_health"};

std::vector<Fighter::Skill> SkillsOf(const ValueDictionary& hero) {
    std::vector<Fighter::Skill> skills;
    const int heroType = hero.At("hero_type").As<int>();
    const Value& learned = World::Row("hero_tier_skills", heroType).Get(hero.At("hero_tier").ToString());
    for (const Value& skill : learned.AsOr<ValueList>()) {
        const std::string id = skill.Get("skill_id").AsText();
        for (const Value& effect : World::Table("skill_attributes").Get(id).AsOr<ValueList>()) {
            const Value& curve = World::Row("attribute_curves", effect.Get("attribute_amount_curve_id").As<int>());
            const int bonus = curve.Get("levels").Get(hero.At("hero_rank").ToString()).AsOr(0);
            for (const char* stat : fightStats) {
                const Value& group = World::Row("hero_level_stats", heroType).Get(stat).Get("bonus_attribute_group");
                if (!group.IsNull() && group == effect.Get("attribute_group_name"))
                    skills.push_back({id, stat, bonus});
            }
        }
    }
    return skills;
}

Fighter HeroOf(const Player& player, const ValueDictionary& hero) {
    Fighter fighter{.heroType = hero.At("hero_type").As<int>(),
                    .health = hero.At("health").As<int>(),
                    .skills = SkillsOf(hero),
                    .record = {{"hero_rank", hero.At("hero_rank")},
                               {"hero_tier", hero.At("hero_tier")},
                               {"hero_level", hero.At("level")}}};
    for (const char* stat : fightStats)
        fighter.stats[stat] = StatOf(hero, stat);
    for (const char* stat : statsBesides)
        fighter.stats[stat] = StatOf(hero, stat);
    for (size_t i = 0; i < statsOfAllies.size(); ++i) {
        const Value& sum = player["ally_stats_info"].Get(Format("biome{0}_attack_multiplier", i + 1));
        fighter.allies[statsOfAllies[i]] = sum.AsOr<float>() / percentBase;
    }
    return fighter;
}

Fighter RivalOf(const Value& component) {
    Fighter fighter{.heroType = component.Get("component_id").As<int>(), .health = component.Get("size").As<int>()};
    const Value& stats = World::Row("pve_hero_stats", fighter.heroType);
    for (const auto& [stat, row] : stats.AsDictionary())
        fighter.stats[stat] = row.Get("value").As<int>();
    return fighter;
}

} // namespace

Party PartyOf(const Player& player, Side side, const std::vector<ValueDictionary>& heroes) {
    const Value &user = player["user"], &crew = player["group_info"];
    Party party{.side = side,
                .ownerType = OwnerType::Player,
                .ownerId = player.Id(),
                .record = {{"owner_name", user.Get("username")},
                           {"owner_group_id", crew.Get("group_id")},
                           {"owner_group_name", crew.Get("group_tag")},
                           {"owner_avatar_id", user.Get("avatar_id")},
                           {"owner_avatar_type", user.Get("avatar_type")}}};
    for (const ValueDictionary& hero : heroes)
        party.fighters.push_back(HeroOf(player, hero));
    return party;
}

Party RivalsAt(const ValueDictionary& site) {
    const Value& definition = World::Row("pves", site.At("level").As<int>());
    Party party{.side = Side::Defending,
                .ownerType = OwnerType::World,
                .ownerId = site.At("object_id").As<int64_t>(),
                .record = {{"owner_type_id", definition.Get("id")}, {"owner_name", definition.Get("name")}}};
    for (const Value& component : site.At("components").AsList()) {
        if (component.Get("component_type") == Value(2))
            party.fighters.push_back(RivalOf(component));
    }
    return party;
}

std::vector<ValueDictionary> DefendersAtHome(const Player& player) {
    std::vector<ValueDictionary> defenders;
    for (const auto& [type, hero] : player.Rows("user_heroes")) {
        if (hero.Get("defending") == Value(true) && hero.Get("location_id").IsNull() &&
            hero.Get("health").As<int>() > 0 && !Timer::IsRunning(player, TimerType::HeroHealing, std::stoi(type)))
            defenders.push_back(hero.AsDictionary());
    }
    return defenders;
}

} // namespace LocalServer

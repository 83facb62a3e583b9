#include "localserver/realm/encounters.h"

#include "localserver/core/world.h"
#include "runtime/text.h"

#include <algorithm>
#include <cmath>

namespace LocalServer {
namespace {

/// What a hero adds in the round of their best stat.
constexpr float criticalShare = 0.25F;

enum ContributionType { ofHero, ofEquipment, ofSkill, ofCriticalHit, ofAlly };
enum MathType { addition, multiplication };

bool CanGoOn(const Fighter& fighter) {
    return fighter.health > 0;
}

bool IsBestStat(const Fighter& fighter, const std::string& stat) {
    const auto best =
        std::ranges::max_element(fightStats, {}, [&](const char* name) { return fighter.stats.At(name); });
    return *best == stat;
}

ValueDictionary Write(const Party& party, const Fighter& fighter) {
    const ValueDictionary stats, record{{"id", fighter.id},
                                        {"participant_id", party.id},
                                        {"hero_type", fighter.heroType},
                                        {"hero_health", fighter.health},
                                        {"hero_stats", stats}};
    for (const auto& [stat, value] : fighter.stats)
        stats[stat] = ValueDictionary{{"stat", stat}, {"value", value}};
    for (const auto& [key, value] : fighter.record)
        record[key] = value;
    return record;
}

ValueDictionary Write(const Party& party) {
    const ValueDictionary heroes, record{{"id", party.id},
                                         {"owner_type", party.ownerType},
                                         {"owner_id", party.ownerId},
                                         {"side", party.side},
                                         {"encounter_heroes", heroes}};
    for (const Fighter& fighter : party.fighters)
        heroes[ToText(fighter.id)] = Write(party, fighter);
    for (const auto& [key, value] : party.record)
        record[key] = value;
    return record;
}

} // namespace

Fighter* Party::Front() {
    const auto fighter = std::ranges::find_if(fighters, CanGoOn);
    return fighter != fighters.end() ? &*fighter : nullptr;
}

Encounter::Encounter(std::vector<Party> all) : parties(std::move(all)) {
    int lastParty = 0, lastFighter = 0;
    for (Party& party : parties) {
        party.id = ++lastParty;
        for (Fighter& fighter : party.fighters)
            fighter.id = ++lastFighter;
        participants[ToText(party.id)] = Write(party);
    }
}

void Encounter::Play() {
    const int limit = World::Setting("config").Get("pellory_encounter_config").Get("rounds_in_encounter").As<int>();
    while (static_cast<int>(turns.Count()) < limit && IsStanding(Side::Attacking) && IsStanding(Side::Defending))
        PlayRound();
}

void Encounter::WriteTo(const ValueDictionary& report) const {
    report["encounter_participants"] = participants;
    report["encounter_turns"] = turns;
    report["encounter_turn_heroes"] = turnHeroes;
    report["encounter_turn_contributions"] = contributions;
    report["attacker_victory"] = IsWonByAttackers();
}

bool Encounter::IsStanding(Side side) const {
    return std::ranges::any_of(parties, [&](const Party& party) {
        return party.side == side && std::ranges::any_of(party.fighters, CanGoOn);
    });
}

bool Encounter::IsWonByAttackers() const {
    return !IsStanding(Side::Defending) ||
           (IsStanding(Side::Attacking) && 2 * attackersWins > static_cast<int>(turns.Count()));
}

/// Each party sends whom it has in front. Of a side, only the main party's is hurt, as long as it has anybody.
void Encounter::PlayRound() {
    const std::string stat = fightStats[turns.Count() % fightStats.size()];
    struct Line {
        std::vector<Front> fronts;
        std::vector<int> ratings;
        int rating = 0, damage = 0;
    } lines[2];
    for (Party& party : parties) {
        Line& line = lines[static_cast<int>(party.side)];
        if (Fighter* fighter = party.Front()) {
            line.fronts.push_back({&party, fighter});
            line.ratings.push_back(Rate(party, *fighter, stat));
            line.rating += line.ratings.back();
            line.damage += fighter->stats.At("damage");
        }
    }
    const bool isWon = lines[0].rating >= lines[1].rating;
    // Even who wins a round does not come off unharmed.
    const float share = World::Setting("config").Get("pellory_encounter_config").Get("loss_damage_ratio").As<float>();
    const ValueDictionary turn{{"turn_index", turns.Count()}, {"acting_hero_victory", isWon}};
    for (const bool isTarget : {false, true}) {
        const Line &line = lines[isTarget], &others = lines[!isTarget];
        const bool isUnhurt = isWon != isTarget;
        const int loss = static_cast<int>(static_cast<float>(others.damage) * (isUnhurt ? share : 1));
        for (size_t i = 0; i < line.fronts.size(); ++i)
            NoteHero(line.fronts[i], stat, line.ratings[i], i == 0 ? loss : 0);
        const std::string role = isTarget ? "target" : "acting";
        const auto& [party, fighter] = line.fronts.front();
        turn[role + "_participant_id"] = party->id;
        turn[role + "_hero_id"] = fighter->id;
        turn[role + "_hero_stat"] = stat;
        turn[role + "_hero_attack_rating"] = line.ratings.front();
        turn[role + "_hero_health_loss"] = loss;
        fighter->health -= loss;
    }
    turns.Add(turn);
    attackersWins += isWon;
    score += lines[0].rating + lines[1].rating;
}

/// A hero's stat, with what else helps them. A report has each part as clients take it apart again.
int Encounter::Rate(const Party& party, const Fighter& fighter, const std::string& stat) {
    const int base = fighter.stats.At(stat);
    int bonus = 0;
    for (const Fighter::Skill& skill : fighter.skills) {
        if (skill.stat != stat)
            continue;
        bonus += skill.bonus;
        NoteContribution(party, fighter, ofSkill, {{"contribution_id", skill.id}, {"value", skill.bonus}});
    }
    if (const float share = fighter.allies.Get(stat); share > 0) {
        bonus += static_cast<int>(std::nearbyint(share * static_cast<float>(base)));
        NoteContribution(party, fighter, ofAlly, {{"value", share}, {"math_type", multiplication}});
    }
    if (bonus > 0)
        NoteContribution(party, fighter, ofHero, {{"contribution_id", stat}, {"value", bonus}});
    if (party.ownerType != OwnerType::Player || !IsBestStat(fighter, stat))
        return base + bonus;
    NoteContribution(party, fighter, ofCriticalHit, {{"value", criticalShare}, {"math_type", multiplication}});
    return base + bonus + static_cast<int>(std::floor(criticalShare * static_cast<float>(base + bonus)));
}

void Encounter::NoteHero(const Front& front, const std::string& stat, int rating, int loss) {
    const size_t turn = turns.Count();
    ListAt(DictionaryAt(turnHeroes, ToText(turn)), ToText(front.party->id))
        .Add(ValueDictionary{{"turn_index", turn},
                             {"hero_id", front.fighter->id},
                             {"hero_stat", stat},
                             {"hero_attack_rating", rating},
                             {"hero_health_loss", loss}});
}

void Encounter::NoteContribution(const Party& party, const Fighter& fighter, int type, const ValueDictionary& members) {
    const size_t turn = turns.Count();
    const ValueDictionary record{{"turn_index", turn},    {"participant_id", party.id},
                                 {"hero_id", fighter.id}, {"contribution_type", type},
                                 {"math_type", addition}, {"hero_type", fighter.heroType}};
    for (const auto& [key, value] : members)
        record[key] = value;
    ListAt(DictionaryAt(DictionaryAt(contributions, ToText(turn)), ToText(party.id)), ToText(type)).Add(record);
}

} // namespace LocalServer

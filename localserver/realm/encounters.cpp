#include "localserver/realm/encounters.h"

#include "localserver/core/world.h"
#include "runtime/format.h"

#include <algorithm>
#include <cmath>

namespace LocalServer {
namespace {

/// The rating of a player's hero rises by this fraction in the rounds that compare the hero's best stat.
constexpr float criticalShare = 0.25F;

enum ContributionType { ofHero, ofEquipment, ofSkill, ofCriticalHit, ofAlly };
enum MathType { addition, multiplication };

int RoundCount() {
    return World::Setting("config").Get("pellory_encounter_config").Get("rounds_in_encounter").As<int>();
}

bool CanGoOn(const Fighter& fighter) {
    return fighter.health > 0;
}

bool IsBestStat(const Fighter& fighter, const std::string& stat) {
    const auto best =
        std::ranges::max_element(fightStats, {}, [&](const char* name) { return fighter.stats.At(name); });
    return *best == stat;
}

ValueDictionary Write(const Party& party, const Fighter& fighter) {
    const ValueDictionary stats;
    for (const auto& [stat, value] : fighter.stats)
        stats[stat] = ValueDictionary{{"stat", stat}, {"value", value}};
    return With({{"id", fighter.id},
                 {"participant_id", party.id},
                 {"hero_type", fighter.heroType},
                 {"hero_health", fighter.health},
                 {"hero_stats", stats}},
                fighter.record);
}

ValueDictionary Write(const Party& party) {
    const ValueDictionary heroes;
    for (const Fighter& fighter : party.fighters)
        heroes[ToText(fighter.id)] = Write(party, fighter);
    return With({{"id", party.id},
                 {"owner_type", party.ownerType},
                 {"owner_id", party.ownerId},
                 {"side", party.side},
                 {"encounter_heroes", heroes}},
                party.record);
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
    const int limit = RoundCount();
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

auto Encounter::LineUp(Side side, const std::string& stat) -> Line {
    Line line;
    for (Party& party : parties) {
        Fighter* fighter = party.side == side ? party.Front() : nullptr;
        if (!fighter)
            continue;
        line.fronts.push_back({&party, fighter, Rate(party, *fighter, stat)});
        line.rating += line.fronts.back().rating;
        line.damage += fighter->stats.At("damage");
    }
    return line;
}

void Encounter::PlayRound() {
    const std::string stat = fightStats[turns.Count() % fightStats.size()];
    const Line attackers = LineUp(Side::Attacking, stat), defenders = LineUp(Side::Defending, stat);
    const bool isWon = attackers.rating >= defenders.rating;
    // The losers of a round also hurt the winners, but with only this fraction of their usual damage.
    const float share = World::Setting("config").Get("pellory_encounter_config").Get("loss_damage_ratio").As<float>();
    const auto damageOf = [&](const Line& line, bool hasWon) {
        return static_cast<int>(static_cast<float>(line.damage) * (hasWon ? 1 : share));
    };
    const ValueDictionary turn{{"turn_index", turns.Count()}, {"acting_hero_victory", isWon}};
    Endure(attackers, damageOf(defenders, !isWon), stat, turn, "acting");
    Endure(defenders, damageOf(attackers, isWon), stat, turn, "target");
    turns.Add(turn);
    attackersWins += isWon;
    score += attackers.rating + defenders.rating;
}

void Encounter::Endure(const Line& line, int damage, const std::string& stat, const ValueDictionary& turn,
                       const std::string& role) {
    const Front& hurt = line.fronts.front();
    if (const int rounds = RoundCount(); isTogether && hurt.party->side == Side::Defending)
        damage = std::min(damage, (hurt.fighter->stats.At("max_health") + rounds - 1) / rounds);
    damage = std::min(damage, hurt.fighter->health);
    for (const Front& front : line.fronts)
        NoteHero(front, stat, &front == &hurt ? damage : 0);
    turn[role + "_participant_id"] = hurt.party->id;
    turn[role + "_hero_id"] = hurt.fighter->id;
    turn[role + "_hero_stat"] = stat;
    turn[role + "_hero_attack_rating"] = hurt.rating;
    turn[role + "_hero_health_loss"] = damage;
    hurt.fighter->health -= damage;
}

/// Returns a fighter's stat with all bonuses, and notes each bonus for the report. The bonus of the allies is noted
/// twice, because clients need it as a fraction and as an amount.
int Encounter::Rate(const Party& party, const Fighter& fighter, const std::string& stat) {
    int rating = fighter.stats.At(stat);
    for (const Fighter::Skill& skill : fighter.skills) {
        if (skill.stat != stat)
            continue;
        rating += skill.bonus;
        NoteContribution(party, fighter, ofSkill, {{"contribution_id", skill.id}, {"value", skill.bonus}});
    }
    if (const float share = fighter.allies.Get(stat); share > 0) {
        const int bonus = static_cast<int>(std::nearbyint(share * static_cast<float>(rating)));
        rating += bonus;
        NoteContribution(party, fighter, ofAlly, {{"value", share}, {"math_type", multiplication}});
        NoteContribution(party, fighter, ofHero, {{"contribution_id", stat}, {"value", bonus}});
    }
    if (party.ownerType != OwnerType::Player || !IsBestStat(fighter, stat))
        return rating;
    NoteContribution(party, fighter, ofCriticalHit, {{"value", criticalShare}, {"math_type", multiplication}});
    return rating + static_cast<int>(std::floor(criticalShare * static_cast<float>(rating)));
}

void Encounter::NoteHero(const Front& front, const std::string& stat, int loss) {
    const size_t turn = turns.Count();
    ListAt(DictionaryAt(turnHeroes, ToText(turn)), ToText(front.party->id))
        .Add(ValueDictionary{{"turn_index", turn},
                             {"hero_id", front.fighter->id},
                             {"hero_stat", stat},
                             {"hero_attack_rating", front.rating},
                             {"hero_health_loss", loss}});
}

void Encounter::NoteContribution(const Party& party, const Fighter& fighter, int type, const ValueDictionary& members) {
    const size_t turn = turns.Count();
    const ValueDictionary record{{"turn_index", turn},    {"participant_id", party.id},
                                 {"hero_id", fighter.id}, {"contribution_type", type},
                                 {"math_type", addition}, {"hero_type", fighter.heroType}};
    ListAt(DictionaryAt(DictionaryAt(contributions, ToText(turn)), ToText(party.id)), ToText(type))
        .Add(With(record, members));
}

} // namespace LocalServer

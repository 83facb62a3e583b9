/*
 * Plays a fight between two sides in rounds, and keeps the record of it that clients replay. The
 * constructor numbers the parties and fighters and notes their state before the fight, `Play` runs
 * the rounds, and `WriteTo` copies the result to a report. In each round, both sides are rated by
 * one stat, and then both lose health. While a round is played, `turns.Count()` is its index, so
 * the turn may only be added to `turns` after all other records of the round are made.
 */
#include "localserver/realm/encounters.h"

#include "localserver/core/world.h"
#include "runtime/format.h"

#include <algorithm>
#include <cmath>

namespace LocalServer {
namespace {

/// The rating of a player's hero rises by this fraction in the rounds that compare the hero's best stat.
constexpr float criticalBonus = 0.25F;

// The report contains these values as numbers, counted from 0, so a change of their order would
// change what clients read.
enum ContributionType {
    heroContribution,
    equipmentContribution,
    skillContribution,
    criticalHitContribution,
    allyContribution
};
enum class MathType { Addition, Multiplication };

// Limits the length of a fight, and also sets how fast a character in a collaboration can lose
// health.
int RoundCount() {
    return World::Setting("config").Get("pellory_encounter_config").Get("rounds_in_encounter").As<int>();
}

bool HasHealth(const Fighter& fighter) {
    return fighter.health > 0;
}

// If several stats are equally high, only the first of them in `fightStats` counts as the best.
// With the values 50, 70 and 70, it is the second one.
bool IsBestStat(const Fighter& fighter, const std::string& stat) {
    const auto best =
        std::ranges::max_element(fightStats, {}, [&](const char* name) { return fighter.stats.At(name); });
    return *best == stat;
}

DictionaryRef MakeRecord(const Party& party, const Fighter& fighter) {
    const DictionaryRef stats;
    for (const auto& [stat, value] : fighter.stats)
        stats[stat] = DictionaryRef{{"stat", stat}, {"value", value}};
    const DictionaryRef record{{"id", fighter.id},
                               {"participant_id", party.id},
                               {"hero_type", fighter.heroType},
                               {"hero_health", fighter.health},
                               {"hero_stats", stats}};
    return With(record, fighter.detailsForReport);
}

// The ids of the party and its fighters must be set before this call, because they are copied into
// the record and serve as keys.
DictionaryRef MakeRecord(const Party& party) {
    const DictionaryRef heroes;
    for (const Fighter& fighter : party.fighters)
        heroes[ToText(fighter.id)] = MakeRecord(party, fighter);
    const DictionaryRef record{{"id", party.id},
                               {"owner_type", party.ownerType},
                               {"owner_id", party.ownerId},
                               {"side", party.side},
                               {"encounter_heroes", heroes}};
    return With(record, party.detailsForReport);
}

} // namespace

// Fighters of a party take their turns in the order of the list: the next one steps in when those
// before have no health left. Returns null if nobody is left. The pointer leads into `fighters`,
// so the list mustn't change while it is in use.
Fighter* Party::FirstStanding() {
    const auto fighter = std::ranges::find_if(fighters, HasHealth);
    return fighter != fighters.end() ? &*fighter : nullptr;
}

// Fighter ids continue from one party to the next, so that they are unique in the report: parties
// with two fighters and one fighter get the ids 1, 2 and 3. The records are made here, before any
// damage, so they show each fighter's initial health.
Encounter::Encounter(std::vector<Party> allParties) : parties(std::move(allParties)) {
    int lastPartyId = 0, lastFighterId = 0;
    for (Party& party : parties) {
        party.id = ++lastPartyId;
        for (Fighter& fighter : party.fighters)
            fighter.id = ++lastFighterId;
        participants[ToText(party.id)] = MakeRecord(party);
    }
}

void Encounter::Play() {
    const int maxRounds = RoundCount();
    // Both sides need a standing fighter, because `ApplyDamage` uses the first fighter of each
    // side without a check.
    while (static_cast<int>(turns.Count()) < maxRounds && IsStanding(Side::Attacking) && IsStanding(Side::Defending))
        PlayRound();
}

void Encounter::WriteTo(const DictionaryRef& report) const {
    report["encounter_participants"] = participants;
    report["encounter_turns"] = turns;
    report["encounter_turn_heroes"] = heroesByTurn;
    report["encounter_turn_contributions"] = contributions;
    report["attacker_victory"] = IsWonByAttackers();
}

bool Encounter::IsStanding(Side side) const {
    return std::ranges::any_of(parties, [&](const Party& party) {
        return party.side == side && std::ranges::any_of(party.fighters, HasHealth);
    });
}

// Attackers win at once if no defender is standing, even if no attacker is either. Otherwise they
// need a standing fighter and more than half of the rounds: 3 of 5 are enough, but 2 of 4 aren't.
bool Encounter::IsWonByAttackers() const {
    if (!IsStanding(Side::Defending))
        return true;
    const bool haveWonMostRounds = 2 * roundsWonByAttackers > static_cast<int>(turns.Count());
    return IsStanding(Side::Attacking) && haveWonMostRounds;
}

// Each party sends one fighter per round, so a side with three parties fights with up to three at
// once, and their ratings and damage add up. Parties with nobody standing are skipped.
auto Encounter::MakeSide(Side side, const std::string& stat) -> SideInRound {
    SideInRound result;
    for (Party& party : parties) {
        Fighter* fighter = party.side == side ? party.FirstStanding() : nullptr;
        if (!fighter)
            continue;
        // This also notes the fighter's bonuses for the report.
        const int rating = RateAndRecord(party, *fighter, stat);
        result.fighters.push_back({&party, fighter, rating});
        result.rating += rating;
        result.damage += fighter->stats.At("damage");
    }
    return result;
}

void Encounter::PlayRound() {
    // The stats take turns, and start again with the first after the last one.
    const std::string stat = fightStats[turns.Count() % fightStats.size()];
    // Both sides are put together before anyone is hurt, so a fighter who loses their last health
    // in this round still deals damage in it.
    const SideInRound attackers = MakeSide(Side::Attacking, stat), defenders = MakeSide(Side::Defending, stat);
    // A tie goes to the attackers.
    const bool isWonByAttackers = attackers.rating >= defenders.rating;
    // The losers of a round also hurt the winners, but with only this fraction of their usual damage.
    const float damageShareOfLosers =
        World::Setting("config").Get("pellory_encounter_config").Get("loss_damage_ratio").As<float>();
    const auto damageOf = [&](const SideInRound& side, bool hasWon) {
        // Fractions are dropped: with a share of 0.5, losers with a damage of 25 deal 12.
        return static_cast<int>(static_cast<float>(side.damage) * (hasWon ? 1 : damageShareOfLosers));
    };
    const DictionaryRef turn{{"turn_index", turns.Count()}, {"acting_hero_victory", isWonByAttackers}};
    ApplyDamage(attackers, damageOf(defenders, !isWonByAttackers), stat, turn, "acting");
    ApplyDamage(defenders, damageOf(attackers, isWonByAttackers), stat, turn, "target");
    // Must come after both calls of `ApplyDamage`, which fill in the turn and use the count of
    // turns as the index of this round.
    turns.Add(turn);
    roundsWonByAttackers += isWonByAttackers;
    // Only collaborations need the score, for which both sides work.
    score += attackers.rating + defenders.rating;
}

void Encounter::ApplyDamage(const SideInRound& side, int damage, const std::string& stat, const DictionaryRef& turn,
                            const std::string& role) {
    // Only this fighter loses health. `MakeSide` leaves out fighters who have none left, so the next round can hurt
    // another one.
    const RatedFighter& firstFighter = side.fighters.front();
    if (isCollaboration && firstFighter.party->side == Side::Defending) {
        // In each round, a character with whom the players collaborate loses at most `healthPerRound`, so that they
        // last longer.
        const int rounds = RoundCount();
        // Rounds up, so that the character can still be beaten within the rounds. With 100 health
        // and 3 rounds, the limit is 34. Rounding down would give 33, and 1 health would always be
        // left.
        const int healthPerRound = (firstFighter.fighter->stats.At("max_health") + rounds - 1) / rounds;
        damage = std::min(damage, healthPerRound);
    }
    // Health never falls below zero, and surplus damage isn't passed on: if 50 damage hits a
    // fighter with 20 health, the other 30 are lost.
    const int lostHealth = std::min(damage, firstFighter.fighter->health);
    for (const RatedFighter& rated : side.fighters) {
        const bool isFirst = &rated == &firstFighter;
        RecordTurnOfFighter(rated, stat, /*healthLoss=*/isFirst ? lostHealth : 0);
    }
    // `role` is the prefix of the keys, so both sides fit into the same turn. The turn names only
    // the first fighter, while `heroesByTurn` has all of them.
    turn[role + "_participant_id"] = firstFighter.party->id;
    turn[role + "_hero_id"] = firstFighter.fighter->id;
    turn[role + "_hero_stat"] = stat;
    turn[role + "_hero_attack_rating"] = firstFighter.rating;
    turn[role + "_hero_health_loss"] = lostHealth;
    firstFighter.fighter->health -= lostHealth;
}

/// Returns a fighter's stat with all bonuses, and notes each bonus for the report. The bonus of the allies is noted
/// twice, because clients need it as a fraction and as an amount.
int Encounter::RateAndRecord(const Party& party, const Fighter& fighter, const std::string& stat) {
    // The order of the bonuses matters, as each fraction applies to the sum so far. For a player's
    // best stat of 40 with a skill bonus of 10 and an ally bonus of 0.1, the rating grows to 50,
    // then 55, and the critical bonus adds 13 (13.75 rounded down), which makes 68.
    int rating = fighter.stats.At(stat);
    for (const Fighter::Skill& skill : fighter.skills) {
        if (skill.stat != stat)
            continue;
        rating += skill.bonus;
        RecordContribution(party, fighter, skillContribution, {{"contribution_id", skill.id}, {"value", skill.bonus}});
    }
    if (const float allyBonus = fighter.allyBonuses.Get(stat); allyBonus > 0) {
        const int amountOfBonus = static_cast<int>(std::nearbyint(allyBonus * static_cast<float>(rating)));
        rating += amountOfBonus;
        // Clients read the fraction from `allyContribution`, and the amount from `heroContribution`.
        RecordContribution(party, fighter, allyContribution,
                           {{"value", allyBonus}, {"math_type", MathType::Multiplication}});
        RecordContribution(party, fighter, heroContribution, {{"contribution_id", stat}, {"value", amountOfBonus}});
    }
    // Only heroes of players get this bonus, so rivals never do.
    const bool isCritical = party.ownerType == OwnerType::Player && IsBestStat(fighter, stat);
    if (!isCritical)
        return rating;
    RecordContribution(party, fighter, criticalHitContribution,
                       {{"value", criticalBonus}, {"math_type", MathType::Multiplication}});
    return rating + static_cast<int>(std::floor(criticalBonus * static_cast<float>(rating)));
}

void Encounter::RecordTurnOfFighter(const RatedFighter& rated, const std::string& stat, int healthLoss) {
    const size_t turn = turns.Count();
    // The records are grouped by turn and then by party, with one entry for each fighter in the
    // round.
    ListAt(DictionaryAt(heroesByTurn, ToText(turn)), ToText(rated.party->id))
        .Add(DictionaryRef{{"turn_index", turn},
                           {"hero_id", rated.fighter->id},
                           {"hero_stat", stat},
                           {"hero_attack_rating", rated.rating},
                           {"hero_health_loss", healthLoss}});
}

// A contribution is a part of the fighter's rating in this turn, such as the bonus of a skill.
void Encounter::RecordContribution(const Party& party, const Fighter& fighter, int contributionType,
                                   const DictionaryRef& details) {
    const size_t turn = turns.Count();
    const DictionaryRef record{{"turn_index", turn},
                               {"participant_id", party.id},
                               {"hero_id", fighter.id},
                               {"contribution_type", contributionType},
                               {"math_type", MathType::Addition},
                               {"hero_type", fighter.heroType}};
    // Grouped by turn, party and type: a skill bonus of party 1 in the first round is listed under
    // "0", "1" and "2".
    const DictionaryRef contributionsOfParty =
        DictionaryAt(DictionaryAt(contributions, ToText(turn)), ToText(party.id));
    // The details come last, so a "math_type" among them replaces the default of addition.
    ListAt(contributionsOfParty, ToText(contributionType)).Add(With(record, details));
}

} // namespace LocalServer

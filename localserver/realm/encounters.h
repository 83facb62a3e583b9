#pragma once

#include "localserver/core/player.h"

#include <array>

namespace LocalServer {

// How a fight goes, round by round.

enum class Side { Attacking, Defending };
enum class OwnerType { Player, World };

/// Each round compares one of these stats, in this order.
constexpr std::array fightStats{"fitness", "wits", "charm", "luck", "style"};

struct Fighter {
    struct Skill {
        std::string id;
        /// The stat that the skill raises.
        std::string stat;
        int bonus;
    };

    int heroType;
    int health;
    Dictionary<std::string, int> stats;
    std::vector<Skill> skills;
    /// What the player's hired allies add to a stat, as a fraction of it.
    Dictionary<std::string, float> allies;
    /// Further members of the fighter's record in the report, such as "hero_rank".
    ValueDictionary record;
    /// Unique within the encounter, which assigns it.
    int id = 0;
};

/// The fighters that one player or one rival's site has in an encounter.
struct Party {
    Side side;
    OwnerType ownerType;
    int64_t ownerId;
    /// Further members of the party's record in the report, such as "owner_name".
    ValueDictionary record;
    std::vector<Fighter> fighters;
    /// Unique within the encounter, which assigns it.
    int id = 0;

    /// The first fighter who has health left, or null.
    Fighter* Front();
};

/// A fight between several parties. It notes the rounds in the form that reports have.
struct Encounter {
    /// The first party of each side is its main one. The report names it as the attacker or the defender.
    explicit Encounter(std::vector<Party> parties);

    /// Plays rounds until one side has no fighter left, or the last round is over.
    void Play();
    void WriteTo(const ValueDictionary& report) const;

    bool IsStanding(Side side) const;
    bool IsWonByAttackers() const;

    std::vector<Party> parties;
    /// Whether the attackers help the defenders instead of fighting them. A defender with full health then lasts for
    /// all rounds, because every round adds to the score.
    bool isTogether = false;
    ValueList turns;
    /// The sum of both sides' ratings in all rounds.
    int64_t score = 0;

private:
    struct Front {
        Party* party;
        Fighter* fighter;
        int rating;
    };

    /// The front fighters of a side's parties in one round, with the sums of their ratings and their damage.
    struct Line {
        std::vector<Front> fronts;
        int rating = 0;
        int damage = 0;
    };

    void PlayRound();
    Line LineUp(Side side, const std::string& stat);
    int Rate(const Party& party, const Fighter& fighter, const std::string& stat);
    /// Applies the damage of a round. Only the first fighter of the line is hurt, who belongs to the main party as long
    /// as that has anybody left.
    void Endure(const Line& line, int damage, const std::string& stat, const ValueDictionary& turn,
                const std::string& role);
    void NoteHero(const Front& front, const std::string& stat, int loss);
    void NoteContribution(const Party& party, const Fighter& fighter, int type, const ValueDictionary& members);

    ValueDictionary participants, turnHeroes, contributions;
    int attackersWins = 0;
};

} // namespace LocalServer

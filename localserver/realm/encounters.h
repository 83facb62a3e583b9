#pragma once

#include "localserver/core/player.h"

#include <array>

namespace LocalServer {

// How a fight goes, round by round.

enum class Side { Attacking, Defending };
enum class OwnerType { Player, World };

/// A round is about one of these, in this order.
constexpr std::array fightStats{"fitness", "wits", "charm", "luck", "style"};

struct Fighter {
    struct Skill {
        std::string id;
        /// The stat that it raises.
        std::string stat;
        int bonus;
    };

    int heroType;
    int health;
    Dictionary<std::string, int> stats;
    std::vector<Skill> skills;
    /// What the player's hired allies add to a stat, as a share of it.
    Dictionary<std::string, float> allies;
    /// Further members of the report's record.
    ValueDictionary record;
    /// Within the encounter.
    int id = 0;
};

/// Those whom one player, or one of the city's own sites, has in a fight.
struct Party {
    Side side;
    OwnerType ownerType;
    int64_t ownerId;
    /// Further members of the report's record, such as "owner_name".
    ValueDictionary record;
    std::vector<Fighter> fighters;
    /// Within the encounter.
    int id = 0;

    /// The first who can go on, or null.
    Fighter* Front();
};

/// The parties, and the rounds as a report has them.
struct Encounter {
    /// The first of a side is its main one.
    explicit Encounter(std::vector<Party> parties);

    /// Fights it out.
    void Play();
    void WriteTo(const ValueDictionary& report) const;

    bool IsStanding(Side side) const;
    bool IsWonByAttackers() const;

    std::vector<Party> parties;
    /// The defenders are helped. A fresh one needs it in every round, since the score counts them all.
    bool isTogether = false;
    ValueList turns;
    /// What both sides have put in together.
    int64_t score = 0;

private:
    struct Front {
        Party* party;
        Fighter* fighter;
        int rating;
    };

    /// Whom the parties of a side have in front, in one round.
    struct Line {
        std::vector<Front> fronts;
        int rating = 0;
        int damage = 0;
    };

    void PlayRound();
    Line LineUp(Side side, const std::string& stat);
    int Rate(const Party& party, const Fighter& fighter, const std::string& stat);
    /// Only the first is hurt: somebody of the main party, as long as that has anybody.
    void Endure(const Line& line, int damage, const std::string& stat, const ValueDictionary& turn,
                const std::string& role);
    void NoteHero(const Front& front, const std::string& stat, int loss);
    void NoteContribution(const Party& party, const Fighter& fighter, int type, const ValueDictionary& members);

    ValueDictionary participants, turnHeroes, contributions;
    int attackersWins = 0;
};

} // namespace LocalServer

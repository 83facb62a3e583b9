#pragma once

#include "localserver/core/player.h"

#include <array>

namespace LocalServer {

// This file computes the course of a fight, round by round.

enum class Side { Attacking, Defending };
enum class OwnerType { Player, World };

/// The stats that the rounds compare: the first round compares "fitness", the second "wits", and so on. After the last
/// stat, the list begins again.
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
    /// The keys are stats. The values are the fractions by which the player's hired allies increase these stats.
    Dictionary<std::string, float> allyBonuses;
    /// Additional members for the fighter's record in the report, such as "hero_rank".
    DictionaryRef detailsForReport;
    /// The encounter sets this id, which is unique within the encounter.
    int id = 0;
};

/// The heroes of one player, or the opponents at one rival, who take part in an encounter.
struct Party {
    Side side;
    OwnerType ownerType;
    int64_t ownerId;
    /// Additional members for the party's record in the report, such as "owner_name".
    DictionaryRef detailsForReport;
    std::vector<Fighter> fighters;
    /// The encounter sets this id, which is unique within the encounter.
    int id = 0;

    /// Returns the first fighter who has health left, or null.
    Fighter* FirstStanding();
};

/// A fight between several parties. It records the rounds in the form that reports need.
struct Encounter {
    /// The first party of each side is its main one. The report names it as the attacker or the defender.
    explicit Encounter(std::vector<Party> parties);

    /// Plays rounds until one side has no fighter left, or the last round is over.
    void Play();
    void WriteTo(const DictionaryRef& report) const;

    bool IsStanding(Side side) const;
    bool IsWonByAttackers() const;

    std::vector<Party> parties;
    /// Whether the attackers collaborate with the defenders instead of fighting them. The defenders still lose health,
    /// but a defender with full health lasts until the last round.
    bool isCollaboration = false;
    ListRef turns;
    /// The sum of the ratings of both sides in all rounds. A fighter's rating in a round is the stat that the round
    /// compares, with all bonuses of the fighter.
    int64_t score = 0;

private:
    /// A fighter with their rating in the current round.
    struct RatedFighter {
        Party* party;
        Fighter* fighter;
        int rating;
    };

    /// The fighters of one side in a round: the first fighter of each party who has health left. Also contains the sums
    /// of their ratings and their damage.
    struct SideInRound {
        std::vector<RatedFighter> fighters;
        int rating = 0;
        int damage = 0;
    };

    void PlayRound();
    SideInRound MakeSide(Side side, const std::string& stat);
    int RateAndRecord(const Party& party, const Fighter& fighter, const std::string& stat);
    /// Applies the damage of a round to one side. Only the first fighter in `side` is hurt. This fighter belongs to the
    /// side's first party, as long as that party has a fighter with health left.
    void ApplyDamage(const SideInRound& side, int damage, const std::string& stat, const DictionaryRef& turn,
                     const std::string& role);
    void RecordTurnOfFighter(const RatedFighter& rated, const std::string& stat, int healthLoss);
    void RecordContribution(const Party& party, const Fighter& fighter, int contributionType,
                            const DictionaryRef& details);

    DictionaryRef participants, heroesByTurn, contributions;
    int roundsWonByAttackers = 0;
};

} // namespace LocalServer

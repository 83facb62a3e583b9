#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

NAMED_ENUM(ContributionType, HERO, EQUIPMENT, SKILL, CRITICAL_HIT, ALLY);

/// One round of an encounter, with the ratings and the losses of the acting hero and their target. There may be no
/// target.
struct EncounterTurn : Object {
    int turnIndex = 0;
    int64_t actingParticipantId = 0;
    std::optional<int64_t> targetParticipantId;
    int64_t actingHeroId = 0;
    std::optional<int64_t> targetHeroId;
    std::string actingHeroStat;
    std::string targetHeroStat;
    int actingHeroAttackRating = 0;
    int targetHeroAttackRating = 0;
    int actingHeroHealthLoss = 0;
    int targetHeroHealthLoss = 0;
    bool actingHeroVictory = false;

    static void Describe(Fields<EncounterTurn>& fields);
};

/// The part that one hero played in one turn.
struct EncounterTurnHero : Object {
    int64_t encounterInstanceId = 0;
    int turnIndex = 0;
    int64_t heroId = 0;
    std::string heroStat;
    int heroAttackRating = 0;
    int heroHealthLoss = 0;

    static void Describe(Fields<EncounterTurnHero>& fields);
};

/// The change of a hero's attack rating by one source, such as a skill, in one turn.
struct EncounterTurnContribution : Object {
    /// How `value` changes the hero's attack rating. `ADDITION` adds `value` itself. `MULTIPLICATION` adds `value`
    /// times the rating that the hero had before.
    enum class MathType { ADDITION, MULTIPLICATION };

    int64_t encounterInstanceId = 0;
    int turnIndex = 0;
    int64_t participantId = 0;
    int64_t heroId = 0;
    ContributionType contributionType = ContributionType::HERO;
    /// If a skill has changed the attack rating, this is its id.
    std::string contributionId;
    MathType mathType = MathType::ADDITION;
    float value = 0;
    /// `heroType`, `heroRank` and `heroTier` describe the hero whose skill or other bonus has changed the attack
    /// rating.
    std::optional<int> heroType;
    std::optional<int> heroRank;
    std::optional<int> heroTier;
    std::optional<int> heroSourceType;

    static void Describe(Fields<EncounterTurnContribution>& fields);
};

} // namespace Pellory

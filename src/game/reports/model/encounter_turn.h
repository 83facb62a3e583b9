#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

NAMED_ENUM(ContributionType, HERO, EQUIPMENT, SKILL, CRITICAL_HIT, ALLY);

/// A duel between an acting hero and its target, if it has one.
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

/// What one hero did in one turn.
struct EncounterTurnHero : Object {
    int64_t encounterInstanceId = 0;
    int turnIndex = 0;
    int64_t heroId = 0;
    std::string heroStat;
    int heroAttackRating = 0;
    int heroHealthLoss = 0;

    static void Describe(Fields<EncounterTurnHero>& fields);
};

/// One term of a hero's rating in one turn.
struct EncounterTurnContribution : Object {
    /// Whether `value` is an amount, or a factor of the hero's base stat.
    enum class MathType { ADDITION, MULTIPLICATION };

    int64_t encounterInstanceId = 0;
    int turnIndex = 0;
    int64_t participantId = 0;
    int64_t heroId = 0;
    ContributionType contributionType = ContributionType::HERO;
    /// The source's id, such as a skill's.
    std::string contributionId;
    MathType mathType = MathType::ADDITION;
    float value = 0;
    /// Of the hero that contributes.
    std::optional<int> heroType;
    std::optional<int> heroRank;
    std::optional<int> heroTier;
    std::optional<int> heroSourceType;

    static void Describe(Fields<EncounterTurnContribution>& fields);
};

} // namespace Pellory

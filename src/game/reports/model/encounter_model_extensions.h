#pragma once

#include "game/common/records/reward_model_utility.h"
#include "game/reports/model/encounter_report.h"

#include <functional>

namespace Pellory {

struct Skill;

/// The running totals of an encounter up to one turn. Health may fall below 0.
struct EncounterReportSummary {
    using ByHero = Dictionary<int64_t, int>;
    using BySide = Dictionary<EncounterParticipantSide, int64_t>;

    ByHero heroStartingHealth;
    ByHero heroMaxHealth;
    ByHero heroStatContribution;
    /// Then by the index of each turn in which the hero took part.
    Dictionary<int64_t, Dictionary<int, int>> heroHealthAfterTurnByHeroId;
    BySide totalStatContributionBySide;
    BySide totalDamageTakenByMainParticipantsBySide;
    /// These two are of the last turn alone, and empty without one.
    BySide currentStatContributionBySide;
    BySide currentDamageTakenByMainParticipantsBySide;
    ByHero currentHeroHealths;

    int TotalStatContribution() const;
};

class EncounterParticipantExtensions {
public:
    static ParticipantKey GetParticipantKey(const EncounterParticipant& participant) {
        return {participant.ownerType, participant.ownerId};
    }
    static std::string GetDisplayName(const EncounterParticipant& participant);
};

/// Both log an error for a participant that neither acted nor was the target.
class EncounterTurnExtensions {
public:
    static int GetParticipantAttackRating(const EncounterTurn& turn, int64_t participantId);
    static std::string GetParticipantStat(const EncounterTurn& turn, int64_t participantId);
};

/// What follows from a battle report, from the player's side. What a report names but does not hold is passed over.
class EncounterModelExtensions {
public:
    using Side = EncounterParticipantSide;
    using Participants = Dictionary<ParticipantKey, Ref<EncounterParticipant>>;
    using SkillPredicate = std::function<bool(const Skill&)>;

    struct Sides {
        Side yours;
        Side theirs;
    };

    static Sides GetYoursAndTheirsSides(const EncounterReport& report);
    static bool AmIAttacking(const EncounterReport& report);
    static bool IsPlayerVictorious(const EncounterReport& report) {
        return AmIAttacking(report) == report.attackerVictory;
    }
    static bool AmIMainAttacker(const EncounterReport& report);
    static bool AmIMainDefender(const EncounterReport& report);
    static bool IsThereADefensiveHero(const EncounterReport& report);

    static bool IsPveEncounter(const EncounterReport& report) {
        return report.defenderType == EncounterParticipantType::PVE;
    }
    static bool IsAdversarial(const EncounterReport& report) {
        return report.conflictType == ConflictType::ADVERSARIAL;
    }
    static bool IsInterrupted(const EncounterReport& report) {
        return EncounterReport::INTERRUPTED_RESULTS.Contains(report.result);
    }

    /// Of several with one owner, the last.
    static Participants GetEncounterParticipantsByOwnerKey(const EncounterReport& report);
    /// Holds both sides.
    static Dictionary<Side, Participants> GetParticipantsBySide(const EncounterReport& report);
    static Dictionary<int64_t, Ref<EncounterHero>> GetEncounterHeroes(const EncounterReport& report);
    /// The first hero of whoever stood for that side in the turn, or null. Both throw for a turn that never was.
    static Ref<EncounterHero> GetMainHeroBySide(const EncounterReport& report, int turnIndex, Side side);
    static std::string GetStatBySide(const EncounterReport& report, int turnIndex, Side side);

    /// In the order of `GetSortKey`, which puts a type that nothing can show last.
    static std::vector<Ref<EncounterLoot>> GetUserEncounterLoots(const EncounterReport& report, int userId);
    static RewardSortKey GetSortKey(const EncounterLoot& loot);
    /// The reward tier that a collaboration reached, or 0.
    static int GetHighestTierAwarded(const EncounterReport& report);

    static EncounterReport::Contributions GetContributionsForParticipant(const EncounterReport& report, int turnIndex,
                                                                         int64_t participantId);
    static Ref<EncounterTurnContribution> GetContributionOfTypeForHero(const EncounterReport& report, int turnIndex,
                                                                       int64_t participantId, const EncounterHero& hero,
                                                                       ContributionType type);
    static int GetContributionAmountOfTypeForHero(const EncounterReport& report, int turnIndex, int64_t participantId,
                                                  const EncounterHero& hero, int baseStatValue, ContributionType type);
    /// Up to and with the turn of that index; by default the last.
    static EncounterReportSummary GetEncounterReportSummary(const EncounterReport& report,
                                                            std::optional<int> roundNumber = {});

    /// These two fill `context` through `EncounterUtility`, and return it. Either hero may be null.
    static ValueDictionary GetEncounterContext(const EncounterReport& report, const ValueDictionary& context,
                                               Side actingSide, Side targetSide, int interiorId);
    static ValueDictionary UpdateContextWithHeroes(const EncounterReport& report, const ValueDictionary& context,
                                                   const Ref<EncounterHero>& actingHero,
                                                   const Ref<EncounterHero>& targetHero, bool isMainParticipant);
    static std::optional<std::string> GetAttributeGroupForStat(const EncounterReport& report,
                                                               const std::string& statUsed,
                                                               const EncounterHero& actingHero);
    /// Whether a skill acted for the hero in that turn. Unset without a hero.
    static SkillPredicate GetSkillsUsedPredicate(const EncounterReport& report, const std::string& statUsed,
                                                 int turnIndex, const Ref<EncounterHero>& actingHero,
                                                 const ValueDictionary& actingHeroContext,
                                                 const ValueDictionary& targetHeroContext);
};

} // namespace Pellory

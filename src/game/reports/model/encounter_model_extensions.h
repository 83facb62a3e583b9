#pragma once

#include "game/common/records/reward_model_utility.h"
#include "game/reports/model/encounter_report.h"

#include <functional>

namespace Pellory {

struct Skill;

/// The totals of an encounter up to a certain turn. Health may be below 0.
struct EncounterReportSummary {
    using ByHero = Dictionary<int64_t, int>;
    using BySide = Dictionary<EncounterParticipantSide, int64_t>;

    ByHero heroStartingHealth;
    ByHero heroMaxHealth;
    ByHero heroStatContribution;
    /// Maps each hero's id to their health after each turn in which they took part. The inner keys are the indexes of
    /// the turns.
    Dictionary<int64_t, Dictionary<int, int>> heroHealthAfterTurnByHeroId;
    BySide totalStatContributionBySide;
    BySide totalDamageTakenByMainParticipantsBySide;
    /// This and the next member contain only the values of the last turn. They are empty if there was no turn.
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

/// Returns the contribution of one participant to a turn. If the participant neither acted in the turn nor was its
/// target, both functions log an error and return 0 or an empty text.
class EncounterTurnExtensions {
public:
    static int GetParticipantAttackRating(const EncounterTurn& turn, int64_t participantId);
    static std::string GetParticipantStat(const EncounterTurn& turn, int64_t participantId);
};

/// Values derived from a battle report, as the logged-in player sees it. If the report lacks the record of a hero or a
/// participant, they are ignored.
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

    /// Maps the owners of the participants to the participants. If several participants have the same owner, only the
    /// last one is included.
    static Participants GetEncounterParticipantsByOwnerKey(const EncounterReport& report);
    /// Returns the participants of each side. The result contains both sides, even if one has no participants.
    static Dictionary<Side, Participants> GetParticipantsBySide(const EncounterReport& report);
    static Dictionary<int64_t, Ref<EncounterHero>> GetEncounterHeroes(const EncounterReport& report);
    /// Returns the first hero of the participant who is on `side` in this turn, or null if there is none. This and the
    /// next function throw if there is no turn with this index.
    static Ref<EncounterHero> GetMainHeroBySide(const EncounterReport& report, int turnIndex, Side side);
    static std::string GetStatBySide(const EncounterReport& report, int turnIndex, Side side);

    /// Returns what the player with this id has gained and lost, sorted by `GetSortKey`. Reward types that the client
    /// can't show come last.
    static std::vector<Ref<EncounterLoot>> GetUserEncounterLoots(const EncounterReport& report, int userId);
    static RewardSortKey GetSortKey(const EncounterLoot& loot);
    /// Returns the reward tier that the players have reached with a rival, or 0.
    static int GetHighestTierAwarded(const EncounterReport& report);

    static EncounterReport::Contributions GetContributionsForParticipant(const EncounterReport& report, int turnIndex,
                                                                         int64_t participantId);
    static Ref<EncounterTurnContribution> GetContributionOfTypeForHero(const EncounterReport& report, int turnIndex,
                                                                       int64_t participantId, const EncounterHero& hero,
                                                                       ContributionType type);
    static int GetContributionAmountOfTypeForHero(const EncounterReport& report, int turnIndex, int64_t participantId,
                                                  const EncounterHero& hero, int baseStatValue, ContributionType type);
    /// Returns the heroes' health, and the totals of influence and damage, after the turn with the index `roundNumber`.
    /// By default, this is the last turn.
    static EncounterReportSummary GetEncounterReportSummary(const EncounterReport& report,
                                                            std::optional<int> roundNumber = {});

    /// This and the next function add facts about the encounter to `contextToFill`, so that attributes can be looked up
    /// for this encounter. They return the same dictionary. The heroes may be null.
    static DictionaryRef GetEncounterContext(const EncounterReport& report, const DictionaryRef& contextToFill,
                                             Side actingSide, Side targetSide, int interiorId);
    static DictionaryRef UpdateContextWithHeroes(const EncounterReport& report, const DictionaryRef& contextToFill,
                                                 const Ref<EncounterHero>& actingHero,
                                                 const Ref<EncounterHero>& targetHero, bool isActingParticipantMain);
    static std::optional<std::string> GetAttributeGroupForStat(const EncounterReport& report,
                                                               const std::string& statUsed,
                                                               const EncounterHero& actingHero);
    /// Returns a function that receives a skill, and says whether the skill has increased the attack rating of
    /// `actingHero` in this turn. `statUsed` is the stat that the hero used in this turn. The function is empty if
    /// `actingHero` is null.
    static SkillPredicate GetSkillsUsedPredicate(const EncounterReport& report, const std::string& statUsed,
                                                 int turnIndex, const Ref<EncounterHero>& actingHero,
                                                 const DictionaryRef& actingHeroContext,
                                                 const DictionaryRef& targetHeroContext);
};

} // namespace Pellory

#pragma once

#include "game/reports/model/encounter_model_extensions.h"

namespace Pellory {

/// What one hero did and suffered in the turns that were filled in.
struct HeroDisplayData {
    /// Never below 0.
    int encounterHeroCurrentHealth = 0;
    int64_t damageTaken = 0;
    float healthRatioAfter = 0;
    float healthRatioBefore = 0;
    /// Up to the summary's last turn, whichever were filled in.
    float totalInfluence = 0;
    float baseInfluence = 0;
    int64_t criticalHitBonus = 0;
    int64_t allyBonus = 0;
    int64_t otherBonuses = 0;
};

struct SideDisplayData {
    void AddHeroData(const HeroDisplayData& hero);

    float totalInfluenceCumulative = 0;
    float baseInfluenceCumulative = 0;
    int64_t criticalHitBonusCumulative = 0;
    int64_t allyBonusCumulative = 0;
    int64_t otherBonusCumulative = 0;
};

/// How the screens about reports word and compute what they share.
class EncounterReportUIUtility {
public:
    using Side = EncounterParticipantSide;
    using Heroes = Dictionary<int64_t, Ref<EncounterHero>>;
    using HeroDisplays = Dictionary<int64_t, HeroDisplayData>;

    static constexpr const char* DEFAULT_GATHERING_ACTIVITY = "Collection";
    static constexpr const char* DEFAULT_COLLABORATIVE_ACTIVITY = "Collaboration";
    static constexpr const char* DEFAULT_ADVERSARIAL_ACTIVITY = "Drama";
    static constexpr const char* DEFAULT_ADVERSARIAL_GROUP_ACTIVITY = "Crew drama";
    static constexpr const char* DEFAULT_DUMPING_ACTIVITY = "Contribution";
    static constexpr const char* WIN_RESULT = "was a success!";
    static constexpr const char* LOSS_RESULT = "was a fail!";
    static constexpr const char* INTERRUPT_RESULT = "did not go through!";

    static std::string GetDefaultEncounterActivity(const EncounterReport& report);
    /// In the words of the target's definition, if it has any.
    static std::string GetActivity(const EncounterReport& report);
    static std::string GetDefaultEncounterResult(const EncounterReport& report);
    static std::string GetResultBasedOnSuccess(bool success);
    /// "Drama was a success!"
    static std::string GetEncounterResultSummaryCaption(const EncounterReport& report);
    static std::string GetSummaryCaption(const std::string& activity, const std::string& result);

    // A target without reward tiers gives 0 for these three.

    static float GetMaxRewardTierForCollaborativePve(std::optional<int> collabPveId);
    static int GetHighestCollaborativePveRewardTierForScore(std::optional<int> collabPveId, double score);
    /// How far along all tiers the score has come: 0 to 1.
    static float GetCollaborativeEncounterWinRatio(int highestTierAwarded, double totalStatContribution,
                                                   std::optional<int> collabPveId);
    /// What a collaboration has earned, and which score each tier takes.
    static void PopulateCollaborativeMeter(const ValueDictionary& data, int highestTierAwarded,
                                           double totalStatContribution, std::optional<int> collabPveId);
    /// The player's share of what both sides put in. 0 when nobody did anything.
    static float GetAdversarialWinRatio(int64_t mine, int64_t theirs);

    /// As they entered the encounter, for those who take part in no turn.
    static HeroDisplays GetHeroDisplayDataAtStart(const Heroes& heroes);
    /// Adds one turn to `heroDisplays`. Without a side, of everybody.
    static void FillHeroDisplayDataForTurn(const EncounterReport& report, const Heroes& heroesByHeroId, int turnIndex,
                                           HeroDisplays& heroDisplays, const EncounterReportSummary& summary,
                                           std::optional<Side> sideFilter = {});
    /// An entry of a list of participants.
    static ValueDictionary GetDataForHero(const EncounterParticipant& participant, const Ref<EncounterHero>& hero,
                                          const HeroDisplayData& heroDisplay, bool isYourSide,
                                          const SideDisplayData& sideDisplay);
    static void PopulateBonus(const ValueDictionary& parentData, std::string_view key, float bonus,
                              float cumulativeBonus);

    /// Whoever the report names as that side's, or null.
    static Ref<EncounterParticipant> GetMainParticipant(const EncounterReport& report, Side side);
    /// Their first, or null.
    static Ref<EncounterHero> GetMainHero(const Ref<EncounterParticipant>& participant);
    static std::string FormatShort(int64_t influence);
    /// When it was by the device's clock and in its time zone. Empty for a report without a time.
    static std::string FormatTime(std::optional<int64_t> serverTimestamp);
};

} // namespace Pellory

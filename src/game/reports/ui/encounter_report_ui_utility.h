#pragma once

#include "game/reports/model/encounter_model_extensions.h"

namespace Pellory {

/// The contribution and the losses of one hero in the turns that were passed to `FillHeroDisplayDataForTurn`.
struct HeroDisplayData {
    /// Never below 0.
    int encounterHeroCurrentHealth = 0;
    int64_t damageTaken = 0;
    float healthRatioAfter = 0;
    float healthRatioBefore = 0;
    /// The sum of the hero's influence in all turns of the `EncounterReportSummary`. Some of these turns may not have
    /// been passed to `FillHeroDisplayDataForTurn`.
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

/// Texts and calculations that several screens about reports use.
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
    /// Returns the name of the encounter's activity, such as "Drama". If the rival's row in the table `pves` contains
    /// another name, returns that name.
    static std::string GetActivity(const EncounterReport& report);
    static std::string GetDefaultEncounterResult(const EncounterReport& report);
    static std::string GetResultBasedOnSuccess(bool success);
    /// Returns a sentence such as "Drama was a success!".
    static std::string GetEncounterResultSummaryCaption(const EncounterReport& report);
    static std::string GetSummaryCaption(const std::string& activity, const std::string& result);

    // The next three functions return 0 if the rival has no reward tiers.

    static float GetMaxRewardTierForCollaborativePve(std::optional<int> collabPveId);
    static int GetHighestCollaborativePveRewardTierForScore(std::optional<int> collabPveId, double score);
    /// Returns the progress of the score through all reward tiers, from 0 to 1.
    static float GetCollaborativeEncounterWinRatio(int highestTierAwarded, double score,
                                                   std::optional<int> collabPveId);
    /// Fills `data` for the meter of a collaboration: with the reached reward tier, the progress, and the score that
    /// each tier requires.
    static void PopulateCollaborativeMeter(const DictionaryRef& data, int highestTierAwarded, double score,
                                           std::optional<int> collabPveId);
    /// Returns which share of the influence of both sides belongs to the player's side, from 0 to 1. Returns 0 if
    /// neither side has any influence.
    static float GetAdversarialWinRatio(int64_t mine, int64_t theirs);

    /// Returns the heroes' health at the start of the encounter. Heroes who take part in no turn are shown with these
    /// values.
    static HeroDisplays GetHeroDisplayDataAtStart(const Heroes& heroes);
    /// Adds what the heroes have done in one turn to `heroDisplays`. If `sideFilter` is set, only the heroes of that
    /// side are added.
    static void FillHeroDisplayDataForTurn(const EncounterReport& report, const Heroes& heroesByHeroId, int turnIndex,
                                           HeroDisplays& heroDisplays, const EncounterReportSummary& summary,
                                           std::optional<Side> sideFilter = {});
    /// Returns the widget data of one hero in a list of participants.
    static DictionaryRef GetDataForHero(const EncounterParticipant& participant, const Ref<EncounterHero>& hero,
                                        const HeroDisplayData& heroDisplay, bool isYourSide,
                                        const SideDisplayData& sideDisplay);
    static void PopulateBonus(const DictionaryRef& parentData, std::string_view key, float bonus,
                              float totalBonusOfSide);

    /// Returns the participant whom the report names as the attacker or the defender. Null if the report lacks their
    /// record.
    static Ref<EncounterParticipant> GetMainParticipant(const EncounterReport& report, Side side);
    /// Returns the participant's first hero, or null.
    static Ref<EncounterHero> GetMainHero(const Ref<EncounterParticipant>& participant);
    static std::string FormatShort(int64_t influence);
    /// Converts the server's time to the device's clock and time zone. Returns an empty text if there is no time.
    static std::string FormatTime(std::optional<int64_t> serverTimestamp);
};

} // namespace Pellory

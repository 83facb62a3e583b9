/*
 * Turns an encounter report into the texts, ratios and widget dictionaries that report screens
 * show. For a list of heroes, the displays start with `GetHeroDisplayDataAtStart`,
 * `FillHeroDisplayDataForTurn` adds one turn per call, `SideDisplayData` sums up the heroes of a
 * side, and `GetDataForHero` sets each hero against those sums. The order matters: add all turns
 * first, then sum up the side, then build the widgets. The functions keep nothing between calls,
 * because the running sums live in objects that the caller owns.
 */
#include "game/reports/ui/encounter_report_ui_utility.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {
namespace {

using Facts = EncounterModelExtensions;
using RewardTiers = Dictionary<int, Ref<WorldPveRewardTier>>;

// A health ratio below this counts as no health, and a side's total below this is not used as a
// divisor. A hero with 1 health of 20000 has the ratio 0.00005 and is thus shown as stressed out.
constexpr float almostZero = 0.0001F;

// An empty id must not be dereferenced, so it gives null. Callers have to check the result.
Ref<WorldPve> FindPve(std::optional<int> id) {
    return id ? TechTreeStore::Tables().pves[*id] : nullptr;
}

// Returns by value, because `pve` is a local reference and the fallback a temporary. The empty
// fallback lets callers loop over the tiers without a check for null.
RewardTiers RewardTiersOf(std::optional<int> pveId) {
    const Ref<WorldPve> pve = FindPve(pveId);
    return pve ? pve->pveRewardTiers : RewardTiers();
}

// A maximum below 1 gives 0 instead of a division by zero. The result isn't clamped: 50 of 200
// gives 0.25, but -20 of 200 gives -0.1, so callers clamp the health first where a negative ratio
// would be wrong.
float HealthRatio(int64_t health, const EncounterHero& hero) {
    return hero.HeroMaxHealth() < 1 ? 0 : static_cast<float>(health) / static_cast<float>(hero.HeroMaxHealth());
}

/// Returns the part of `rating` that the bonus has added. The subtraction wraps, so that absurd numbers in a report
/// can't cause an overflow.
int PartAddedBy(const Ref<EncounterTurnContribution>& bonus, int rating) {
    if (!bonus)
        return 0;
    // Other bonuses are absolute amounts, so 12.7 counts as 12. For a multiplication by 0.25, a
    // rating of 126 gives 126 / 1.25 = 100.8, rounded up to 101, so the bonus added 25. This fits:
    // a quarter of 101 is 25.25, rounded down to 25.
    if (bonus->mathType != EncounterTurnContribution::MathType::MULTIPLICATION)
        return FloorToInt(bonus->value);
    // The quotient is the rating without the bonus. It is rounded up, because the server has rounded the bonus down.
    return WrappingSubtract(rating, CeilToInt(static_cast<float>(rating) / (1 + bonus->value)));
}

/// Adds the hero's influence and loss of health in this turn to `display`. The influence is what the report calls
/// attack rating.
void AddTurn(HeroDisplayData& display, const EncounterReport& report, int turnIndex, int64_t participantId,
             const EncounterHero& hero, const EncounterTurnHero& turnHero) {
    // The result can be null if the hero has no such contribution in this turn. `PartAddedBy` and
    // the check of `ally` below handle that.
    const auto findContribution = [&](ContributionType type) {
        return Facts::GetContributionOfTypeForHero(report, turnIndex, participantId, hero, type);
    };
    // The bonuses are peeled off from the outside: the critical hit from the full rating, then the
    // hero's bonus from what remains. Swapping the steps would change both parts. With
    // multiplications of 0.5 and 0.25, a rating of 150 splits into 50 for the critical hit, 20 for
    // the hero and a base of 80.
    const int criticalHitBonus =
        PartAddedBy(findContribution(ContributionType::CRITICAL_HIT), turnHero.heroAttackRating);
    const int ratingWithHeroBonus = WrappingSubtract(turnHero.heroAttackRating, criticalHitBonus);
    const int heroBonus = PartAddedBy(findContribution(ContributionType::HERO), ratingWithHeroBonus);
    // Don't use `EncounterHeroExtensions::GetStat` for this: it can add the bonuses that the logged-in player's own
    // hero has now.
    const int baseRating = WrappingSubtract(ratingWithHeroBonus, heroBonus);
    // The hero's bonus includes the allies' bonus, which is shown separately. In the report, the allies' bonus is a
    // fraction of the base rating.
    const auto ally = findContribution(ContributionType::ALLY);
    // An ally value of 0.125 on a base rating of 80 gives 10. A missing or negative contribution
    // counts as 0.
    const int allyBonus = ally && ally->value > 0 ? RoundToInt(ally->value * static_cast<float>(baseRating)) : 0;

    // Widening to 64 bits before the subtraction rules out an overflow of `int`. A hero's bonus of
    // 20 with an allies' bonus of 10 leaves 10 here, so that the two parts aren't counted twice.
    display.otherBonuses += int64_t{heroBonus} - allyBonus;
    display.criticalHitBonus += criticalHitBonus;
    display.allyBonus += allyBonus;
    display.baseInfluence += static_cast<float>(baseRating);
    display.damageTaken += turnHero.heroHealthLoss;
}

} // namespace

// Call this once per hero, after the hero's last turn was added: it adds the values as they are
// now, and a second call would count the hero twice.
void SideDisplayData::AddHeroData(const HeroDisplayData& hero) {
    // This covers all turns of the summary, but the sums below cover only the turns that were
    // added. The parts therefore need not add up to the total.
    totalInfluenceCumulative += hero.totalInfluence;
    baseInfluenceCumulative += hero.baseInfluence;
    criticalHitBonusCumulative += hero.criticalHitBonus;
    allyBonusCumulative += hero.allyBonus;
    otherBonusCumulative += hero.otherBonuses;
}

std::string EncounterReportUIUtility::GetDefaultEncounterActivity(const EncounterReport& report) {
    // The conflict type is checked before the rally flag, so a collaborative rally still gets the
    // collaborative text.
    if (report.conflictType == ConflictType::COLLABORATIVE)
        return LocalizedString(DEFAULT_COLLABORATIVE_ACTIVITY);
    return LocalizedString(report.isRally ? DEFAULT_ADVERSARIAL_GROUP_ACTIVITY : DEFAULT_ADVERSARIAL_ACTIVITY);
}

std::string EncounterReportUIUtility::GetActivity(const EncounterReport& report) {
    // The defender's group id is used as a key of `pves` only in a PvE encounter. Otherwise the
    // default name applies, as it does for a row with an empty text.
    const Ref<WorldPve> pve = Facts::IsPveEncounter(report) ? FindPve(report.defenderGroupId) : nullptr;
    const std::string nameFromTables = pve ? pve->copy.Get("activity") : "";
    return nameFromTables.empty() ? GetDefaultEncounterActivity(report) : nameFromTables;
}

std::string EncounterReportUIUtility::GetDefaultEncounterResult(const EncounterReport& report) {
    // This check comes first, so an interrupted encounter is described neither as a win nor as a
    // loss.
    if (Facts::IsInterrupted(report))
        return LocalizedString(INTERRUPT_RESULT);
    return GetResultBasedOnSuccess(Facts::IsPlayerVictorious(report));
}

std::string EncounterReportUIUtility::GetResultBasedOnSuccess(bool success) {
    return LocalizedString(success ? WIN_RESULT : LOSS_RESULT);
}

std::string EncounterReportUIUtility::GetEncounterResultSummaryCaption(const EncounterReport& report) {
    return GetSummaryCaption(GetActivity(report), GetDefaultEncounterResult(report));
}

std::string EncounterReportUIUtility::GetSummaryCaption(const std::string& activity, const std::string& result) {
    return activity + " " + result;
}

float EncounterReportUIUtility::GetMaxRewardTierForCollaborativePve(std::optional<int> collabPveId) {
    int highest = 0;
    // The keys are compared, so the order of the entries doesn't matter.
    for (const auto& [number, tier] : RewardTiersOf(collabPveId))
        highest = std::max(highest, number);
    return static_cast<float>(highest);
}

int EncounterReportUIUtility::GetHighestCollaborativePveRewardTierForScore(std::optional<int> collabPveId,
                                                                           double score) {
    int highest = 0;
    for (const auto& [number, tier] : RewardTiersOf(collabPveId)) {
        // The bound is inclusive. If tiers 1 to 3 require 100, 250 and 500, both a score of 250
        // and one of 300 reach tier 2, and a score of 99 reaches none, which gives 0.
        if (static_cast<double>(tier->requiredScore) <= score)
            highest = std::max(highest, number);
    }
    return highest;
}

/// Returns the filled share of the meter of reward tiers, on which all tiers have the same length.
float EncounterReportUIUtility::GetCollaborativeEncounterWinRatio(int highestTierAwarded, double score,
                                                                  std::optional<int> collabPveId) {
    // The formula relies on tiers that are numbered from 1 without gaps, as it adds a tier's
    // number to a fraction and divides by the count. The result isn't clamped, so the tier passed
    // in must match the score.
    const RewardTiers tiers = RewardTiersOf(collabPveId);
    // Without this, the count of 0 would become the divisor below.
    if (tiers.IsEmpty())
        return 0;
    const auto requiredScoreOf = [&](int number, double fallback) {
        const Ref<WorldPveRewardTier> tier = tiers.Get(number);
        return tier ? static_cast<double>(tier->requiredScore) : fallback;
    };
    // There is normally no tier 0, so the way to tier 1 starts at a score of 0.
    const double reachedScore = requiredScoreOf(highestTierAwarded, /*fallback=*/0);
    // Above the highest tier there is no next one. The fallback makes both scores equal, which
    // leaves the progress at 0 and the meter full: (0 + 3) / 3 = 1 for three tiers.
    const double nextScore = requiredScoreOf(highestTierAwarded + 1, /*fallback=*/reachedScore);
    const double progressToNextTier =
        nextScore > reachedScore ? (score - reachedScore) / (nextScore - reachedScore) : 0;
    // With required scores of 100, 250 and 500, a score of 300 is 50 of 250 points into the third
    // tier. That gives (0.2 + 2) / 3, or about 0.73.
    return static_cast<float>((progressToNextTier + highestTierAwarded) / tiers.Count());
}

void EncounterReportUIUtility::PopulateCollaborativeMeter(const DictionaryRef& data, int highestTierAwarded,
                                                          double score, std::optional<int> collabPveId) {
    // Each tier gets a key of its own: tier 2 with a required score of 250 fills
    // `tier_reward_condition_2` with "250+".
    for (const auto& [number, tier] : RewardTiersOf(collabPveId))
        data[Format("tier_reward_condition_{0}", number)] = Format("{0}+", tier->requiredScore);
    data["reward_tier"] = highestTierAwarded;
    data["max_reward_tier"] = GetMaxRewardTierForCollaborativePve(collabPveId);
    const float filledShareOfMeter = GetCollaborativeEncounterWinRatio(highestTierAwarded, score, collabPveId);
    data["collab_reward_meter"] = filledShareOfMeter;
}

float EncounterReportUIUtility::GetAdversarialWinRatio(int64_t mine, int64_t theirs) {
    const int64_t total = mine + theirs;
    // Testing the sum is enough to avoid a division by zero. 300 against 100 gives 0.75.
    return total < 1 ? 0 : static_cast<float>(mine) / static_cast<float>(total);
}

auto EncounterReportUIUtility::GetHeroDisplayDataAtStart(const Heroes& heroes) -> HeroDisplays {
    HeroDisplays displays;
    for (const auto& [id, hero] : heroes) {
        // The report's health can be negative, but the display must not be.
        const int health = std::max(hero->heroHealth, 0);
        const float ratio = HealthRatio(health, *hero);
        // No turn has been added yet, so both ratios are the same, and the influence and bonuses
        // keep their default of 0.
        displays.Set(id, {.encounterHeroCurrentHealth = health, .healthRatioAfter = ratio, .healthRatioBefore = ratio});
    }
    return displays;
}

void EncounterReportUIUtility::FillHeroDisplayDataForTurn(const EncounterReport& report, const Heroes& heroesByHeroId,
                                                          int turnIndex, HeroDisplays& heroDisplays,
                                                          const EncounterReportSummary& summary,
                                                          std::optional<Side> sideFilter) {
    for (const auto& [participantId, turnHeroes] : report.encounterTurnHeroes.Get(turnIndex)) {
        const Ref<EncounterParticipant> participant = report.encounterParticipants.Get(participantId);
        // Heroes whose participant has no record are skipped even without a filter, since their
        // side is unknown.
        if (!participant || (sideFilter && participant->side != *sideFilter))
            continue;
        for (const Ref<EncounterTurnHero>& turnHero : turnHeroes) {
            const Ref<EncounterHero> hero = heroesByHeroId.Get(turnHero->heroId);
            if (!hero)
                continue;
            // This is a reference, so the sums go on from the values that earlier calls left.
            HeroDisplayData& display = heroDisplays[turnHero->heroId];
            AddTurn(display, report, turnIndex, participantId, *hero, *turnHero);
            // The summary may include later turns than this one.
            const int healthAfterLastTurn = summary.currentHeroHealths.Get(turnHero->heroId);
            display.encounterHeroCurrentHealth = std::max(healthAfterLastTurn, 0);
            // The health is overwritten on each call rather than added up, because the summary
            // already holds the final value.
            display.healthRatioAfter = HealthRatio(display.encounterHeroCurrentHealth, *hero);
            // `damageTaken` adds up over the calls, so this is only correct once the summary's last turn was added.
            const int64_t healthBeforeFirstAddedTurn = healthAfterLastTurn + display.damageTaken;
            // Uses the unclamped health. A hero who ended at -10 after 60 damage started with 50,
            // whereas the clamped 0 would give 60.
            display.healthRatioBefore = HealthRatio(healthBeforeFirstAddedTurn, *hero);
            // Assigned, not added: the summary's value already spans its turns, and adding it
            // would count it again on each call.
            display.totalInfluence = static_cast<float>(summary.heroStatContribution.Get(turnHero->heroId));
        }
    }
}

DictionaryRef EncounterReportUIUtility::GetDataForHero(const EncounterParticipant& participant,
                                                       const Ref<EncounterHero>& hero,
                                                       const HeroDisplayData& heroDisplay, bool isYourSide,
                                                       const SideDisplayData& sideDisplay) {
    const DictionaryRef card;
    HeroWidgetDataFactory::PopulateEncounterHeroCardData(card, hero);
    // A hero is the player's own only if both the owner's type and id match, so an owner of
    // another type with an equal id isn't mistaken for the player. An ally's hero can be on the
    // player's side without being the player's own.
    const DictionaryRef data{{"player_name_text", participant.ownerName},
                             {"is_your_razeze", participant.ownerType == EncounterParticipantType::User &&
                                                    participant.ownerId == UserStore::Instance().UserId()},
                             {"is_your_side", isYourSide},
                             {"razeze_cube", card},
                             {"razeze_hp_progress_value_before_number", heroDisplay.healthRatioBefore},
                             {"razeze_hp_progress_value_current_number", heroDisplay.healthRatioAfter},
                             {"hp_amount", heroDisplay.encounterHeroCurrentHealth},
                             {"damage_taken", -heroDisplay.damageTaken}, // Shown as a loss, such as "-20".
                             {"is_stressed_out", heroDisplay.healthRatioAfter < almostZero}};
    const auto addBonus = [&](const char* key, int64_t bonus, int64_t totalBonusOfSide) {
        PopulateBonus(data, key, static_cast<float>(bonus), static_cast<float>(totalBonusOfSide));
    };
    // Each part is compared with the same part of the side's sums, not with the side's total
    // influence. A hero can thus have a large share of the critical hits and a small one of the
    // base influence.
    PopulateBonus(data, "influence", heroDisplay.baseInfluence, sideDisplay.baseInfluenceCumulative);
    addBonus("bonus", heroDisplay.otherBonuses, sideDisplay.otherBonusCumulative);
    addBonus("critical_hit", heroDisplay.criticalHitBonus, sideDisplay.criticalHitBonusCumulative);
    addBonus("ally", heroDisplay.allyBonus, sideDisplay.allyBonusCumulative);
    return data;
}

void EncounterReportUIUtility::PopulateBonus(const DictionaryRef& parentData, std::string_view key, float bonus,
                                             float totalBonusOfSide) {
    // A total of 0 or less gives a share of 0. A bonus of 50 in a total of 200 gives 0.25, used
    // both for the percentage and for the bar.
    const float shareOfSide = totalBonusOfSide < almostZero ? 0 : bonus / totalBonusOfSide;
    parentData[key] = DictionaryRef{
        {"number_text", LocalizationUtility::FormatDouble(bonus, /*shortenDecimal=*/true, /*shortenToKilo=*/true)},
        {"percentage_text",
         LocalizationUtility::FormatPercentage(shareOfSide, /*minDecimalDigits=*/0, /*maxDecimalDigits=*/0)},
        {"progress", shareOfSide}};
}

Ref<EncounterParticipant> EncounterReportUIUtility::GetMainParticipant(const EncounterReport& report, Side side) {
    // Looks for the owner's key rather than the side, because several participants can share a
    // side.
    return Facts::GetEncounterParticipantsByOwnerKey(report).Get(side == Side::Attacking ? report.AttackerKey()
                                                                                         : report.DefenderKey());
}

Ref<EncounterHero> EncounterReportUIUtility::GetMainHero(const Ref<EncounterParticipant>& participant) {
    // Accepts null, so the result of `GetMainParticipant` can be passed on unchecked. "First"
    // means first in the dictionary's order.
    return participant && !participant->encounterHeroes.IsEmpty() ? participant->encounterHeroes.begin()->value
                                                                  : nullptr;
}

std::string EncounterReportUIUtility::FormatShort(int64_t influence) {
    return LocalizationUtility::FormatDecimal(influence, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

std::string EncounterReportUIUtility::FormatTime(std::optional<int64_t> serverTimestamp) {
    return serverTimestamp ? LocalizationUtility::TimestampToLocalTime(
                                 TimeSyncStore::Instance().ServerToClientTimestamp(*serverTimestamp))
                           : "";
}

} // namespace Pellory

/*
 * Fills the data of a view that steps through an encounter round by round, with your side and
 * theirs next to each other. The arguments supply the report, the starting round and the interior,
 * and populating then sends that round to UpdateWithRound, which the previous and next buttons use
 * too. It stores the index, takes one summary for the round and gives it to the helpers, which
 * build a dictionary for each side and write the meter into widgetData. The callbacks share the
 * report and the stored index, so what they open belongs to the round on display.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_service.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/heroes/ui/hero_stats_display_setting.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/reports/model/encounter_hero_extensions.h"
#include "game/reports/model/encounter_model_extensions.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/round_performance_dialog_populator.h"
#include "game/reports/ui/round_skills.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows one round of an encounter at a time: what each side has contributed, and how much health it has lost.
class EncounterReportRoundBreakdownPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<EncounterReportRoundBreakdownPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using Side = EncounterParticipantSide;

    /// Shows the round with this index. Does nothing if there is no such round.
    void UpdateWithRound(int number);
    // Writes straight into widgetData, whereas the per-side helpers below fill a separate
    // dictionary for each side.
    void PopulateMeter(const EncounterReportSummary& summary);
    DictionaryRef PopulateEncounterHeroSummary(Side side, Side otherSide, const EncounterReportSummary& summary) const;
    // The dictionary is a shared handle, so entries written here reach the caller's data although
    // the parameter is const.
    void PopulateMainHero(const DictionaryRef& data, Side side, const Ref<EncounterHero>& hero,
                          const EncounterReportSummary& summary) const;
    void PopulateContributions(const DictionaryRef& data, Side side, const Ref<EncounterHero>& hero,
                               const Ref<EncounterHero>& opponent, const EncounterReportSummary& summary) const;

    void PresentPerformance(bool isYourSide);

    Ref<HeroStatsDisplaySetting> heroStatsDisplaySetting;
    // The callbacks present these views, except influenceReferenceView, which is handed to the
    // view as parameters for its own button.
    ViewLayerPair bonusBreakdownView;
    ViewLayerPair influenceReferenceView;
    ViewLayerPair roundPerformanceDialogView;
    ViewLayerPair abilityDetailView;

    // Set by RuntimeSetup. The other methods dereference it without a check, so a report must be
    // there before populating starts.
    Ref<EncounterReport> encounterReport;
    /// The index of the shown round. The first round is 0.
    int roundNumber = 0;
    // Not used for anything shown here directly; it is passed on to RoundSkills and to the
    // performance dialog.
    int interiorId = -1;
};

using Facts = EncounterModelExtensions;
using ReportUI = EncounterReportUIUtility;

} // namespace

void EncounterReportRoundBreakdownPopulator::RuntimeInitialize() {
    // These are the arguments with which the view's info button calls "present_view".
    widgetData["on_info"] = ViewLayerPairExtension::ToViewParams(influenceReferenceView);
    // Neither button checks for the ends. In the first round this asks for index -1, which
    // UpdateWithRound ignores, so the view stays as it is.
    AddCallback("on_previous_clicked", [this] { UpdateWithRound(roundNumber - 1); });
    AddCallback("on_next_clicked", [this] { UpdateWithRound(roundNumber + 1); });
    AddCallback("on_your_performance_clicked", [this] { PresentPerformance(/*isYourSide=*/true); });
    AddCallback("on_their_performance_clicked", [this] { PresentPerformance(/*isYourSide=*/false); });
    AddCallback("on_bonus_info", [this](const ListRef& args) {
        // The first three arguments are the bonuses in "bonus_info_params".
        ViewManager::Instance().PresentView(bonusBreakdownView, {args.Get(0), args.Get(1), args.Get(2)});
    });
    // The view's arguments go on unchanged, and only the address of the configured view is used.
    AddCallback("on_ability_detail", [this](const ListRef& args) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(args, *GetViewController(), abilityDetailView.viewAddress);
    });
}

// The order is fixed: report, zero-based round index, interior. Whoever presents this view has to
// pass them in the same order.
void EncounterReportRoundBreakdownPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, encounterReport, roundNumber, interiorId);
}

// The starting index goes through the same range check as the buttons, so a report without turns
// fills in no round data.
void EncounterReportRoundBreakdownPopulator::StartRuntimePopulating() {
    UpdateWithRound(roundNumber);
}

void EncounterReportRoundBreakdownPopulator::UpdateWithRound(int number) {
    const int count = static_cast<int>(encounterReport->encounterTurns.size());
    // With 3 turns, 0 to 2 are accepted, while -1 and 3 are ignored. Returning before roundNumber
    // is assigned keeps the stored index in step with what is shown.
    if (number < 0 || number >= count)
        return;
    // Has to come before the helpers are called, because they read the member and don't get the
    // index as a parameter.
    roundNumber = number;
    const auto [yourSide, theirSide] = Facts::GetYoursAndTheirsSides(*encounterReport);
    // Players see rounds counted from 1: with 3 turns, index 2 is shown as 3 of 3 and is the last
    // round.
    widgetData["round_number_count"] = roundNumber + 1;
    widgetData["is_last_round"] = roundNumber == count - 1;
    widgetData["total_round_number_count"] = count;
    widgetData["enable_value_drama"] = Facts::IsAdversarial(*encounterReport);
    widgetData["is_rally_action"] = encounterReport->isRally;
    widgetData["is_rally_attacker"] = encounterReport->isRally && yourSide == Side::Attacking;
    // The action of a round is the stat that the acting hero uses in it, such as "wits".
    widgetData["action_name"] = encounterReport->encounterTurns[roundNumber]->actingHeroStat;

    const EncounterReportSummary summary = Facts::GetEncounterReportSummary(*encounterReport, roundNumber);
    widgetData["your_info"] = PopulateEncounterHeroSummary(yourSide, theirSide, summary);
    widgetData["their_info"] = PopulateEncounterHeroSummary(theirSide, yourSide, summary);
    PopulateMeter(summary);
    // Comes after every write above, so that the refresh covers the complete round.
    SetDirty();
}

// An adversarial encounter gets one ratio between the two sides and leaves here early. Otherwise
// both sides work towards a shared reward tier, and the combined values are written instead.
void EncounterReportRoundBreakdownPopulator::PopulateMeter(const EncounterReportSummary& summary) {
    const auto [yourSide, theirSide] = Facts::GetYoursAndTheirsSides(*encounterReport);
    const int64_t yourInfluence = summary.totalStatContributionBySide.At(yourSide);
    const int64_t theirInfluence = summary.totalStatContributionBySide.At(theirSide);
    if (Facts::IsAdversarial(*encounterReport)) {
        widgetData["drama_meter"] = ReportUI::GetAdversarialWinRatio(yourInfluence, theirInfluence);
        return;
    }
    const Ref<EncounterParticipant> partner = ReportUI::GetMainParticipant(*encounterReport, theirSide);
    // The `ownerTypeId` of a rival is their id in the table `pves`.
    const std::optional<int> pveId = partner ? partner->ownerTypeId : std::nullopt;
    // In a collaboration, the influence of both sides is added up.
    const auto totalInfluence = static_cast<double>(yourInfluence + theirInfluence);
    // The tier follows the running total, not the round alone. If the sides add 100 and 50 in the
    // first round, then 30 and 20 in the second, the second round is rated with 200 and shows 50
    // as its own influence.
    const int tier = ReportUI::GetHighestCollaborativePveRewardTierForScore(pveId, totalInfluence);
    widgetData["total_influence_combined_short"] = ReportUI::FormatShort(yourInfluence + theirInfluence);
    const auto& influenceInRound = summary.currentStatContributionBySide;
    widgetData["round_influence_combined"] = influenceInRound.At(yourSide) + influenceInRound.At(theirSide);
    ReportUI::PopulateCollaborativeMeter(widgetData, tier, totalInfluence, pveId);
}

DictionaryRef
EncounterReportRoundBreakdownPopulator::PopulateEncounterHeroSummary(Side side, Side otherSide,
                                                                     const EncounterReportSummary& summary) const {
    // The participant may be missing, and so may the hero. The avatar is then left out, or
    // PopulateMainHero writes a placeholder.
    const Ref<EncounterParticipant> participant = ReportUI::GetMainParticipant(*encounterReport, side);
    // The other side matters only for its main hero, which RoundSkills needs as the opponent.
    const Ref<EncounterHero> hero = ReportUI::GetMainHero(participant),
                             opponent =
                                 ReportUI::GetMainHero(ReportUI::GetMainParticipant(*encounterReport, otherSide));
    const std::string stat = Facts::GetStatBySide(*encounterReport, roundNumber, side);
    const auto influenceInRound = summary.currentStatContributionBySide.At(side);
    const auto influenceUntilRound = summary.totalStatContributionBySide.At(side);
    // A rally counts as having multiple contributions even if the side has a single participant.
    const DictionaryRef data{
        {"has_multiple_contributions",
         encounterReport->isRally || Facts::GetParticipantsBySide(*encounterReport).At(side).Count() > 1},
        {"stat_name_txt", LocalizedString(LocalizationService::CurrentCultureInfo().ToTitleCase(stat))},
        {"stat_icon_address", heroStatsDisplaySetting->GetStatIconAddress(stat)},
        {"round_influence", influenceInRound},
        {"total_influence_short", ReportUI::FormatShort(influenceUntilRound)},
        {"has_more_skills", false},
        {"more_skill_count_text", "2+"}}; // Never visible, because "skill_list" isn't shortened.
    if (participant)
        data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(participant->ownerAvatarId.value_or(0), participant);
    PopulateMainHero(data, side, hero, summary);
    PopulateContributions(data, side, hero, opponent, summary);
    return data;
}

void EncounterReportRoundBreakdownPopulator::PopulateMainHero(const DictionaryRef& data, Side side,
                                                              const Ref<EncounterHero>& hero,
                                                              const EncounterReportSummary& summary) const {
    // Only the name and the image are set in this case; the health entries are left out.
    if (!hero) {
        data["roomy_name_txt"] = LocalizedString("No home razeze");
        data["roomy_img"] = nullptr;
        return;
    }
    // This is the damage of all the participant's heroes together. But the main hero fights first, so the others are
    // only hurt when the main hero has no health left.
    const int64_t damageInRound = summary.currentDamageTakenByMainParticipantsBySide.At(side);
    const int healthAtStart = hero->heroHealth;
    // Deliberately not clamped yet. With 300 health at the start, 500 damage in total and 400 of
    // it in this round, this is -200, and adding the round's damage back gives the correct 200
    // from before it. Clamping first would give 400.
    const int64_t healthAfterRound = healthAtStart - summary.totalDamageTakenByMainParticipantsBySide.At(side);
    // Turns health into a share of the maximum. Negative health counts as 0, and a maximum below 1
    // gives 0 instead of a division by zero.
    const auto healthRatio = [&](int64_t health) {
        const int maxHealth = hero->HeroMaxHealth();
        return maxHealth < 1 ? 0 : static_cast<float>(std::max<int64_t>(health, 0)) / static_cast<float>(maxHealth);
    };
    data["roomy_img"] = EncounterHeroExtensions::GetDisplayedAsset(*hero);
    data["roomy_name_txt"] = EncounterHeroExtensions::GetName(*hero);
    // With 1000 health at the start, a maximum of 2000 and 700 damage so far, 200 of it in this
    // round, the bar goes from 0.25 to 0.15.
    data["progressbar_value_hp_amount_before_dmg"] = healthRatio(healthAfterRound + damageInRound);
    data["progressbar_value_hp_amount_after_dmg"] = healthRatio(healthAfterRound);
    data["number_hp_amount_after_dmg"] = static_cast<float>(std::max<int64_t>(healthAfterRound, 0));
    // The minus sign is added only when there is damage, so a round without any shows "0" and not
    // "-0".
    data["hp_dmg_amount"] = Format(damageInRound >= 1 ? "-{0}" : "{0}", damageInRound);
    // Exactly 0 health already counts as a knockout.
    data["enable_value_knockout"] = healthAfterRound <= 0;
}

void EncounterReportRoundBreakdownPopulator::PopulateContributions(const DictionaryRef& data, Side side,
                                                                   const Ref<EncounterHero>& mainHero,
                                                                   const Ref<EncounterHero>& opponent,
                                                                   const EncounterReportSummary& summary) const {
    const auto heroes = Facts::GetEncounterHeroes(*encounterReport);
    ReportUI::HeroDisplays displays;
    // Adds the displays of this side's heroes for this round. Their ids are looked up in heroes
    // below, so both must come from the same report.
    ReportUI::FillHeroDisplayDataForTurn(*encounterReport, heroes, roundNumber, displays, summary, side);
    const RoundSkills skills(*encounterReport, roundNumber, side, interiorId, mainHero, opponent);
    const ListRef knockedOutHeroes, skillIcons;
    SideDisplayData sideTotals;
    // A single pass sums up the influence of the heroes and collects the skill icons of all of
    // them in one list.
    for (const auto& [id, display] : displays) {
        const Ref<EncounterHero> hero = heroes.At(id);
        sideTotals.AddHeroData(display);
        skills.AddIcons(skillIcons, hero);
        // This is the health after this round. The local server never lets it fall below 0, so no hero is listed.
        if (summary.currentHeroHealths.Get(id) < 0)
            knockedOutHeroes.Add(
                DictionaryRef{{"knockout_razeze_thumbnail_address", EncounterHeroExtensions::GetAvatarAsset(*hero)}});
    }
    data["skill_list"] = skillIcons;
    data["knockout_razeze_list"] = knockedOutHeroes;
    data["stat_rating"] = sideTotals.baseInfluenceCumulative;
    data["round_total_bonus_amount"] = sideTotals.otherBonusCumulative;
    data["round_total_ally_amount"] = sideTotals.allyBonusCumulative;
    data["round_total_critical_hit_amount"] = sideTotals.criticalHitBonusCumulative;
    // The other bonus may be negative and still counts: -5 sets has_bonus and has_any_bonus, while
    // the ally and critical amounts have to be above 0.
    const bool hasBonus = sideTotals.otherBonusCumulative != 0, hasAlly = sideTotals.allyBonusCumulative > 0,
               hasCritical = sideTotals.criticalHitBonusCumulative > 0;
    data["has_bonus"] = hasBonus;
    data["has_ally"] = hasAlly;
    data["has_critical"] = hasCritical;
    data["has_any_bonus"] = hasBonus || hasAlly || hasCritical;
    // The order is other, ally, critical. The "on_bonus_info" callback passes these on by
    // position, so a change here has to match the breakdown view.
    data["bonus_info_params"] =
        ListRef{sideTotals.otherBonusCumulative, sideTotals.allyBonusCumulative, sideTotals.criticalHitBonusCumulative};
}

// The dialog gets the actual side as well as the flag, because your side can be the attacking or
// the defending one.
void EncounterReportRoundBreakdownPopulator::PresentPerformance(bool isYourSide) {
    const auto [yourSide, theirSide] = Facts::GetYoursAndTheirsSides(*encounterReport);
    ViewManager::Instance().PresentView(roundPerformanceDialogView,
                                        RoundPerformanceDialogPopulator::BuildArgs(encounterReport, roundNumber,
                                                                                   isYourSide ? yourSide : theirSide,
                                                                                   isYourSide, interiorId));
}

void EncounterReportRoundBreakdownPopulator::Describe(Fields<EncounterReportRoundBreakdownPopulator>& fields) {
    using Self = EncounterReportRoundBreakdownPopulator;
    // Binds the fields that are configured from outside. The report, the round index and the
    // interior are missing here because they come with the arguments.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("heroStats", &Self::heroStatsDisplaySetting)
        .Add("bonusBreakdown", &Self::bonusBreakdownView)
        .Add("influenceReference", &Self::influenceReferenceView)
        .Add("roundPerformance", &Self::roundPerformanceDialogView)
        .Add("abilityDetail", &Self::abilityDetailView);
}

// The class is in an unnamed namespace, so other source files can't name it and have to reach it
// through the type registry.
const Registration encounterReportRoundBreakdownPopulator([](TypeRegistry& types) {
    types.Add<EncounterReportRoundBreakdownPopulator>();
});

} // namespace Pellory

/*
 * Builds one entry for each hero of the chosen side in one round, with the hero's results, the
 * totals of the side and the icons of the skills. `RuntimeSetup` must run before
 * `StartRuntimePopulating`, which dereferences the report that it stores.
 */
#include "game/reports/ui/round_performance_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/round_skills.h"

namespace Pellory {
namespace {

using Facts = EncounterModelExtensions;
using ReportUI = EncounterReportUIUtility;

} // namespace

void RoundPerformanceDialogPopulator::RuntimeSetup(const ListRef& args) {
    // The order must match the list from `BuildArgs`.
    ReadArguments(args, encounterReport, turnIndex, side, isYourSide, interiorId);
}

void RoundPerformanceDialogPopulator::StartRuntimePopulating() {
    const EncounterReport& report = *encounterReport;
    const auto heroes = Facts::GetEncounterHeroes(report);
    ReportUI::HeroDisplays displays;
    ReportUI::FillHeroDisplayDataForTurn(report, heroes, turnIndex, displays,
                                         Facts::GetEncounterReportSummary(report, turnIndex), side);
    // Summed up before the second loop, because each entry needs the totals of the whole side.
    SideDisplayData sideTotals;
    for (const auto& [id, display] : displays)
        sideTotals.AddHeroData(display);

    const auto [yours, theirs] = Facts::GetYoursAndTheirsSides(report);
    const Ref<EncounterHero> mainHero = Facts::GetMainHeroBySide(report, turnIndex, side);
    // The opponent leads the side that isn't shown: theirs if `side` is the player's, otherwise
    // the player's own.
    const Ref<EncounterHero> opponent = Facts::GetMainHeroBySide(report, turnIndex, isYourSide ? theirs : yours);
    const RoundSkills skills(report, turnIndex, side, interiorId, mainHero, opponent);
    const ListRef entries;
    for (const auto& [id, display] : displays) {
        const Ref<EncounterHero> hero = heroes.At(id);
        const Ref<EncounterParticipant> participant = report.encounterParticipants.Get(hero->participantId);
        // A hero whose participant is missing gets no entry, but still counts in `sideTotals`.
        if (!participant)
            continue;
        const DictionaryRef entry = ReportUI::GetDataForHero(*participant, hero, display, isYourSide, sideTotals);
        const ListRef skillIcons;
        skills.AddIcons(skillIcons, hero);
        entry["skill_list"] = skillIcons;
        entries.Add(entry);
    }
    widgetData["participants_list"] = entries;
    SetDirty();
}

const Registration roundPerformanceDialogPopulator([](TypeRegistry& types) {
    types.Add<RoundPerformanceDialogPopulator>();
});

} // namespace Pellory

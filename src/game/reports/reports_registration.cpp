/*
 * Adds the populators of the report screens, and the settings for interrupted encounters, to a
 * type registry that the caller passes in.
 */
#include "game/reports/reports_registration.h"

#include "engine/data/type_registry.h"
#include "game/reports/ui/bonus_breakdown_populator.h"
#include "game/reports/ui/dumping_report_detail_dialog_populator.h"
#include "game/reports/ui/encounter_report_detail_dialog_populator.h"
#include "game/reports/ui/encounter_report_round_breakdown_populator.h"
#include "game/reports/ui/gathering_report_detail_dialog_populator.h"
#include "game/reports/ui/interrupted_encounter_display_settings.h"
#include "game/reports/ui/report_list_dialog_populator.h"
#include "game/reports/ui/round_performance_dialog_populator.h"

namespace Pellory {

void RegisterReportsTypes(TypeRegistry& registry) {
    registry.Add<InterruptedEncounterDisplaySettings>().Add<ReportListDialogPopulator>();
    registry.Add<EncounterReportDetailDialogPopulator>().Add<EncounterReportRoundBreakdownPopulator>();
    registry.Add<RoundPerformanceDialogPopulator>().Add<BonusBreakdownPopulator>();
    registry.Add<DumpingReportDetailDialogPopulator>();
    // This type also registers a method under a text name. The text is separate from the C++ name,
    // so renaming the function leaves the registered name as it is, while a change of the text
    // changes what data must use.
    registry.Add<GatheringReportDetailDialogPopulator>().Method(
        "ViewGatheringReport", &GatheringReportDetailDialogPopulator::ViewGatheringReport);
}

} // namespace Pellory

#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/reports/model/encounter_report.h"

namespace Pellory {

/// Shows what each hero of one side has done in one round of an encounter.
class RoundPerformanceDialogPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<EncounterReport>& report, int turnIndex, EncounterParticipantSide side,
                             bool isYourSide, int interiorId) {
        return {report, turnIndex, side, isYourSide, interiorId};
    }

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<EncounterReport> encounterReport;
    int turnIndex = 0;
    EncounterParticipantSide side = EncounterParticipantSide::Attacking;
    bool isYourSide = false;
    int interiorId = 0;
};

} // namespace Pellory

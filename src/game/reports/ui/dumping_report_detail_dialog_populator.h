#pragma once

#include "game/realm/records/reward_dumping.h"
#include "game/reports/ui/report_detail_populator.h"

namespace Pellory {

/// What a hero gave to a fund, and what the player got for it.
class DumpingReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    static void Describe(Fields<DumpingReportDetailDialogPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    RealmCoordinate Place() const override { return {rewardDumping->x, rewardDumping->y}; }
    void ViewDumpingReport();
    void PopulateLoot();

    std::string defaultDumpingImage;

    Ref<RewardDumping> rewardDumping;
};

} // namespace Pellory

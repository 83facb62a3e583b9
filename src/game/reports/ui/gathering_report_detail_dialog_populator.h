#pragma once

#include "game/realm/records/resource_gathering.h"
#include "game/reports/ui/report_detail_populator.h"

namespace Pellory {

struct ResourceNode;

/// What a hero brought home from a job, and learned there.
class GatheringReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    /// For the view, once it shows.
    void ViewGatheringReport();

    static void Describe(Fields<GatheringReportDetailDialogPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    RealmCoordinate Place() const override { return {resourceGathering->x, resourceGathering->y}; }
    void PopulateNode(const ResourceNode& node);
    void PopulateLoot();
    static ValueDictionary GetHeroCell(const ResourceGatheringHero& hero);

    std::string defaultGatheringImage;

    Ref<ResourceGathering> resourceGathering;
};

} // namespace Pellory

#pragma once

#include "app/stores/base_store.h"
#include "game/realm/records/reward_dumping.h"
#include "game/reports/model/encounter_report.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"

namespace Pellory {

/// All reports on battles and on visits to jobs and funds that have arrived since the game started. No report is
/// removed. A battle report is never replaced either, so that later answers don't change its `viewed`.
class RealmActivityReportStore : public BaseStore<RealmActivityReportStore> {
public:
    RealmActivityReportStore();

    /// The reports from the latest answer come first.
    ObservableList<Ref<EncounterReport>> encounterReports;
    ObservableDictionary<int64_t, Ref<EncounterReport>> encounterReportsByInstanceId;
    ObservableDictionary<int64_t, Ref<ResourceGathering>> resourceGatheringsByInstanceId;
    ObservableDictionary<int64_t, Ref<RewardDumping>> rewardDumpingsByInstanceId;
    /// How many of the reports say that a rival has lost all their health.
    int totalCollabCount = 0;

private:
    void OnEncounterReportUpdate(const std::optional<std::vector<Ref<EncounterReport>>>& reports);
    void OnResourceGatheringUpdate(const Dictionary<int64_t, Ref<ResourceGathering>>& gatherings);
    void OnRewardDumpingUpdate(const Dictionary<int64_t, Ref<RewardDumping>>& dumpings);
};

} // namespace Pellory

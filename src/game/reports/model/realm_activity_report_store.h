#pragma once

#include "app/stores/base_store.h"
#include "game/realm/records/reward_dumping.h"
#include "game/reports/model/encounter_report.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"

namespace Pellory {

/// Every report of a battle, a gathering or a dumping that has arrived since the start. Nothing is removed, and a
/// battle report is never replaced, so its `viewed` survives later answers.
class RealmActivityReportStore : public BaseStore<RealmActivityReportStore> {
public:
    RealmActivityReportStore();

    /// The newest batch first.
    ObservableList<Ref<EncounterReport>> encounterReports;
    ObservableDictionary<int64_t, Ref<EncounterReport>> encounterReportsByInstanceId;
    ObservableDictionary<int64_t, Ref<ResourceGathering>> resourceGatheringsByInstanceId;
    ObservableDictionary<int64_t, Ref<RewardDumping>> rewardDumpingsByInstanceId;
    /// How many of the reports are of a defeated target of the world's own.
    int totalCollabCount = 0;

private:
    void OnEncounterReportUpdate(const std::optional<std::vector<Ref<EncounterReport>>>& reports);
    void OnResourceGatheringUpdate(const Dictionary<int64_t, Ref<ResourceGathering>>& gatherings);
    void OnRewardDumpingUpdate(const Dictionary<int64_t, Ref<RewardDumping>>& dumpings);
};

} // namespace Pellory

/*
 * Sorts the reports that arrive in responses into observable collections keyed by instance id.
 * Three hooks, added in the constructor, each handle one kind of report. For encounters the first
 * copy stays, while gatherings and dumpings give way to a copy with a later update time. New
 * encounters also go into a list and can raise the count that is passed to the achievements.
 */
#include "game/reports/model/realm_activity_report_store.h"

#include "app/achievements/achievement_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/realm/ui/realm_toast_producers.h"

namespace Pellory {

RealmActivityReportStore::RealmActivityReportStore() {
    storeTrx.AddAll(encounterReportsByInstanceId, encounterReports, resourceGatheringsByInstanceId,
                    rewardDumpingsByInstanceId);
    AddResponseHook("encounter_reports", {this, &RealmActivityReportStore::OnEncounterReportUpdate});
    AddResponseHook("resource_gatherings", {this, &RealmActivityReportStore::OnResourceGatheringUpdate});
    AddResponseHook("reward_dumpings", {this, &RealmActivityReportStore::OnRewardDumpingUpdate});
    PelloryToastManager::TryRegisterProducer(New<EncounterToastProducer>());
}

void RealmActivityReportStore::OnEncounterReportUpdate(
    const std::optional<std::vector<Ref<EncounterReport>>>& reports) {
    if (!reports)
        return;
    std::vector<Ref<EncounterReport>> reportsToAdd;
    for (const Ref<EncounterReport>& report : *reports) {
        // The report is put into the dictionary within this loop, so a second copy in the same
        // answer is skipped as well.
        if (!report || encounterReportsByInstanceId.Contains(report->instanceId))
            continue;
        encounterReportsByInstanceId.Put(report->instanceId, report);
        reportsToAdd.push_back(report);
        const bool hasRivalLostAllHealth =
            report->siteType == SiteType::WORLD_PVE && report->result == EncounterReport::Result::PveKill;
        // In spite of its name, the achievement "collab_count" counts all reports of this kind that have arrived since
        // the game started, and not only those about collabs.
        if (hasRivalLostAllHealth)
            ++totalCollabCount;
    }
    // Inserting the new reports as one block keeps their order. If the list holds A and an answer
    // brings B and C, the result is B, C, A.
    encounterReports.InsertRange(0, std::move(reportsToAdd));
    // This passes the total, and not the increase. If there was no controller for one answer, the
    // call after the next answer makes up for it.
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("collab_count", totalCollabCount);
}

void RealmActivityReportStore::OnResourceGatheringUpdate(
    const Dictionary<int64_t, Ref<ResourceGathering>>& gatherings) {
    for (const auto& [key, gathering] : gatherings) {
        if (!gathering)
            continue;
        // The instance id inside the report decides where it is stored, and not the key under
        // which it arrived.
        const Ref<ResourceGathering> stored = resourceGatheringsByInstanceId.Get(gathering->instanceId);
        // A copy with the same update time doesn't replace the stored one.
        if (!stored || stored->lastUpdateTime < gathering->lastUpdateTime)
            resourceGatheringsByInstanceId.Put(gathering->instanceId, gathering);
    }
}

void RealmActivityReportStore::OnRewardDumpingUpdate(const Dictionary<int64_t, Ref<RewardDumping>>& dumpings) {
    for (const auto& [key, dumping] : dumpings) {
        if (!dumping || !dumping->instanceId)
            continue;
        const Ref<RewardDumping> stored = rewardDumpingsByInstanceId.Get(*dumping->instanceId);
        // Without a time to compare, the stored report stays.
        if (!stored || (stored->lastUpdateTime && stored->lastUpdateTime < dumping->lastUpdateTime))
            rewardDumpingsByInstanceId.Put(*dumping->instanceId, dumping);
    }
}

} // namespace Pellory

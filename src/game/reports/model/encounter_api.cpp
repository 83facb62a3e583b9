/*
 * Sends the player's report requests to the server: two fetch battle reports or mark them as
 * viewed, and two acknowledge a single gathering or dumping result by its instance id. Each method
 * names an endpoint, packs its arguments under the keys that go with it, and hands both callbacks
 * to `Call` unchanged. Nothing is kept here between calls, so results reach the caller only
 * through those callbacks.
 */
#include "game/reports/model/encounter_api.h"

#include "game/realm/records/reward_dumping.h"
#include "game/reports/model/encounter_report.h"

namespace Pellory {

void EncounterAPI::GetEncounterReports(const std::vector<int64_t>& encounterIds, int limit,
                                       SuccessWith<EncounterReportPacket> success, Failure failure, bool retry) {
    Call("game/encounter/get_encounter_reports", {{"encounter_ids", encounterIds}, {"limit", limit}}, success, failure,
         OverSocket(retry));
}

void EncounterAPI::MarkUserEncountersAsViewed(const std::vector<int64_t>& encounterInstanceIds,
                                              SuccessWith<EncounterReportPacket> success, Failure failure, bool retry) {
    // The instance ids travel under the key `encounter_ids`, the same key that
    // `GetEncounterReports` uses.
    Call("game/encounter/mark_user_encounters_as_viewed", {{"encounter_ids", encounterInstanceIds}}, success, failure,
         OverSocket(retry));
}

void CombatAPI::ViewGatheringResult(int64_t instanceId, SuccessWith<ResourceGatheringsPacket> success, Failure failure,
                                    bool retry) {
    Call("game/combat/view_gathering_result", {{"instance_id", instanceId}}, success, failure, OverSocket(retry));
}

void CombatAPI::ViewDumpingResult(int64_t instanceId, SuccessWith<RewardDumpingsPacket> success, Failure failure,
                                  bool retry) {
    Call("game/combat/view_dumping_result", {{"instance_id", instanceId}}, success, failure, OverSocket(retry));
}

} // namespace Pellory

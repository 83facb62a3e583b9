#pragma once

#include "game/realm/model/calls/world_api.h"

namespace Pellory {

struct EncounterReportPacket;

/// The calls about battle reports. `RealmActivityReportStore` stores the reports that the server sends in its answers.
class EncounterAPI : public BaseRealmAPI {
public:
    static void GetEncounterReports(const std::vector<int64_t>& encounterIds, int limit,
                                    SuccessWith<EncounterReportPacket> success, Failure failure, bool retry);
    static void MarkUserEncountersAsViewed(const std::vector<int64_t>& encounterInstanceIds,
                                           SuccessWith<EncounterReportPacket> success, Failure failure, bool retry);
};

/// Tells the server that the player has seen the report on a visit to a job or a fund.
class CombatAPI : public BaseRealmAPI {
public:
    static void ViewGatheringResult(int64_t instanceId, SuccessWith<ResourceGatheringsPacket> success, Failure failure,
                                    bool retry);
    static void ViewDumpingResult(int64_t instanceId, SuccessWith<RewardDumpingsPacket> success, Failure failure,
                                  bool retry);
};

} // namespace Pellory

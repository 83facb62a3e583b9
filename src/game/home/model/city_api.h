#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The calls about the player's home. `CityStore` reads the answers through its hooks.
///
/// `usePoints` is true if the player agrees to pay with points, the premium currency. `expectedCompletionDate` is the
/// time when the running timer ends, as far as the client knows. The server refuses the call if this is no longer
/// correct.
class CityAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using Failure = RemoteFailureCallback<>;

    static void AttackLandPve(int landId, const std::vector<int>& heroes, const Dictionary<int, uint64_t>& troops,
                              Success success, Failure failure, bool retry);
    static void CollectLandDrops(int landId, Success success, Failure failure, bool retry);
    /// Always uses HTTP, and never the WebSocket.
    static void PollLand(int64_t landId, const Dictionary<int, int>& noticesLastIdMap, Success success, Failure failure,
                         bool retry);

    static void StartLandExploration(int64_t landId, bool usePoints, Success success, Failure failure, bool retry);
    static void SpeedupLandExploration(int64_t landId, Success success, Failure failure, bool retry);
    static void SpeedupLandExplorationToken(int64_t landId, int speedupTokenId, int amount,
                                            int64_t expectedCompletionDate, Success success, Failure failure,
                                            bool retry);
    static void SpeedupLandExplorationWithRewardedVideo(const std::string& videoTicketId, int64_t landId,
                                                        int64_t expectedCompletionDate, Success success,
                                                        Failure failure, bool retry);

    /// `buildingLevel` is the level that the construction will reach.
    static void StartBuildingConstruction(int64_t landId, int buildingId, int buildingLevel, bool usePoints,
                                          Success success, Failure failure, bool retry);
    static void SpeedupBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry);
    static void SpeedupBuildingConstructionToken(int64_t landId, int speedupTokenId, int64_t amount,
                                                 int64_t expectedCompletionDate, Success success, Failure failure,
                                                 bool retry);
    static void SpeedupBuildingConstructionRewardedVideo(const std::string& videoTicketId, int64_t landId,
                                                         int64_t expectedCompletionDate, Success success,
                                                         Failure failure, bool retry);
    static void CompleteBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry);
};

} // namespace Pellory

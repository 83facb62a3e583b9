#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The home's calls. Their answers reach `CityStore` through its hooks.
///
/// `usePoints` pays with premium currency, and `expectedCompletionDate` is the timer's end as the client knows it.
class CityAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using Failure = RemoteFailureCallback<>;

    static void AttackLandPve(int landId, const std::vector<int>& heroes, const Dictionary<int, uint64_t>& troops,
                              Success success, Failure failure, bool retry);
    static void CollectLandDrops(int landId, Success success, Failure failure, bool retry);
    /// Never over the socket.
    static void PollLand(int64_t landId, const Dictionary<int, int>& noticesLastIdMap, Success success, Failure failure,
                         bool retry);

    static void StartLandExploration(int64_t landId, bool usePoints, Success success, Failure failure, bool retry);
    static void SpeedupLandExploration(int64_t landId, Success success, Failure failure, bool retry);
    static void SpeedupLandExplorationToken(int64_t landId, int speedupTokenId, int amount,
                                            int64_t expectedCompletionDate, Success success, Failure failure,
                                            bool retry);
    static void SpeedupLandExplorationWithRewardedVideo(const std::string& ticketId, int64_t landId,
                                                        int64_t expectedCompletionDate, Success success,
                                                        Failure failure, bool retry);

    /// `buildingLevel` is the level to be reached.
    static void StartBuildingConstruction(int64_t landId, int buildingId, int buildingLevel, bool usePoints,
                                          Success success, Failure failure, bool retry);
    static void SpeedupBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry);
    static void SpeedupBuildingConstructionToken(int64_t landId, int speedupTokenId, int64_t amount,
                                                 int64_t expectedCompletionDate, Success success, Failure failure,
                                                 bool retry);
    static void SpeedupBuildingConstructionRewardedVideo(const std::string& ticketId, int64_t landId,
                                                         int64_t expectedCompletionDate, Success success,
                                                         Failure failure, bool retry);
    static void CompleteBuildingConstruction(int64_t landId, Success success, Failure failure, bool retry);
};

} // namespace Pellory

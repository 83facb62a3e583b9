#pragma once

#include "net/base_api.h"

namespace Pellory {

struct ResearchResponsePacket;

/// The calls that start, speed up and complete a research. `level` is always the level that the research will reach.
class RequirementAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<Ref<ResearchResponsePacket>>;

    /// `resources` and `counterUnits` map the ids of resources and items to the amounts that the player pays.
    static void StartResearch(int researchId, int level, const Dictionary<int, int>& resources, int points,
                              const Dictionary<int, int>& counterUnits, RemoteSuccessCallback<> success,
                              RemoteFailureCallback<> failure, bool retry);
    static void CompleteResearch(int researchId, int level, Success success, RemoteFailureCallback<> failure,
                                 bool retry);
    static void CompleteResearchWithPoints(int researchId, int level, Success success, RemoteFailureCallback<> failure,
                                           bool retry);
    static void SpeedupResearchWithTokens(int researchId, int level, int speedupTokenId, int64_t amount,
                                          int64_t expectedCompletionDate, Success success,
                                          RemoteFailureCallback<> failure, bool retry);
    static void SpeedupResearchRewardedVideo(const std::string& videoTicketId, int researchId, int level,
                                             int64_t expectedCompletionDate, Success success,
                                             RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory

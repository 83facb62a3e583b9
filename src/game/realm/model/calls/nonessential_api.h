#pragma once

#include "game/realm/model/calls/world_api.h"

namespace Pellory {

struct Activity;
struct ResourceNodeInstancePacket;
struct SmallPvePacket;

/// The calls that may fail without harm to the player: the ping, and the polls that refresh what the client shows.
class NonessentialAPI : public BaseRealmAPI {
public:
    /// `serverTimestamp` is the client's estimate of the server's time, and `clientTimestamp` is the device's own time.
    /// Both are in Unix seconds. The call is never retried.
    static void Ping(std::optional<double> serverTimestamp, std::optional<double> clientTimestamp, Success success,
                     Failure failure);

    static void GetCombat(int64_t instanceId, Success success, Failure failure, bool retry);
    /// Requests the player's objects in the city, and the march or activity that `objectType` and `objectId` identify.
    static void PollWorldUserState(int objectType, int64_t objectId, const Dictionary<int, int>& noticesLastIdMap,
                                   Success success, Failure failure, bool retry);
    static void PollSegmentsRealmState(const std::vector<int>& segmentIds, bool includeFutureObjects,
                                       bool includeServerDeterminedSegments, Success success, Failure failure,
                                       bool retry);
    static void PollClanRealmState(bool includeFutureObjects, Success success, Failure failure, bool retry);
    static void PollShardRealmState(bool includeSubWonders, Success success, Failure failure, bool retry);

    static void GetUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure, bool retry);
    static void GetUserMarches(const std::vector<Ref<March>>& marches, Success success, Failure failure, bool retry);
    static void GetUserActivity(ActivityType activityType, int64_t activityId, Success success, Failure failure,
                                bool retry);
    static void GetUserActivities(const std::vector<Ref<Activity>>& activities, Success success, Failure failure,
                                  bool retry);
    static void GetWorldPveInstance(int64_t pveInstanceId, SuccessWith<SmallPvePacket> success, Failure failure,
                                    bool retry);
    static void GetResourceNodeInstance(int64_t resourceNodeInstanceId, SuccessWith<ResourceNodeInstancePacket> success,
                                        Failure failure, bool retry);
};

} // namespace Pellory

#pragma once

#include "net/base_api.h"

namespace Nuvo {

struct RemoteClientConfiguration;

/// The calls about push messages. They have a remote client of their own, whose answers reach no store.
class PushNotificationAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using Failure = RemoteFailureCallback<>;

    /// Comes before any call. The client lasts until a restart.
    static void InitializeRemoteClient(Ref<RemoteClientConfiguration> config);
    /// Once a frame, to run the callbacks of the calls that have ended.
    static void ProcessResponses();

    static void EnableFCM(const std::string& token, Success success, Failure failure, bool retry);
    static void DisableFCM(const std::string& token, Success success, Failure failure, bool retry);
    static void EnableAPNS(const std::string& token, Success success, Failure failure, bool retry);
    static void DisableAPNS(const std::string& token, Success success, Failure failure, bool retry);

    static void TrackFCM(int fcmId, int actionId, int type, std::optional<int> userId, Success success, Failure failure,
                         bool retry);
    static void TrackAPNS(int apnsId, int actionId, int type, std::optional<int> userId, Success success,
                          Failure failure, bool retry);
    static void IsSubscribed(int channelId, RemoteSuccessCallback<Ref<ResponsePacket<bool>>> success, Failure failure,
                             bool retry);
};

} // namespace Nuvo

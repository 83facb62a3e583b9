#pragma once

#include "net/base_api.h"

namespace Nuvo {

struct RemoteClientConfiguration;

/// The calls for push notifications. They use a remote client of their own, so their answers don't reach the stores.
class PushNotificationAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<>;
    using Failure = RemoteFailureCallback<>;

    /// Creates the remote client. This must run before any of the calls. The client exists until the game restarts
    /// within its process.
    static void InitializeRemoteClient(Ref<RemoteClientConfiguration> config);
    /// Sends waiting calls, and runs the callbacks of the calls that have ended. Must run once a frame.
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

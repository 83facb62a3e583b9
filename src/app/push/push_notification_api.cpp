#include "app/push/push_notification_api.h"

#include "app/base_application.h"
#include "foundation/logging/logging.h"
#include "net/http_socket_remote_client.h"
#include "platform/device/push_service.h"

namespace Nuvo {
namespace {

constexpr int apnsTrackingTimeout = 15;

Ref<RemoteClient> client;

void EndClient() {
    if (const Ref<RemoteClient> endedClient = std::exchange(client, nullptr))
        endedClient->Clean();
}

// Destroys the remote client for push notifications when the game restarts. The remote client gets its access token
// from the application object, so it must not outlive that object.
const ResetOnRestart resetClient(EndClient);

std::optional<std::string> GetFcmProjectId() {
    try {
        return PushService::Current().ProjectId();
    } catch (const std::exception& error) {
        Logging::LogException(error, "Failed to get FCM project ID for push notification registration");
        return std::nullopt;
    }
}

DictionaryRef TokenParameters(const std::string& token) {
    return {{"bundle_id", BaseApplication::Instance().ClientId()}, {"token", token}};
}

DictionaryRef FcmParameters(const std::string& token) {
    const DictionaryRef data = TokenParameters(token);
    data.Add("fcm_project", GetFcmProjectId());
    return data;
}

DictionaryRef TrackingParameters(const std::string& idKey, int id, int actionId, int type, std::optional<int> userId) {
    const DictionaryRef data{{idKey, id}, {"action_id", actionId}, {"type", type}};
    if (userId)
        data.Add("user_id", *userId);
    return data;
}

} // namespace

void PushNotificationAPI::InitializeRemoteClient(Ref<RemoteClientConfiguration> config) {
    EndClient();
    client = New<HttpSocketRemoteClient>(std::move(config), &BaseApplication::Instance());
}

void PushNotificationAPI::ProcessResponses() {
    // Keeps the client in memory until both functions have run.
    if (const Ref<RemoteClient> keepAlive = client) {
        keepAlive->ProcessResponseActions();
        keepAlive->SendReadyRequests();
    }
}

void PushNotificationAPI::EnableFCM(const std::string& token, Success success, Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/gcm/enable/", FcmParameters(token), success, failure,
                              {.retry = retry});
}

void PushNotificationAPI::DisableFCM(const std::string& token, Success success, Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/gcm/disable/", FcmParameters(token), success, failure,
                              {.retry = retry});
}

void PushNotificationAPI::EnableAPNS(const std::string& token, Success success, Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/apns/enable/", TokenParameters(token), success, failure,
                              {.retry = retry});
}

void PushNotificationAPI::DisableAPNS(const std::string& token, Success success, Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/apns/disable/", TokenParameters(token), success, failure,
                              {.retry = retry});
}

void PushNotificationAPI::TrackFCM(int fcmId, int actionId, int type, std::optional<int> userId, Success success,
                                   Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/gcm/track/",
                              TrackingParameters("gcm_id", fcmId, actionId, type, userId), success, failure,
                              OverSocket(retry));
}

void PushNotificationAPI::TrackAPNS(int apnsId, int actionId, int type, std::optional<int> userId, Success success,
                                    Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/apns/track/",
                              TrackingParameters("apns_id", apnsId, actionId, type, userId), success, failure,
                              {.retry = retry, .useExistingConnection = true, .overwriteTimeout = apnsTrackingTimeout});
}

void PushNotificationAPI::IsSubscribed(int channelId, RemoteSuccessCallback<Ref<ResponsePacket<bool>>> success,
                                       Failure failure, bool retry) {
    client->PerformRemoteCall("game/push_notification/is_subscribed/", {{"channel_id", channelId}}, Wrap(success),
                              failure, OverSocket(retry));
}

} // namespace Nuvo

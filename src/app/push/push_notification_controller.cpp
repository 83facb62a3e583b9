#include "app/push/push_notification_controller.h"

#include "app/base_application.h"
#include "app/push/push_notification_api.h"
#include "platform/device/push_service.h"

namespace Nuvo {
namespace {

constexpr const char* notificationPermission = "android.permission.POST_NOTIFICATIONS";
constexpr int firstSdkLevelWithPermission = 33;

} // namespace

void PushNotificationController::Describe(Fields<PushNotificationController>& fields) {
    fields.Add("initializeOnStart", &PushNotificationController::initializeOnStart)
        .Add("tokenReceivers", &PushNotificationController::tokenReceivers);
}

void PushNotificationController::OnStart() {
    if (initializeOnStart)
        Initialize();
}

void PushNotificationController::OnUpdate() {
    PushNotificationAPI::ProcessResponses();
}

void PushNotificationController::Initialize() {
    if (initialized)
        return;
    initialized = true;
    for (const Handle<AbstractPushNotificationHooks>& hooks : tokenReceivers) {
        observableFcmTokenReceived.Observe({hooks, &AbstractPushNotificationHooks::OnFcmTokenReceived});
        observableApnsTokenReceived.Observe({hooks, &AbstractPushNotificationHooks::OnApnsTokenReceived});
    }
    PushNotificationAPI::InitializeRemoteClient(BaseApplication::Instance().ServerConfiguration());
    RegisterForPushMessages();
}

void PushNotificationController::RegisterForPushMessages() {
    PushService& service = PushService::Current();
    service.messageReceived.Add({this, &PushNotificationController::OnFcmMessageReceived});
    service.RegisterChannel(
        {.id = "default_channel", .name = "Default Channel", .description = "Generic notifications"});
    if (service.sdkLevel < firstSdkLevelWithPermission || service.HasPermission(notificationPermission))
        StartRoutine(FetchToken());
    else
        service.RequestPermission(notificationPermission, {this, &PushNotificationController::OnPermissionAnswered});
}

void PushNotificationController::OnPermissionAnswered(bool granted) {
    if (granted && !IsDestroyed())
        StartRoutine(FetchToken());
}

Routine PushNotificationController::FetchToken() {
    std::future<std::string> request = PushService::Current().RequestToken();
    const auto isReady = [&] { return request.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    while (!isReady())
        co_await NextFrame();
    OnFcmTokenReceived(request.get());
}

void PushNotificationController::OnFcmTokenReceived(const std::string& newToken) {
    PushNotificationAPI::EnableFCM(newToken, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    observableFcmTokenReceived.NotifyObserversSafe(newToken);
    token = newToken;
}

} // namespace Nuvo

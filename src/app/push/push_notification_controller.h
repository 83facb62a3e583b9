#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/simple_observable.h"

namespace Nuvo {

/// Base of the components that receive the device's push tokens. They must be listed in
/// `PushNotificationController::tokenReceivers`.
class AbstractPushNotificationHooks : public Component {
public:
    virtual void OnFcmTokenReceived(const std::string& token) = 0;
    virtual void OnApnsTokenReceived(const std::string& token) = 0;
};

/// Asks the player for permission to show notifications if necessary, gets the device's push token, and registers it
/// with the server.
class PushNotificationController : public SingletonBehaviour<PushNotificationController> {
public:
    static void Describe(Fields<PushNotificationController>& fields);

    /// Starts this controller. Further calls do nothing.
    void Initialize();

    /// The push token that was received last.
    const std::optional<std::string>& Token() const { return token; }

    bool initializeOnStart = true;
    std::vector<Handle<AbstractPushNotificationHooks>> tokenReceivers;

protected:
    void OnStart() override;
    virtual void OnFcmMessageReceived(const DictionaryRef& /*message*/) {}
    virtual void OnFcmTokenReceived(const std::string& newToken);

    bool initialized = false;

private:
    void OnUpdate() override;

    void RegisterForPushMessages();
    void OnPermissionAnswered(bool granted);
    Routine FetchToken();

    SimpleObservable<std::string> observableFcmTokenReceived;
    SimpleObservable<std::string> observableApnsTokenReceived;
    std::optional<std::string> token;
};

} // namespace Nuvo

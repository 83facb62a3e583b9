#pragma once

#include "app/base_application.h"
#include "foundation/singletons/derived_singleton.h"
#include "net/remote_callbacks.h"

namespace Pellory {

class PelloryConfig;

/// The game's application object, which stands in the first scene and makes every store.
class PelloryApplication : public DerivedSingleton<PelloryApplication, BaseApplication> {
public:
    static void Describe(Fields<PelloryApplication>& fields);

    /// In an alert; nothing while there is no view manager.
    static void ShowErrorMessageToPlayer(const std::string& message);
    /// For calls that the player began: shows why one failed, then runs `additionalCallback`.
    static RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback = {});

    Ref<RemoteClientConfiguration> ServerConfiguration() const override;
    /// The version, a dot and the build number.
    std::string ClientVersion() const override;

    bool IsAnalyticsServiceEnabled() const;

    /// The stores must have the login packet's configuration and game state by now.
    void OnLogin() override;
    void OnSubscriptionConnected() override;
    void OnSubscriptionDisconnected() override;

    /// The orderly exit that the back key offers.
    void QuitApplicationAndroid();

    /// Null for the shipped one.
    Ref<PelloryConfig> config;
    /// Null until the analytics service is ready.
    Ref<Object> analyticsApp;

protected:
    void OnUpdate() override;
    void PreInitialize() override;
    void InstantiatePreferenceStore() override;
    void InstantiateAuthStore() override;
    void InstantiateUserStore() override;
    void InstantiateAllyStore() override;

private:
    void OnBackPressed();
    void PublishConfig();
    void TrackCallsInFlight();
    static void CreateStores();
};

} // namespace Pellory

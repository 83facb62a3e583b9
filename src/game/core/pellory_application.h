#pragma once

#include "app/base_application.h"
#include "foundation/singletons/derived_singleton.h"

namespace Pellory {

class PelloryConfig;

/// The game's application object, which stands in the first scene and makes every store.
class PelloryApplication : public DerivedSingleton<PelloryApplication, BaseApplication> {
public:
    static void Describe(Fields<PelloryApplication>& fields);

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
    // TODO(AllyStore): override InstantiateAllyStore.

private:
    void OnBackPressed();
    void PublishConfig();
    void TrackCallsInFlight();
    static void CreateStores();
};

} // namespace Pellory

#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

/// Whether the internet and the subscription are connected. The first is judged by the arrival of
/// "server_time" and by the device's reachability.
class ConnectivityStore : public BaseStore<ConnectivityStore> {
public:
    /// How many ping periods may pass without a server time, and the seconds allowed on top.
    static constexpr double PACKET_COUNT = 2;
    static constexpr double BUFFER_TIME = 5;

    ConnectivityStore();

    bool InternetConnected() const { return internet.Val(); }
    bool SubscriptionConnected() const { return subscription.Val(); }
    bool SubscriptionDisconnectedOverTolerance() const;

    /// Coming back restarts the subscription.
    void UpdateInternetConnectivity(bool connected);
    void UpdateSubscriptionConnectivity(bool connected);
    /// Without the subscription this always counts the internet as lost, until the next server time.
    void CheckInternetConnectivity();

    ObservableObject<bool> internet{true};
    ObservableObject<bool> subscription;
    /// The disconnections since the last connection.
    ObservableObject<int> subscriptionDisconnectObserved;

private:
    void ServerTimeCallback(int64_t serverTime);
    bool IsServerTimeOverdue() const;

    /// By the device's clock.
    std::optional<double> serverTimeLastTimestamp;
};

} // namespace Pellory

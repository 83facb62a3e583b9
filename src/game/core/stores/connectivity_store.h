#pragma once

#include "app/stores/base_store.h"

namespace Pellory {

/// Knows whether the game is connected to the internet, and whether the WebSocket is open. Names in the code call the
/// WebSocket the subscription.
class ConnectivityStore : public BaseStore<ConnectivityStore> {
public:
    /// The server regularly sends its time. If it hasn't arrived for `PACKET_COUNT` ping periods plus `BUFFER_TIME`
    /// seconds, the internet connection counts as lost.
    static constexpr double PACKET_COUNT = 2;
    static constexpr double BUFFER_TIME = 5;

    ConnectivityStore();

    bool InternetConnected() const { return internet.Val(); }
    bool SubscriptionConnected() const { return subscription.Val(); }
    bool SubscriptionDisconnectedOverTolerance() const;

    /// Sets `internet`. When the connection is lost, also sets `subscription` to false. When the connection comes back,
    /// opens a closed WebSocket again.
    void UpdateInternetConnectivity(bool connected);
    void UpdateSubscriptionConnectivity(bool connected);
    /// Sets `internet` to false if the device can't reach the internet, if the WebSocket is closed, or if the server
    /// has not sent its time for too long. When the server's time arrives again, `internet` becomes true.
    void CheckInternetConnectivity();

    ObservableObject<bool> internet{true};
    ObservableObject<bool> subscription;
    /// Counts how often the WebSocket was lost or could not be opened. Returns to 0 when it opens.
    ObservableObject<int> failedConnectionAttempts;

private:
    void ServerTimeCallback(int64_t serverTime);
    bool IsServerTimeOverdue() const;

    /// When the server's time last arrived, in Unix seconds of the device's clock.
    std::optional<double> serverTimeLastTimestamp;
};

} // namespace Pellory

#include "game/core/stores/connectivity_store.h"

#include "app/base_application.h"
#include "game/core/api/poll_period.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "platform/device/device.h"

namespace Pellory {

ConnectivityStore::ConnectivityStore() {
    // If answers change any of these, the store's transaction notifies the observers at most once a frame.
    storeTrx.AddAll(internet, subscription, failedConnectionAttempts);
    AddResponseHook("server_time", {this, &ConnectivityStore::ServerTimeCallback});
}

bool ConnectivityStore::SubscriptionDisconnectedOverTolerance() const {
    const Ref<GameConfig>& config = ConfigStore::Instance().gameConfig.Val();
    return config && failedConnectionAttempts.Val() > config->WsDisconnectTolerance();
}

void ConnectivityStore::ServerTimeCallback(int64_t) {
    // The server has sent something, so there is a connection.
    UpdateInternetConnectivity(true);
    serverTimeLastTimestamp = TimeSyncStore::CurrentClientTimestamp();
}

void ConnectivityStore::UpdateInternetConnectivity(bool connected) {
    if (InternetConnected() == connected)
        return;
    internet.SetVal(connected);
    // The subscription is the connection over the WebSocket.
    if (!connected)
        subscription.SetVal(false);
    else if (!SubscriptionConnected())
        BaseApplication::Instance().RestartSubscription(/*force=*/true);
}

void ConnectivityStore::UpdateSubscriptionConnectivity(bool connected) {
    failedConnectionAttempts.SetVal(connected ? 0 : failedConnectionAttempts.Val() + 1);
    subscription.SetVal(connected);
}

void ConnectivityStore::CheckInternetConnectivity() {
    if (!Device::Current().IsInternetReachable() || !SubscriptionConnected() || IsServerTimeOverdue())
        UpdateInternetConnectivity(false);
}

bool ConnectivityStore::IsServerTimeOverdue() const {
    const double allowance = PollPeriod(&GameConfig::pingPeriod) * PACKET_COUNT + BUFFER_TIME;
    return serverTimeLastTimestamp && TimeSyncStore::CurrentClientTimestamp() - *serverTimeLastTimestamp > allowance;
}

} // namespace Pellory

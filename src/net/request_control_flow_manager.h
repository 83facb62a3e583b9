#pragma once

#include "net/remote_request_params.h"

#include <deque>

namespace Nuvo {

/// Keeps identical requests from piling up on the server. While it is enabled, requests go out once a
/// frame; one that has a twin in flight waits for that to end, and any further twin gets the answer of the one that
/// waits.
class RequestControlFlowManager {
public:
    /// What the caller hears of a further twin that counts by itself (see `RemoteCallOptions::once`).
    static constexpr const char* SAME_REQUEST_ERROR = "The same request is already under way.";

    /// Hands the request to the network, and says whether it did.
    using SendMessageDelegate = std::function<bool()>;
    /// Hears of a request that was refused, or whose sending threw, and so will never be answered.
    using DropHandler = std::function<void(const Ref<RemoteRequestParams>& request, const std::string& message)>;

    explicit RequestControlFlowManager(DropHandler onDropped) : onDropped(std::move(onDropped)) {}

    void SetEnabled(bool enabled);

    /// False when it will not be sent.
    bool SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send);
    void SendReadyRequests();
    /// Frees one place of the request's hash, whichever request took it.
    void OnRequestComplete(RemoteRequestParams& request);

    /// Forgets what is in flight, so that the waiting requests become ready.
    void Reset();
    /// Also forgets the requests that have not been sent.
    void Clear();

private:
    struct RequestAction {
        Ref<RemoteRequestParams> requestParams;
        SendMessageDelegate sendMessage;
    };

    bool ProcessSendRequest(const RequestAction& action);
    void ReleaseWaiting(const std::string& hash);

    DropHandler onDropped;
    bool enabled = false;
    /// By hash: how many are in flight, and the one that waits behind them.
    Dictionary<std::string, int> requestsInProgressMap;
    Dictionary<std::string, RequestAction> requestsQueueMap;
    std::deque<RequestAction> requestsReadyToSend;
};

} // namespace Nuvo

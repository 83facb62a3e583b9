#pragma once

#include "net/remote_request_params.h"

#include <deque>

namespace Nuvo {

/// If enabled, makes a request wait if an identical one is in progress. If such a request is already waiting, further
/// identical ones aren't sent. They receive the answer to the waiting request, or fail if
/// `RemoteCallOptions::mustTakeEffectOnce` is set. Requests to join or leave a channel don't wait for identical ones.
class RequestControlFlowManager {
public:
    /// The error message for a request with `RemoteCallOptions::mustTakeEffectOnce` that fails because an identical
    /// request is already waiting.
    static constexpr const char* SAME_REQUEST_ERROR = "The game is still working on this. Please wait a moment.";

    /// Sends the request. Returns false if it has to wait for a connection.
    using SendMessageDelegate = std::function<bool()>;
    /// Receives each request that will never be answered, because it was refused or sending it threw an exception.
    using DropHandler = std::function<void(const Ref<RemoteRequestParams>& request, const std::string& message)>;

    explicit RequestControlFlowManager(DropHandler onDropped) : onDropped(std::move(onDropped)) {}

    void SetEnabled(bool enabled);

    /// Sends the request now or later. Returns false if it won't be sent, because an identical request is already
    /// waiting.
    bool SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send);
    void SendReadyRequests();
    /// Must be called when a request has ended. An identical request that waits for it can then be sent.
    void OnRequestComplete(RemoteRequestParams& request);

    /// Forgets the requests in progress, so that the requests that wait for them can be sent.
    void Reset();
    /// Forgets all requests, including those that haven't been sent yet.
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
    /// Maps the hash of a request to the number of identical requests in progress.
    Dictionary<std::string, int> inProgressCounts;
    /// Maps the hash of a request to the request that waits until an identical one has ended.
    Dictionary<std::string, RequestAction> waitingRequests;
    std::deque<RequestAction> requestsReadyToSend;
};

} // namespace Nuvo

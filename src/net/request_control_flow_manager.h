#pragma once

#include "net/remote_request_params.h"

#include <deque>

namespace Nuvo {

/// Prevents many identical requests from being sent at the same time. While the manager is enabled, it sends the new
/// requests once a frame. If an identical request is in progress, a new one waits until that has ended. If another one
/// is waiting already, the new one isn't sent, and gets the answer of the waiting one.
class RequestControlFlowManager {
public:
    /// The error if an identical request is already waiting and the new one has `RemoteCallOptions::once`. Such a
    /// request can't share the answer of another one, so it fails.
    static constexpr const char* SAME_REQUEST_ERROR = "The game is still working on this. Please wait a moment.";

    /// Sends the request. Returns false if it has to wait for a connection.
    using SendMessageDelegate = std::function<bool()>;
    /// Receives each request that will never be answered, because it was refused or sending it threw an exception.
    using DropHandler = std::function<void(const Ref<RemoteRequestParams>& request, const std::string& message)>;

    explicit RequestControlFlowManager(DropHandler onDropped) : onDropped(std::move(onDropped)) {}

    void SetEnabled(bool enabled);

    /// Returns false if the request won't be sent, because an identical one is already waiting.
    bool SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send);
    void SendReadyRequests();
    /// Must be called when a request has ended. An identical request that waits for it can then be sent.
    void OnRequestComplete(RemoteRequestParams& request);

    /// Forgets the requests in progress, so that the requests that wait for them can be sent.
    void Reset();
    /// Forgets all requests. Those that haven't been sent yet never will be.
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
    /// `requestsInProgressMap` counts the identical requests in progress. `requestsQueueMap` contains the request that
    /// waits for them. The keys of both are request hashes.
    Dictionary<std::string, int> requestsInProgressMap;
    Dictionary<std::string, RequestAction> requestsQueueMap;
    std::deque<RequestAction> requestsReadyToSend;
};

} // namespace Nuvo

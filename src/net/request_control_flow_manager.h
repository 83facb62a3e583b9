#pragma once

#include "net/remote_request_params.h"

#include <deque>

namespace Nuvo {

/// Prevents many identical requests from being sent at the same time. While this is enabled, requests are sent once a
/// frame. If an identical request is already in progress, a new one waits until that has ended. Any further one isn't
/// sent, and gets the answer of the one that waits.
class RequestControlFlowManager {
public:
    /// The error for a further identical request that has `RemoteCallOptions::once`. It can't share an answer, so it
    /// fails.
    static constexpr const char* SAME_REQUEST_ERROR = "The same request is already under way.";

    /// Sends the request. Returns false if it has to wait for a connection.
    using SendMessageDelegate = std::function<bool()>;
    /// Receives each request that will never be answered, because it was refused or sending it threw an exception.
    using DropHandler = std::function<void(const Ref<RemoteRequestParams>& request, const std::string& message)>;

    explicit RequestControlFlowManager(DropHandler onDropped) : onDropped(std::move(onDropped)) {}

    void SetEnabled(bool enabled);

    /// Returns false if the request won't be sent, because an identical one is already waiting.
    bool SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send);
    void SendReadyRequests();
    /// To be called when a request has ended. An identical request that waits for it can then be sent.
    void OnRequestComplete(RemoteRequestParams& request);

    /// Forgets the requests in progress, so that those that wait for them can be sent.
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
    /// The number of identical requests in progress, and the request that waits for them, both by request hash.
    Dictionary<std::string, int> requestsInProgressMap;
    Dictionary<std::string, RequestAction> requestsQueueMap;
    std::deque<RequestAction> requestsReadyToSend;
};

} // namespace Nuvo

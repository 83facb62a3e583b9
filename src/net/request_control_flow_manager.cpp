#include "net/request_control_flow_manager.h"

#include "foundation/logging/logging.h"

namespace Nuvo {

void RequestControlFlowManager::SetEnabled(bool enabled) {
    if (!enabled)
        Reset();
    this->enabled = enabled;
}

// Returns false if the request won't be sent, because an identical one is already waiting. It then receives the answer
// to the waiting one, or fails if it has the option `mustTakeEffectOnce`.
bool RequestControlFlowManager::SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send) {
    RequestAction action{request, std::move(send)};
    // Requests to join and leave a channel must keep their order, so none of them waits for an identical one.
    if (!enabled || request->isChannelChange) {
        ProcessSendRequest(action);
        return true;
    }
    const std::string hash = request->GetRequestHash();
    const bool isIdenticalInProgress = inProgressCounts.Contains(hash);
    if (!isIdenticalInProgress) {
        requestsReadyToSend.push_back(std::move(action));
        return true;
    }
    // The first identical request waits. It must still be sent later, because the server's data may have changed
    // meanwhile.
    const bool isFirstToWait = waitingRequests.TryAdd(hash, std::move(action));
    if (isFirstToWait)
        return true;
    if (request->options.mustTakeEffectOnce)
        onDropped(request, SAME_REQUEST_ERROR);
    else
        waitingRequests.At(hash).requestParams->identicalRequests.push_back(request);
    return false;
}

void RequestControlFlowManager::SendReadyRequests() {
    while (!requestsReadyToSend.empty()) {
        const RequestAction action = std::move(requestsReadyToSend.front());
        requestsReadyToSend.pop_front();
        const bool isSent = ProcessSendRequest(action);
        // While the manager is disabled, `OnRequestComplete` doesn't count the end of a request. So its beginning isn't
        // counted here either.
        if (isSent && enabled)
            ++inProgressCounts[action.requestParams->GetRequestHash()];
    }
}

// Returns false if the request has to wait for a connection, or if sending it has thrown an exception. Only in the
// second case, the request is dropped.
bool RequestControlFlowManager::ProcessSendRequest(const RequestAction& action) {
    try {
        return action.sendMessage();
    } catch (const std::exception& error) {
        Logging::LogError("Error sending remote request {0}: {1}", action.requestParams->path, error);
        // While the manager is enabled, most requests have waited in a queue. The log then says so, too.
        if (enabled)
            Logging::LogError("Failed to send enqueued request {0}: {1}", action.requestParams->path, error);
        onDropped(action.requestParams, error.what());
        return false;
    }
}

void RequestControlFlowManager::OnRequestComplete(RemoteRequestParams& request) {
    if (!enabled)
        return;
    const std::string hash = request.GetRequestHash();
    int* inProgressCount = inProgressCounts.Find(hash);
    if (!inProgressCount)
        return;
    --*inProgressCount;
    if (*inProgressCount == 0)
        inProgressCounts.Remove(hash);
    // `waitingRequests` contains at most one of several identical requests. More than one can be in progress, for
    // example if they were made in the same frame. The waiting one can be sent as soon as this function has run for one
    // of them.
    ReleaseWaiting(hash);
}

void RequestControlFlowManager::ReleaseWaiting(const std::string& hash) {
    if (std::optional<RequestAction> waiting = waitingRequests.Take(hash))
        requestsReadyToSend.push_back(std::move(*waiting));
}

void RequestControlFlowManager::Reset() {
    for (const std::string& hash : inProgressCounts.Keys())
        ReleaseWaiting(hash);
    inProgressCounts.Clear();
}

void RequestControlFlowManager::Clear() {
    Reset();
    requestsReadyToSend.clear();
}

} // namespace Nuvo

#include "net/request_control_flow_manager.h"

#include "foundation/logging/logging.h"

namespace Nuvo {

void RequestControlFlowManager::SetEnabled(bool enabled) {
    if (!enabled)
        Reset();
    this->enabled = enabled;
}

bool RequestControlFlowManager::SendRequest(const Ref<RemoteRequestParams>& request, SendMessageDelegate send) {
    RequestAction action{request, std::move(send)};
    if (!enabled || request->isChannelChange) {
        ProcessSendRequest(action);
        return true;
    }
    const std::string hash = request->GetRequestHash();
    const bool isIdenticalInProgress = requestsInProgressMap.Contains(hash);
    if (!isIdenticalInProgress) {
        requestsReadyToSend.push_back(std::move(action));
        return true;
    }
    const bool isFirstToWait = requestsQueueMap.TryAdd(hash, std::move(action));
    if (isFirstToWait)
        return true;
    if (request->options.once)
        onDropped(request, SAME_REQUEST_ERROR);
    else
        requestsQueueMap.At(hash).requestParams->identicalRequests.push_back(request);
    return false;
}

void RequestControlFlowManager::SendReadyRequests() {
    while (!requestsReadyToSend.empty()) {
        const RequestAction action = std::move(requestsReadyToSend.front());
        requestsReadyToSend.pop_front();
        // While the manager is disabled, `OnRequestComplete` doesn't count the end of a request. So its beginning isn't
        // counted here either.
        if (ProcessSendRequest(action) && enabled)
            ++requestsInProgressMap[action.requestParams->GetRequestHash()];
    }
}

bool RequestControlFlowManager::ProcessSendRequest(const RequestAction& action) {
    try {
        return action.sendMessage();
    } catch (const std::exception& error) {
        Logging::LogError("Error sending remote request {0}: {1}", action.requestParams->path, error);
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
    int* inProgressCount = requestsInProgressMap.Find(hash);
    if (!inProgressCount)
        return;
    --*inProgressCount;
    if (*inProgressCount == 0)
        requestsInProgressMap.Remove(hash);
    ReleaseWaiting(hash);
}

void RequestControlFlowManager::ReleaseWaiting(const std::string& hash) {
    if (std::optional<RequestAction> waiting = requestsQueueMap.Take(hash))
        requestsReadyToSend.push_back(std::move(*waiting));
}

void RequestControlFlowManager::Reset() {
    for (const std::string& hash : requestsInProgressMap.Keys())
        ReleaseWaiting(hash);
    requestsInProgressMap.Clear();
}

void RequestControlFlowManager::Clear() {
    Reset();
    requestsReadyToSend.clear();
}

} // namespace Nuvo

#include "engine/frame/routine.h"
#include "foundation/logging/logging.h"
#include "net/answer_reader.h"
#include "net/base_api.h"
#include "net/remote_client.h"
#include "net/request_control_flow_manager.h"
#include "runtime/clock.h"
#include "runtime/random.h"

namespace Nuvo {

struct WebSocketRequestParams : RemoteRequestParams {
    int id = 0;
    /// The text of the WebSocket message. A retry sends it again unchanged.
    std::string message;
};

namespace {

constexpr int statusOk = 200;
constexpr int statusRequestTimeout = 408;

/// If the message is only a close code in brackets, such as "[1006]", turns it into a sentence.
std::string ExplainIfCloseCode(const std::string& message) {
    if (!message.starts_with('[') || !message.ends_with(']'))
        return message;
    const std::optional<int32_t> code = TryParse<int32_t>(message.substr(1, message.size() - 2));
    return code ? Format("WebSocket connection closed with code [{0}]", *code) : message;
}

} // namespace

void SubscriptionResponse::Describe(Fields<SubscriptionResponse>& fields) {
    fields.Add("success", &SubscriptionResponse::success);
}

void RemoteClient::Connect(Callback<> onConnected, Callback<> onDisconnected) {
    this->onConnected = std::move(onConnected);
    this->onDisconnected = std::move(onDisconnected);
    isReconnectAllowed = true;
    OpenConnection();
}

void RemoteClient::Subscribe(const std::string& path, const RemoteParameters& data, SubscriptionSuccessCallback success,
                             RemoteFailureCallback<> failure, const RemoteCallOptions& options) {
    const auto onSuccess = WithFailureIfUnreadable(BaseAPI::Wrap(std::move(success)), failure, path);
    WebSocketRequest("SUBSCRIBE", path, data, onSuccess, std::move(failure), options);
}

void RemoteClient::Unsubscribe(const std::string& path, const RemoteParameters& data,
                               SubscriptionSuccessCallback success, RemoteFailureCallback<> failure,
                               RemoteCallOptions options) {
    options.retry = true;
    const auto onSuccess = WithFailureIfUnreadable(BaseAPI::Wrap(std::move(success)), failure, path);
    WebSocketRequest("UNSUBSCRIBE", path, data, onSuccess, std::move(failure), options);
}

void RemoteClient::PostWebSocket(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, const RemoteCallOptions& options) {
    const auto onSuccess = WithFailureIfUnreadable(std::move(success), failure, path);
    WebSocketRequest("POST", path, data, onSuccess, std::move(failure), options);
}

void RemoteClient::WebSocketRequest(std::string_view method, const std::string& path, const RemoteParameters& data,
                                    RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                    const RemoteCallOptions& options) {
    const auto request = New<WebSocketRequestParams>();
    request->path = path.starts_with('/') ? path : "/" + path;
    request->data = data;
    request->success = std::move(success);
    request->failure = std::move(failure);
    request->options = options;
    request->isChannelChange = method != "POST";
    // With `retry`, a request to join a channel is repeated even if the server refuses it. The server may not know yet
    // that the player belongs to the channel, and nobody would notice that the channel's messages are missing.
    request->keepsTrying = method == "SUBSCRIBE" && options.retry;
    request->timeout =
        TimeSpan::FromSeconds(options.overwriteTimeout >= 1 ? options.overwriteTimeout : webSocketTimeout);
    request->timestamp = Clock::Current().Monotonic();
    if (request->isChannelChange)
        WithdrawEarlierChannelChanges(*request);

    // `SendFrame` sets the id. The frame may wait before it is sent, so `data` is copied: later changes to `data` must
    // not affect the frame.
    const DictionaryRef frame{{"id", nullptr}, {"uri", request->path}, {"method", method}};
    if (data)
        frame["query"] = Value(*data).DeepClone();
    frame["headers"] = ToValue(CommonHeaders());
    requestControlFlowManager->SendRequest(request, [this, request, frame] { return SendFrame(request, frame); });
}

void RemoteClient::WithdrawEarlierChannelChanges(WebSocketRequestParams& latest) {
    // A request with "replace" lists everything that the client wants from this channel, such as certain map segments.
    const bool replacesEarlierList = latest.data && latest.data->Get("replace") == Value(true);
    const std::vector<Ref<WebSocketRequestParams>> earlierRequests = webSocketRequestParams.Values();
    for (const Ref<WebSocketRequestParams>& earlier : earlierRequests) {
        const bool concernsSameChannels =
            earlier->path == latest.path && (replacesEarlierList || earlier->EncodedData() == latest.EncodedData());
        // Only with the option `retry`, the client would send the request again.
        const bool couldUndoLatest = earlier->isChannelChange && earlier->options.retry && concernsSameChannels;
        if (!couldUndoLatest)
            continue;
        Fail(earlier, /*answer=*/nullptr, "Withdrawn");
        ForgetPending(earlier->id);
    }
}

bool RemoteClient::SendFrame(const Ref<WebSocketRequestParams>& request, const DictionaryRef& frame) {
    request->id = Random::Shared().Range(0, INT32_MAX);
    while (webSocketRequestParams.Contains(request->id))
        request->id = (request->id + 1) % INT32_MAX;
    frame["id"] = request->id;
    request->message = Json::Write(frame);

    webSocketRequestParams.Add(request->id, request);
    // With `removeProcessedKeys`, the callback doesn't receive the members of the answer that have response hooks.
    reader->SetRemovesProcessedKeys(request->id, request->options.removeProcessedKeys);
    return SendMessage(request->path, request->message);
}

void RemoteClient::ForgetPending(int id) {
    reader->SetRemovesProcessedKeys(id, /*removes=*/false);
    webSocketRequestParams.Remove(id);
}

void RemoteClient::OnSubscriptionConnected() {
    Logging::Log("{0}: WebSocket Opened", logPrefix);
    StopWebSocketRoutines();
    webSocketRoutines = {RunningRoutine::Start(this, WebSocketTimeoutRoutine()),
                         RunningRoutine::Start(this, WebSocketRetryRoutine())};
    RunAndLogErrors(this, [this] { onConnected.InvokeIfSet(); });
}

void RemoteClient::OnSubscriptionDisconnected(const std::string& message) {
    Logging::Log("{0}: WebSocket Closed: {1}", logPrefix, message);
    StopWebSocketRoutines();
    const std::vector<Ref<WebSocketRequestParams>> pendingRequests = webSocketRequestParams.Values();
    for (const Ref<WebSocketRequestParams>& request : pendingRequests) {
        // An identical request that waits for this one can now be sent.
        requestControlFlowManager->OnRequestComplete(*request);
        Fail(request, /*answer=*/nullptr, ExplainIfCloseCode(message));
        ForgetPending(request->id);
    }
    RunAndLogErrors(this, [this] { onDisconnected.InvokeIfSet(); });
}

void RemoteClient::OnSubscriptionMessaged(const SubscriptionFrame& frame) {
    if (frame.type == SubscriptionDataType::RESPONSE)
        return OnResponseFrame(frame);
    for (const auto& [uri, query] : frame.requestedCalls)
        PostWebSocket(uri, query ? RemoteParameters(*query) : RemoteParameters());
    RunHookBatch(*frame.hookBatch);
}

void RemoteClient::OnSubscriptionError(const std::string& error) const {
    if (IsSubscribing())
        Logging::LogError("{0}: WebSocket {1}", logPrefix, error);
    else
        Logging::LogWarning("{0}: WebSocket {1}\nWill try re-establishing the connection...", logPrefix, error);
}

void RemoteClient::OnResponseFrame(const SubscriptionFrame& frame) {
    const Ref<WebSocketRequestParams> request = webSocketRequestParams.Get(frame.id);
    // An identical request that waits for this one can now be sent, even if this one is repeated.
    if (request)
        requestControlFlowManager->OnRequestComplete(*request);
    if (frame.hookBatch)
        RunHookBatch(*frame.hookBatch,
                     request ? RequestView{request->path, request->data.value_or(DictionaryRef())} : RequestView());
    if (request)
        CompleteOrRetry(request, frame);
}

void RemoteClient::CompleteOrRetry(const Ref<WebSocketRequestParams>& request, const SubscriptionFrame& frame) {
    const Value* exception = Json::Select(frame.data, "exception");
    const bool isRefused = exception || frame.data.Get("success") == Value(false);
    const bool hasErrorStatus = frame.status > 0 && frame.status != statusOk;
    const bool isUnknownError = hasErrorStatus && !exception;
    // With the option `retry`, a request to join a channel keeps trying even after a refusal, because the server may
    // not know yet that the player belongs to the channel.
    const bool mustRetry =
        request->keepsTrying ? isRefused || hasErrorStatus : isUnknownError && request->HasAttemptsLeft();
    if (mustRetry)
        return request->SetupRetry();

    ForgetPending(request->id);
    if (exception) {
        for (const HookBatch& batch : frame.refusalHookBatches)
            RunHookBatch(batch);
        Fail(request, frame.data, exception->IsText() ? exception->AsText() : Json::Write(*exception));
    } else if (frame.status == statusOk) {
        // The answer may contain `"success": false`. It is left to the callback to handle this.
        Succeed(request, frame.data);
    } else {
        ReportRequestError(request->path, frame.status);
        Fail(request, frame.data, "Unknown Error");
    }
}

Routine RemoteClient::WebSocketTimeoutRoutine() {
    while (true) {
        const std::vector<Ref<WebSocketRequestParams>> pendingRequests = webSocketRequestParams.Values();
        for (const Ref<WebSocketRequestParams>& request : pendingRequests) {
            if (Clock::Current().Monotonic() < request->timestamp + request->timeout)
                continue;
            if (request->HasAttemptsLeft()) {
                // Restarts the timeout, and lets `WebSocketRetryRoutine` send the request again.
                request->SetupRetry();
                continue;
            }
            requestControlFlowManager->OnRequestComplete(*request);
            ReportRequestError(request->path, statusRequestTimeout);
            Fail(request, /*answer=*/nullptr, std::string(WEBSOCKET_REQUEST_TIMEOUT_ERROR));
            ForgetPending(request->id);
        }
        co_await Seconds(1);
    }
}

Routine RemoteClient::WebSocketRetryRoutine() {
    while (true) {
        for (const auto& [id, request] : webSocketRequestParams) {
            if (!request->retryDelay || Clock::Current().Monotonic() < request->timestamp + *request->retryDelay)
                continue;
            request->retryDelay.reset();
            Console::LogError(Format("Retrying {0} attempt #{1}", request->path, request->retryAttempts));
            SendMessage(request->path, request->message);
        }
        co_await NextFrame();
    }
}

void RemoteClient::StopWebSocketRoutines() {
    for (const Ref<RunningRoutine>& routine : std::exchange(webSocketRoutines, {}))
        routine->Stop();
}

} // namespace Nuvo

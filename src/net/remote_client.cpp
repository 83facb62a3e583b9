#include "net/remote_client.h"

#include "engine/frame/main_thread.h"
#include "foundation/logging/logging.h"
#include "net/answer_reader.h"
#include "net/client_information_provider.h"
#include "net/client_information_utility.h"
#include "net/remote_client_configuration.h"
#include "net/request_control_flow_manager.h"

namespace Nuvo {

RemoteClient::RemoteClient(Ref<RemoteClientConfiguration> hostConfig,
                           Handle<IClientInformationProvider> clientInformationProvider,
                           const RemoteClientOptions& options)
    : logPrefix(Logging::GetLogPrefix(this)), reader(std::make_shared<AnswerReader>(logPrefix)),
      requestControlFlowManager(
          std::make_unique<RequestControlFlowManager>(std::bind_front(&RemoteClient::OnRequestDropped, this))),
      hostConfig(std::move(hostConfig)), clientInformationProvider(std::move(clientInformationProvider)),
      options(options), httpTimeout(options.timeout), webSocketTimeout(options.timeout) {}

RemoteClient::~RemoteClient() {
    RemoteClient::Clean();
}

void RemoteClient::Clean() {
    onConnected = onDisconnected = nullptr;
    StopWebSocketRoutines();
    reader->hooks.Clear();
    requestControlFlowManager->Clear();
    // These are requests over the WebSocket that haven't ended yet.
    webSocketRequestParams.Clear();
    responseActionQueue.clear();
}

void RemoteClient::PerformRemoteCall(const std::string& path, const RemoteParameters& data,
                                     RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                     const RemoteCallOptions& options) {
    // Loops over a copy, so that a hook can add another one.
    for (const RemoteCallMiddleWare& hook : std::vector(prehooks))
        hook(path, data);

    success = WithFailureIfUnreadable(std::move(success), failure, path);
    if (!posthooks.empty()) {
        success = WithPosthooks(std::move(success), "success", path, data);
        failure = WithPosthooks(std::move(failure), "failure", path, data);
    }

    // A call that must not take effect twice always uses HTTP. Only over HTTP can the server recognise a repeated call,
    // and only there does the client know whether a call was sent.
    const bool isWebSocketOpen = IsSubscribing();
    if (isWebSocketOpen && AllowUseExistingConnection() && options.useExistingConnection && !options.mustTakeEffectOnce)
        WebSocketRequest("POST", path, data, std::move(success), std::move(failure), options);
    else
        PostHttp(path, data, std::move(success), std::move(failure), options);
}

template <class... Args>
Completion<void(Args...)> RemoteClient::WithPosthooks(Completion<void(Args...)> callback, std::string_view callbackName,
                                                      const std::string& path, const RemoteParameters& data) {
    // A `Completion` keeps its owner in memory. So this one has no owner: an unfinished call would otherwise keep the
    // client in memory. It can still capture `this`, because only the client itself runs it.
    return [this, callback = std::move(callback), callbackName, path, data](Args... arguments) {
        try {
            callback(arguments...);
        } catch (const std::exception& error) {
            LogCallbackError(error, callbackName, path);
        }
        // Loops over a copy, so that a hook can add another one.
        for (const RemoteCallMiddleWare& hook : std::vector(posthooks))
            hook(path, data);
    };
}

RemoteSuccessCallback<> RemoteClient::WithFailureIfUnreadable(RemoteSuccessCallback<> success,
                                                              RemoteFailureCallback<> failure,
                                                              const std::string& path) const {
    if (!success)
        return nullptr;
    return [this, success = std::move(success), failure = std::move(failure), path](const Value& answer) {
        const auto reportUnreadableAnswer = [&](const std::exception& error) {
            LogCallbackError(error, "success", path);
            failure(answer, std::string(UNREADABLE_ANSWER_ERROR));
        };
        try {
            success(answer);
        } catch (const UnreadableAnswerError& error) {
            reportUnreadableAnswer(error);
        } catch (const NullReferenceError& error) {
            // The success callback has used a null reference. If the server's answer was empty, this is the likely
            // cause, so the call counts as failed. Otherwise, the error is thrown again.
            if (!answer.IsNull())
                throw;
            reportUnreadableAnswer(error);
        }
    };
}

void RemoteClient::LogCallbackError(const std::exception& error, std::string_view callbackName,
                                    const std::string& path) const {
    Logging::LogException(error, "{0}: Error triggering {1} callback for {2}\n{3}\n{4}", logPrefix, callbackName, path,
                          error, StackTraceOf(error));
}

void RemoteClient::Succeed(const Ref<RemoteRequestParams>& request, const Value& answer) {
    responseActionQueue.push_back([request, answer] { request->success.RunOnce(answer); });
    for (const Ref<RemoteRequestParams>& twin : request->identicalRequests)
        Succeed(twin, answer);
}

void RemoteClient::Fail(const Ref<RemoteRequestParams>& request, const Value& answer, const std::string& message) {
    // Refusals are logged here, since not every caller does so. Only the message is logged, because the parameters and
    // the rest of the answer may contain credentials.
    if (!answer.IsNull())
        Logging::Log("{0}: {1} was refused: {2}", logPrefix, request->path, message);
    responseActionQueue.push_back([this, request, answer, message] {
        try {
            request->failure.RunOnce(answer, message);
        } catch (const std::exception& error) {
            LogCallbackError(error, "failure", request->path);
        }
    });
    for (const Ref<RemoteRequestParams>& twin : request->identicalRequests)
        Fail(twin, answer, message);
}

void RemoteClient::ReportRequestError(const std::string& url, int status) {
    responseActionQueue.push_back([this, url, status] { requestErrorMetricCallback.InvokeIfSet(url, status); });
}

void RemoteClient::ReportDelayedCall(const std::string& path, const RemoteParameters& data) {
    responseActionQueue.push_back([this, path, data] { onCallDelayed.InvokeIfSet(path, data); });
}

void RemoteClient::ReportLostAnswer(const std::string& path, const RemoteParameters& data) {
    responseActionQueue.push_back([this, path, data] { onAnswerLost.InvokeIfSet(path, data); });
}

void RemoteClient::OnRequestDropped(const Ref<RemoteRequestParams>& request, const std::string& message) {
    // Delays the failure callback. If it ran here and made the same call again, that call could be dropped immediately
    // too, and this would never end.
    MainThread::Post([client = Handle(this), request, message] {
        if (client)
            client->Fail(request, /*answer=*/nullptr, message);
    });
}

void RemoteClient::ProcessResponseActions() {
    // Keeps this client in memory, even if an action drops the last other reference to it.
    const Ref<RemoteClient> keepAlive = this;
    while (!responseActionQueue.empty()) {
        const std::function<void()> action = std::move(responseActionQueue.front());
        responseActionQueue.pop_front();
        try {
            action();
        } catch (const std::exception& error) {
            Logging::LogException(error, "Unable to process response action");
        }
    }
}

void RemoteClient::SendReadyRequests() {
    requestControlFlowManager->SendReadyRequests();
}

void RemoteClient::SetRequestFlowManagerEnabled(bool enabled) {
    requestControlFlowManager->SetEnabled(enabled);
}

void RemoteClient::ResetRequestFlowManager() {
    requestControlFlowManager->Reset();
}

int RemoteClient::AppPort() const {
    return Secure() ? hostConfig->appServerSecurePort : hostConfig->appServerInsecurePort;
}

int RemoteClient::SubscriptionPort() const {
    return hostConfig->subscriptionServerPort;
}

std::string RemoteClient::AssembleCompleteUrl(const std::string& path) const {
    return Format("{0}://{1}:{2}/{3}", Secure() ? "https" : "http", hostConfig->AppServerUrl(), AppPort(), path);
}

std::string RemoteClient::AssembleSubscriptionUrl() const {
    return Format("{0}://{1}:{2}", hostConfig->useSecureWebSocket ? "wss" : "ws", hostConfig->SubscriptionServerUrl(),
                  SubscriptionPort());
}

Dictionary<std::string, std::string> RemoteClient::CommonHeaders() const {
    Dictionary<std::string, std::string> headers;
    if (const std::string deviceLocale = ClientInformationUtility::GetLocale().value_or(""); !deviceLocale.empty())
        headers.Set("Accept-Language", deviceLocale);
    if (const std::string gameLanguage = ClientInformationProvider().Locale(); !gameLanguage.empty())
        headers.Set("Application-Language", gameLanguage);
    for (const auto& [name, value] : customHeaders)
        headers.Set(name, value);
    return headers;
}

} // namespace Nuvo

#include "net/http_socket_remote_client.h"

#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "net/answer_reader.h"
#include "net/client_information_provider.h"
#include "net/http_form.h"
#include "net/http_request_tracker.h"
#include "net/remote_client_configuration.h"
#include "net/remote_client_utility.h"
#include "net/request_control_flow_manager.h"
#include "platform/network/network.h"
#include "runtime/clock.h"
#include "runtime/random.h"

#include <algorithm>
#include <random>
#include <thread>

namespace Nuvo {
namespace {

constexpr const char* connectionErrorMessage = "A connection error occurred.  Please try again.";
const LocalizedString stillOnItsWayMessage = "The game is still working on this. Please wait a moment.";
/// The error message for a call that must not take effect twice, such as a payment, if its answer was lost and the
/// client can't safely repeat it.
const LocalizedString mayHaveWorkedMessage =
    "The server hasn't answered, but this may have worked. Please check before you try again.";
/// For how many seconds, at most, the client remembers a call that ended without a valid answer. If the player makes
/// the same call again meanwhile, the client sends the same idempotency key, so that the server doesn't serve both
/// calls.
constexpr double rememberUnansweredSeconds = 60;

std::string DescribeCancellation(HttpOutcome outcome) {
    switch (outcome) {
    case HttpOutcome::ConnectionTimedOut: return "Connection timed out";
    case HttpOutcome::TimedOut: return "Processing the request timed out";
    default: return "Request aborted";
    }
}

/// Returns "game/hero/" for "game/hero/hire/".
std::string_view FolderOf(std::string_view path) {
    return path.substr(0, path.find_last_of('/', path.size() - 2) + 1);
}

bool IsTransportFailure(const HttpAnswer& answer) {
    return answer.response.outcome != HttpOutcome::Finished;
}

/// Whether the answer comes from a gateway that can't reach the server. This is only a temporary problem.
bool IsFromGateway(const HttpAnswer& answer) {
    constexpr int badGateway = 502, gatewayTimeout = 504;
    return answer.response.status >= badGateway && answer.response.status <= gatewayTimeout &&
           !RemoteClientUtility::IsRefusal(answer.data);
}

/// Whether the answer shows that the server has either served or refused the call.
bool ShowsOutcomeOfCall(const HttpAnswer& answer) {
    if (IsTransportFailure(answer) || IsFromGateway(answer))
        return false;
    const int status = answer.response.status;
    const bool isRefusal = status >= 400 && status < 500;
    return answer.response.HasSuccessStatus() ? !answer.isGarbled : isRefusal || answer.data.IsDictionary();
}

} // namespace

struct HttpSocketRemoteClient::HttpRequestParams : RemoteRequestParams {
    std::string originalPath;
    /// The idempotency key, by which the server recognises a repeated call that it has already served. Empty if the
    /// server doesn't support such keys.
    std::string idempotencyKey;
    /// Whether an attempt was sent but got no valid answer. The server may have served it.
    bool wasAnyAnswerLost = false;

    /// Whether the call must not take effect twice, but has no idempotency key. The client may then repeat it only if
    /// the server can't have served it.
    bool MustBeSentOnce() const { return options.mustTakeEffectOnce && idempotencyKey.empty(); }
    bool MustRepeatAfter(const HttpAnswer& answer) const;
};

bool HttpSocketRemoteClient::HttpRequestParams::MustRepeatAfter(const HttpAnswer& answer) const {
    // Some calls aren't repeated if the server may have served an attempt, because they could take effect twice.
    if (IsTransportFailure(answer))
        return HasAttemptsLeft() && !(MustBeSentOnce() && wasAnyAnswerLost);
    if (!keepsTrying || ShowsOutcomeOfCall(answer))
        return false;
    // Repeats the call after each error of a gateway, because such errors are temporary. But a server that sends
    // invalid answers may never recover, so the number of attempts is then limited, in spite of `keepsTrying`.
    return IsFromGateway(answer) || retryAttempts < FAILURE_RETRY_TIMES;
}

HttpSocketRemoteClient::HttpSocketRemoteClient(Ref<RemoteClientConfiguration> hostConfig,
                                               Handle<IClientInformationProvider> clientInformationProvider,
                                               const RemoteClientOptions& options)
    : RemoteClient(std::move(hostConfig), std::move(clientInformationProvider), options),
      http(Network::Current().CreateHttpClient()), requestTracker(New<HttpRequestTracker>()),
      idempotencyKeyPrefix(Random(std::random_device{}()).NextUuid()) {
    if (HostConfig()->validateSSLCertificate) {
        // This only writes to the log. `TlsSettingsFor` has the settings with which connections check the certificate.
        Logging::Log("{0}: Creating Nuvo certificate verifier for domain: {1}", logPrefix,
                     HostConfig()->appServerHostHeader);
    }
}

HttpSocketRemoteClient::~HttpSocketRemoteClient() = default;

void HttpSocketRemoteClient::Clean() {
    // Keeps this client in memory, even if the callbacks that are dropped here have the last other reference to it.
    const Ref<RemoteClient> keepAlive = this;
    RemoteClient::Clean();
    calls.Clear();
    webSocket = nullptr;
    connections.Clear();
    messageQueue.clear();
}

void HttpSocketRemoteClient::RemoveIdleConnections() {
    http->CloseIdleConnections();
}

Url HttpSocketRemoteClient::ParseUrl(const std::string& text) const {
    if (std::optional<Url> url = Url::TryParse(text))
        return std::move(*url);
    Logging::LogError("{0}: Invalid URL: {1}", logPrefix, text);
    throw FormatError("Invalid URL: " + text);
}

TlsSettings HttpSocketRemoteClient::TlsSettingsFor(const Url& url) const {
    const RemoteClientConfiguration& config = *HostConfig();
    // The certificate is always checked. Usually, it must be valid for the host of the URL, and `serverName` is empty.
    // But most certificates are issued for names. So if the game server has a numeric address, the setting
    // `validateSSLCertificate` can demand a certificate for the name `appServerHostHeader` instead.
    const bool isAppServerAddress = url.host == config.appServerDomain && url.HasNumericHost();
    return {.certificate = config.certificate,
            .serverName = config.validateSSLCertificate && isAppServerAddress ? config.appServerHostHeader : ""};
}

void HttpSocketRemoteClient::PostHttp(const std::string& path, const RemoteParameters& data,
                                      RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                      const RemoteCallOptions& options) {
    const auto call = New<HttpRequestParams>();
    call->originalPath = path;
    call->path = AssembleCompleteUrl(path);
    call->data = data;
    call->success = std::move(success);
    call->failure = std::move(failure);
    call->options = options;
    call->timeout = TimeSpan::FromSeconds(options.overwriteTimeout >= 1 ? options.overwriteTimeout : HttpTimeout());
    // With an idempotency key, a repeated call doesn't take effect twice. So a call with `mustTakeEffectOnce` can be
    // repeated until the server answers.
    call->keepsTrying = options.mustTakeEffectOnce && HostConfig()->idempotencyKeysEnabled;
    if (call->keepsTrying && IsAlreadyBeingRepeated(*call))
        return Fail(call, DictionaryRef{{"exception", stillOnItsWayMessage.ToString()}}, stillOnItsWayMessage);
    if (HostConfig()->idempotencyKeysEnabled)
        call->idempotencyKey = IdempotencyKeyFor(*call);

    HttpRequest request = GetRemoteRequest(*call);
    if (Async()) {
        // The manager may delay the call, for example because an identical one is in progress.
        requestControlFlowManager->SendRequest(call, [this, call, request = std::move(request)]() mutable {
            SendHttpRequest(call, std::move(request));
            return /*isSent=*/true;
        });
        return;
    }
    const std::shared_ptr<HttpTransfer> transfer = SendHttpRequest(call, std::move(request));
    while (transfer->Progress() != HttpProgress::Ended) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        requestTracker->CancelLateRequests();
    }
}

std::string HttpSocketRemoteClient::IdempotencyKeyFor(HttpRequestParams& call) {
    const TimeSpan now = Clock::Current().Monotonic();
    unansweredCalls.RemoveWhere([&](const std::string&, const UnansweredCall& earlier) {
        return (now - earlier.time).TotalSeconds() > rememberUnansweredSeconds;
    });
    // If `unansweredCalls` contains the same call, uses its key again, so that both together take effect only once.
    // Usually there are no unanswered calls, and the call's hash isn't needed here.
    if (!unansweredCalls.IsEmpty()) {
        if (const std::optional<UnansweredCall> earlier = unansweredCalls.Take(call.GetRequestHash()))
            return earlier->key;
    }
    return Format("{0}-{1}", idempotencyKeyPrefix, ++keyCount);
}

void HttpSocketRemoteClient::RememberUnanswered(HttpRequestParams& call) {
    unansweredCalls.Set(call.GetRequestHash(), {call.idempotencyKey, Clock::Current().Monotonic(), call.originalPath,
                                                call.options.mustTakeEffectOnce});
}

// Forgets the unanswered calls that `call` may have undone. These are the calls whose path is in the same folder as
// that of `call`, except calls with the option `mustTakeEffectOnce`, such as payments.
//
// If the player soon repeats an unanswered call, the client sends the same idempotency key, so that the call takes
// effect only once. But the player may have undone the first call in between: they put an item on, take it off and put
// it on again. Then the last call must count as a new one.
void HttpSocketRemoteClient::ForgetCallsUndoneBy(const HttpRequestParams& call) {
    unansweredCalls.RemoveWhere([&](const std::string&, const UnansweredCall& earlier) {
        return !earlier.mustTakeEffectOnce && FolderOf(earlier.path) == FolderOf(call.originalPath);
    });
}

bool HttpSocketRemoteClient::IsAlreadyBeingRepeated(HttpRequestParams& call) const {
    return std::ranges::any_of(calls, [&](const Ref<HttpRequestParams>& other) {
        return other->keepsTrying && other->retryAttempts > 0 && other->GetRequestHash() == call.GetRequestHash();
    });
}

HttpRequest HttpSocketRemoteClient::GetRemoteRequest(const HttpRequestParams& call) const {
    const RemoteClientConfiguration& config = *HostConfig();
    const IClientInformationProvider& provider = ClientInformationProvider();

    const std::string& wholeUrl = call.path;
    HttpRequest request{.url = ParseUrl(wholeUrl), .body = call.data ? EncodeForm(*call.data) : ""};
    request.tls = TlsSettingsFor(request.url);
    // The HTTP client can send a request again by itself if a kept-alive connection closes before the server responds.
    request.resendLimit = call.options.retry && !call.MustBeSentOnce() ? RemoteRequestParams::FAILURE_RETRY_TIMES : 0;

    HttpHeaders& headers = request.headers;
    headers.Set("User-Agent", Format("nuvo bundle_id={0} version={1}", provider.BundleId(), provider.ClientVersion()));
    headers.Set("Content-Type", "application/x-www-form-urlencoded;charset=utf-8");
    headers.Set("Accept", "application/json");
    if (!config.appServerHostHeader.empty())
        headers.Set("Host", config.appServerHostHeader);
    for (const auto& [header, value] : config.appServerHeaders)
        headers.Set(header, value);
    if (const std::optional<std::string> token = provider.AccessToken()) {
        headers.Set("Authorization", "Bearer id=" + *token);
        headers.Set("PloverAuthToken", "Bearer id=" + *token);
    }
    for (const auto& [name, value] : CommonHeaders())
        headers.Set(name, value);
    // This comes after the configured headers, so that these can't change the type of a call with data.
    if (call.data)
        headers.Set("Content-Type", "application/x-www-form-urlencoded");
    if (!call.idempotencyKey.empty())
        headers.Set("Idempotency-Key", call.idempotencyKey);
    return request;
}

std::shared_ptr<HttpTransfer> HttpSocketRemoteClient::SendHttpRequest(const Ref<HttpRequestParams>& call,
                                                                      HttpRequest request) {
    const auto onEnded = [client = Handle(this), call = Handle<HttpRequestParams>(call),
                          reader = reader](HttpResponse response) {
        // This runs on the network thread, so the main thread needn't parse the answer.
        HttpAnswer parsedAnswer = reader->ReadResponse(std::move(response));
        MainThread::Post([client, call, answer = std::move(parsedAnswer)] {
            if (client && call)
                client.Lock()->OnAttemptEnded(call, answer);
        });
    };
    std::shared_ptr<HttpTransfer> transfer = http->Send(std::move(request), onEnded);
    calls.Add(call);
    const double maxSecondsToFirstByte = call->options.overwriteAbortDelay;
    requestTracker->AddRequest(transfer, call->timeout, maxSecondsToFirstByte);
    return transfer;
}

// An attempt ends with an answer, or with a failure to get one.
void HttpSocketRemoteClient::OnAttemptEnded(const Ref<HttpRequestParams>& call, const HttpAnswer& answer) {
    requestControlFlowManager->OnRequestComplete(*call);
    const std::string failure = IsTransportFailure(answer) ? LogAndDescribeFailure(*call, answer.response) : "";
    call->wasAnyAnswerLost |= answer.response.wasSent && !ShowsOutcomeOfCall(answer);
    if (call->MustRepeatAfter(answer))
        return Repeat(call);

    calls.Remove(call);
    if (call->wasAnyAnswerLost)
        ReportLostAnswer(call->originalPath, call->data);
    // If the player soon repeats an unanswered call, it gets the same idempotency key, so this remembers the call. But
    // an answered call may have undone earlier ones, for example by taking off an item. Putting it on again then needs
    // a new key, so such earlier calls are forgotten.
    if (ShowsOutcomeOfCall(answer))
        ForgetCallsUndoneBy(*call);
    else if (!call->idempotencyKey.empty())
        RememberUnanswered(*call);
    if (IsTransportFailure(answer))
        ReportRequestError(call->path, answer.response.status);
    // A call that must be sent only once isn't repeated after a lost answer, so the client can't know whether it
    // worked.
    const bool mayHaveWorked = call->MustBeSentOnce() && call->wasAnyAnswerLost;
    if (mayHaveWorked)
        Fail(call, /*answer=*/nullptr, mayHaveWorkedMessage);
    else if (IsTransportFailure(answer))
        Fail(call, /*answer=*/nullptr, failure);
    else
        OnAnswered(call, answer);
}

void HttpSocketRemoteClient::Repeat(const Ref<HttpRequestParams>& call) {
    if (call->keepsTrying && call->retryAttempts == 0)
        ReportDelayedCall(call->originalPath, call->data);
    RunningRoutine::Start(call, RetryRequest(call));
}

void HttpSocketRemoteClient::OnAnswered(const Ref<HttpRequestParams>& call, const HttpAnswer& answer) {
    if (!answer.response.HasSuccessStatus()) {
        for (const HookBatch& batch : answer.hookBatches)
            RunHookBatch(batch, /*request=*/{});
        // The status text is optional, so a response may only have a status code.
        const std::string& status = answer.response.statusText;
        const std::string reason = status.empty() ? connectionErrorMessage : status;
        // A gateway has answered in place of the server, so there is no answer for the caller.
        if (IsFromGateway(answer))
            return Fail(call, /*answer=*/nullptr, reason);
        const DictionaryRef data = answer.data.IsDictionary() ? answer.data.AsDictionary() : DictionaryRef();
        data.Set(RemoteClientUtility::STATUS_KEY, answer.response.status);
        Fail(call, data, answer.data.Get("exception").AsOr(reason));
    } else if (answer.isGarbled) {
        Fail(call, /*answer=*/nullptr, std::string(UNREADABLE_ANSWER_ERROR));
    } else {
        for (const HookBatch& batch : answer.hookBatches)
            RunHookBatch(batch, RequestView{"/" + call->originalPath, call->data.value_or(DictionaryRef())});
        Succeed(call, answer.data);
    }
}

// Returns the message for the player.
std::string HttpSocketRemoteClient::LogAndDescribeFailure(const RemoteRequestParams& call,
                                                          const HttpResponse& response) const {
    constexpr std::string_view pattern = "{0}: HTTP Error: {1}\nHTTP Request Uri: {2}";
    if (response.outcome != HttpOutcome::Error) {
        std::string message = DescribeCancellation(response.outcome);
        Logging::LogError(pattern, logPrefix, message, call.path);
        return message;
    }

    const std::string& errorText = response.error;
    const bool isErrorKnown = !errorText.empty();
    const std::string& detail = response.errorDetail.empty() ? errorText : response.errorDetail;
    // A known error, such as a lost connection, isn't a fault of the program. So it is only a warning, and so is an
    // unknown error if the call has attempts left.
    if (isErrorKnown || call.HasAttemptsLeft())
        Logging::LogWarning(pattern, logPrefix, isErrorKnown ? detail : "Unknown error", call.path);
    else
        Logging::LogError(pattern, logPrefix, "Unknown error", call.path);
    // The details of a TLS error say nothing to the player.
    return isErrorKnown && !Contains(errorText, tlsErrorText) ? errorText : connectionErrorMessage;
}

// This routine belongs to the call. So it ends if `Clean` drops the call in the meantime.
Routine HttpSocketRemoteClient::RetryRequest(Handle<HttpRequestParams> call) {
    call->SetupRetry();
    co_await RealSeconds(call->retryDelay->TotalSeconds());
    co_await Until([] { return !FrameLoop::IsPaused(); });
    try {
        SendHttpRequest(call, GetRemoteRequest(*call));
    } catch (const std::exception& error) {
        Logging::LogError("Error sending remote request {0}: {1}", call->path, error);
        Fail(call, /*answer=*/nullptr, error.what());
        calls.Remove(call);
    }
}

} // namespace Nuvo

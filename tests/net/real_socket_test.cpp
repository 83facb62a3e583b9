/*
 * Runs the remote client against a local test server over real connections, to check how it
 * handles TLS, retries, web sockets, reused connections and its own destruction. A test starts the
 * server and a client configured for it, injects faults or changes the configuration, and then
 * runs frames until enough has been recorded in `events`. It compares these events with the
 * requests that arrived at the server. Name look-ups of the whole program pass through a
 * replacement here, which can hold one of them up.
 */
#include "engine/frame/main_thread.h"
#include "runtime/files.h"
#include "tests/localserver/test_server.h"
#include "tests/net/remote_fixture.h"

#include <dlfcn.h>
#include <netdb.h>

#include <future>
#include <semaphore>

namespace {

constexpr const char* silentServer = "silent.test";
// The number of look-ups that are blocked right now. It is atomic because look-ups run while the
// test's own thread reads it.
std::atomic<int> silentLookUps = 0;
std::counting_semaphore<> givenUp{0};

} // namespace

/// Replaces the function of the C library. A look-up of `silentServer` blocks until the test releases `givenUp`, as if
/// no name server answered. Other names are looked up as usual.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // `RTLD_NEXT` finds the next definition after this one, which is the C library's. Calling
    // `getaddrinfo` by its name would end up here again.
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    // The name may be null, as when only a service is looked up, and a `string_view` can't be made
    // from null. So that is tested first.
    if (!name || std::string_view(name) != silentServer)
        return real(name, service, hints, found);
    ++silentLookUps;
    // The look-up takes until the test releases `givenUp`, or 20 seconds if the test fails before that.
    (void)givenUp.try_acquire_for(std::chrono::seconds(20));
    --silentLookUps;
    // Reports a temporary failure. `found` stays unset, as callers may read it only after success.
    return EAI_AGAIN;
}

namespace Nuvo {
namespace {

using LocalServer::Fault;
using LocalServer::Server;
using LocalServer::TestServer;
using testing::AllOf, testing::ElementsAre, testing::ElementsAreArray, testing::EndsWith, testing::Eq,
    testing::HasSubstr, testing::IsEmpty, testing::Matcher, testing::Not, testing::PrintToStringParamName,
    testing::SizeIs, testing::StartsWith, testing::ValuesIn, testing::WithParamInterface;

const std::string path = "game/test/";
const std::string channel = "game/subscribe/notices/";

class RealSockets : public RemoteFixture {
protected:
    // Sets up the server, the configuration, a player and the client, in this order, as each needs
    // the one before. Tests may change `config` afterwards, and the client's next call or
    // connection follows the change. A second call replaces both server and client.
    void Start(std::vector<std::string> certifiedNames = {Server::host}) {
        server.emplace(LocalServer::ServerOptions{.hostNames = std::move(certifiedNames), .isQuiet = true});
        server->Answer(path, {{"gold", 1}});
        config = RemoteClientConfiguration::Load(server->WriteClientConfiguration());
        certificate = ReadFile(server->CertificateFile());
        // The configuration has read the certificate, so the client must not need the file any more.
        std::filesystem::remove(server->CertificateFile());
        information.accessToken = server->CreatePlayer().accessToken;
        CreateClient();
        Watch("gold");
    }

    // Waits for at least `count` events but returns all that were recorded, so a comparison with a
    // list of exactly `count` also finds surplus ones.
    std::vector<std::string> AwaitEvents(size_t count) {
        EXPECT_TRUE(RunUntil([&] { return events.size() >= count; }));
        return TakeEvents();
    }

    // Counts all requests for this path since the server started, not only new ones. Callers that
    // send repeatedly must pass a running total.
    void AwaitRequests(const std::string& requested, size_t count) {
        EXPECT_TRUE(RunUntil([&] { return server->Requests(requested).size() >= count; }));
    }

    void Open() {
        Connect();
        EXPECT_THAT(AwaitEvents(1), ElementsAre("connected"));
    }

    std::optional<TestServer> server;
    std::string certificate;
};

// One row of the fault table: how to cause the fault, and what the client and the server should
// have seen at the end.
struct HttpFault {
    std::string name;
    // Runs after `Start` and before the call, so it can change a server and a configuration that
    // are in use.
    std::function<void(TestServer&, RemoteClientConfiguration&)> arrange;
    Matcher<std::string> failure;
    /// Whether the call fails because no complete answer arrives. The client then makes four attempts. After any other
    /// failure, it makes only one.
    bool isOfTransport;
    // How many requests the server receives in total. It is 0 where the connection fails before a
    // request can be sent, even though the client makes four attempts.
    size_t requestsArrived;
    std::string certifiedName = Server::host;
    // Whether an attempt ends only once the test moves the clock on by the client's time-out.
    bool needsTimeOut = false;
    /// The text that the hook for the member "gold" records in `events`. Null if the answer doesn't make the hook run.
    std::optional<std::string> hooked = {};
};

// GoogleTest finds this function by the type of its argument, and `PrintToStringParamName` uses it
// to name the tests. The names must therefore be unique and consist of letters, digits and
// underscores.
void PrintTo(const HttpFault& fault, std::ostream* stream) {
    *stream << fault.name;
}

auto Injecting(Fault fault) {
    return [fault](TestServer& server, RemoteClientConfiguration&) { server.Inject(path, fault, Server::always); };
}

std::vector<HttpFault> HttpFaults() {
    const std::string tlsFailure = "A connection error occurred.  Please try again.";
    // "WrongHostName" arranges nothing, because its certificate is already issued for another
    // name. "ServerException" leaves out `isOfTransport`, which is then false. Its answer has the
    // status 500 but still carries data, so the hook for "gold" is expected to run.
    return {
        {"RefusedConnection", [](auto& server, auto&) { server.SetOnline(false); }, HasSubstr("connect"), true, 0},
        {"UntrustedCertificate", [](auto&, auto& config) { config.certificate.clear(); }, EndsWith(tlsFailure), true,
         0},
        {"WrongHostName", [](auto&, auto&) {}, EndsWith(tlsFailure), true, 0, "elsewhere.test"},
        {"TimeOut", Injecting(Fault::Delay()), EndsWith("Processing the request timed out"), true, 4, Server::host,
         true},
        {"DroppedInTheBody", Injecting(Fault::DropInBody()), StartsWith("call failed: "), true, 4},
        {.name = "ServerException",
         .arrange = Injecting(Fault::Answer(500, R"({"exception": "No gold", "data": {"gold": 0}})")),
         .failure = Eq("call failed: No gold"),
         .requestsArrived = 1,
         .hooked = "gold=0"},
        {"BareErrorStatus", Injecting(Fault::Answer(503)), Eq("call failed: Service Unavailable"), false, 1},
        {"GarbageBody", Injecting(Fault::Garble()), EndsWith("could not be read."), false, 1},
    };
}

class HttpFaultTable : public RealSockets, public WithParamInterface<HttpFault> {
protected:
    /// Returns how many attempts have ended without a complete answer. The client logs one line with "HTTP Error" for
    /// each.
    int FailedAttempts() {
        // Taking the lines removes them from the log, so the count is kept in a member and grows
        // over several calls. None of these lines may contain the access token.
        for (const auto& lines : {log.TakeWarnings(), log.TakeErrors()}) {
            for (const std::string& line : lines) {
                failedAttempts += Contains(line, "HTTP Error");
                EXPECT_THAT(line, Not(HasSubstr(*information.accessToken)));
            }
        }
        return failedAttempts;
    }

    void AwaitFailureOfAttempt(int attempt) {
        if (GetParam().needsTimeOut) {
            // The request must have arrived before the clock moves. Otherwise the time could pass
            // before this attempt has begun, and the attempt wouldn't time out.
            AwaitRequests(path, attempt);
            clock.AdvanceSeconds(client->HttpTimeout());
        }
        // The count must match exactly, so an attempt too many makes this fail as well.
        EXPECT_TRUE(RunUntil([&] { return FailedAttempts() == attempt; }));
    }

    int failedAttempts = 0;
};

TEST_P(HttpFaultTable, TheCallEndsWithOneFailureAfterItsHooksAndRetries) {
    const HttpFault& fault = GetParam();
    Start({fault.certifiedName});
    fault.arrange(*server, *config);
    client->SetRequestErrorMetricCallback([this](const std::string&, int) { Record("metric"); });
    client->AddRemoteCallPosthook([this](const std::string&, const RemoteParameters&) { Record("posthook"); });
    Call(path, {}, {.retry = true});

    if (fault.isOfTransport) {
        int attempt = 1;
        // The waits between the four attempts. For the first, no new request may be built after
        // 2.45 seconds, and exactly one must be built at 2.55 seconds.
        for (const double wait : {2.5, 4.5, 5.5}) {
            AwaitFailureOfAttempt(attempt++);
            const int built = information.requestsBuilt;
            RunSeconds(wait - 0.05);
            EXPECT_EQ(information.requestsBuilt, built);
            clock.AdvanceSeconds(0.1);
            RunFrames();
            EXPECT_EQ(information.requestsBuilt, built + 1);
        }
        // The loop has left `attempt` at 4, the last one, after which no wait follows.
        AwaitFailureOfAttempt(attempt);
    }

    std::vector<Matcher<std::string>> expected{fault.failure, Eq("posthook")};
    // An event comes before the failure only in some cases: the metric if the transport failed, or
    // the hook's text if the answer had data. "BareErrorStatus" has neither and expects just the
    // failure and the posthook.
    if (fault.isOfTransport || fault.hooked)
        expected.insert(expected.begin(), Eq(fault.hooked.value_or("metric")));
    EXPECT_TRUE(RunUntil([&] { return events.size() >= expected.size(); }));
    // This is far longer than the longest wait of 5.5 seconds, so a fifth attempt or a repeated
    // event would show up in the checks below.
    RunSeconds(30);
    EXPECT_THAT(events, ElementsAreArray(expected));
    EXPECT_EQ(FailedAttempts(), fault.isOfTransport ? 4 : 0);
    EXPECT_THAT(server->Requests(path), SizeIs(fault.requestsArrived));
}

INSTANTIATE_TEST_SUITE_P(RealSockets, HttpFaultTable, ValuesIn(HttpFaults()), PrintToStringParamName());

TEST_F(RealSockets, TheSocketDoesNotOpenToAServerThatItCannotReachOrTrust) {
    const auto expectNoConnection = [&](const std::string& reason) {
        // Subscribing before connecting leaves a request pending, whose failure then carries the
        // reason why the socket didn't open.
        client->Subscribe(channel, {}, {}, Failure());
        Connect();
        EXPECT_THAT(AwaitEvents(2),
                    ElementsAre("disconnected", AllOf(HasSubstr("closed on error: "), HasSubstr(reason))));
        EXPECT_THAT(server->Requests(), IsEmpty());
    };
    Start({"elsewhere.test"});
    expectNoConnection("certificate verify failed");
    config->subscriptionServerDomain = "localhost";
    expectNoConnection("certificate verify failed");
    Start();
    config->certificate.clear();
    expectNoConnection("certificate verify failed");
    server->SetOnline(false);
    expectNoConnection("refused");
}

TEST_F(RealSockets, ASocketThatEndsFailsItsPendingRequestsAndCanOpenAgain) {
    // The functions use `server` and `client` only when they are called, so the table can be built
    // before `Start`. 1000 and 1011 are the standard WebSocket codes for a normal closure and an
    // error in the server.
    const std::pair<std::function<void()>, std::string> endings[] = {
        {[&] { server->CloseSockets(1000, "Bye"); }, "[NormalClosure] Bye"},
        {[&] { server->CloseSockets(1011); }, "WebSocket closed on error: Server Side Exception"},
        {[&] { server->DropSockets(); }, "WebSocket closed on error: "},
        {[&] { client->Disconnect(/*mayReconnect=*/true); }, "[NormalClosure] "},
    };
    Start();
    // The server holds back its answers, so both requests of each round are still pending when the
    // socket ends.
    server->Inject(channel, Fault::Delay(), Server::always);
    size_t sent = 0;
    for (const auto& [end, message] : endings) {
        Open();
        client->Subscribe(channel, {}, {}, Failure("first"));
        client->Unsubscribe(channel, {}, {}, Failure("second"));
        // Both requests must have reached the server before the ending, so that it meets requests
        // already sent. `sent` grows by 2 each round because the server's list isn't cleared.
        AwaitRequests(channel, sent += 2);
        end();
        EXPECT_THAT(AwaitEvents(3), ElementsAre("disconnected", StartsWith("first failed: " + message),
                                                StartsWith("second failed: " + message)));
        EXPECT_FALSE(client->IsSubscribing());
    }
    // Requests that have failed must not fail a second time later, for instance by a time-out.
    RunSeconds(30);
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(RealSockets, PushesKeepTheirOrderWhileHooksChange) {
    Start();
    Open();
    client->Subscribe(channel, {}, [this](const Ref<SubscriptionResponse>& r) { Record(ToText(r->success)); });
    EXPECT_THAT(AwaitEvents(1), ElementsAre("True"));

    std::vector<std::string> expected;
    for (int i = 0; i < 100; ++i) {
        // Every tenth push, starting with the first, is padded with 200'000 characters. The small
        // ones that follow must not overtake it.
        server->Push({{"gold", i}, {"padding", std::string(i % 10 == 0 ? 200'000 : 0, 'x')}}, {.channel = channel});
        // Adds a hook while earlier pushes may still be arriving. No push contains these members,
        // so only "gold" is recorded.
        Watch("other" + ToText(i));
        expected.push_back("gold=" + ToText(i));
    }
    EXPECT_EQ(AwaitEvents(expected.size()), expected);
}

TEST_F(RealSockets, AServerGivenByAddressIsCheckedAgainstTheConfiguredName) {
    Start({"game.test"});
    config->validateSSLCertificate = true;
    // The certificate is issued for `game.test`, so the call must fail while another name is
    // configured.
    config->appServerHostHeader = "other.test";
    Call(path);
    EXPECT_THAT(AwaitEvents(1), ElementsAre(HasSubstr("A connection error occurred.")));

    config->appServerHostHeader = "game.test";
    Call(path);
    EXPECT_THAT(AwaitEvents(2), ElementsAre("gold=1", "call ok"));
    // The first call failed before it could send a request, so the first one that the server lists
    // belongs to the second call.
    EXPECT_EQ(server->Requests(path).at(0).Header("Host"), "game.test");
    Open();
}

TEST_F(RealSockets, ConnectionsAreKeptUntilToldAndACallWithoutRetryIsNeverRepeated) {
    Start();
    // Makes a call with a large body and returns the number of the connection it arrived on, so
    // that two calls can be compared.
    const auto connectionOfACall = [&] {
        Call(path, {{"large", std::string(900'000, 'x')}});
        EXPECT_THAT(AwaitEvents(2), ElementsAre("gold=1", "call ok"));
        return server->Requests(path).back().connectionId;
    };
    const int first = connectionOfACall();
    EXPECT_EQ(connectionOfACall(), first);
    client->RemoveIdleConnections();
    EXPECT_NE(connectionOfACall(), first);

    server->Inject(path, Fault::Drop());
    Call(path);
    EXPECT_THAT(AwaitEvents(1), ElementsAre(StartsWith("call failed: ")));
    // Three requests came from `connectionOfACall` and one from the dropped call, which was not
    // repeated.
    EXPECT_THAT(server->Requests(path), SizeIs(4));
}

TEST_F(RealSockets, WithoutKeysACallWithOnceIsRepeatedUntilItWasSent) {
    Start();
    config->idempotencyKeysEnabled = false;
    const auto buy = [&] { Call(path, {}, {.retry = true, .mustTakeEffectOnce = true}); };
    server->SetOnline(false);
    buy();
    size_t failures = 0;
    // The first attempt must have failed before the server comes back. Otherwise it could succeed
    // at once, and the test would show nothing about repeating.
    EXPECT_TRUE(RunUntil([&] { return (failures += log.TakeWarnings().size()) > 0; }));
    server->SetOnline(true);
    // Just past the first wait of 2.5 seconds. The repeat is allowed because the failed attempt
    // couldn't send anything.
    RunSeconds(2.6);
    EXPECT_THAT(AwaitEvents(2), ElementsAre("gold=1", "call ok"));

    // This call reuses the open connection, and the server closes it without an answer. libcurl would then send the
    // request again by itself, which the client must prevent.
    server->Inject(path, Fault::Drop());
    buy();
    EXPECT_THAT(AwaitEvents(1), ElementsAre(StartsWith("call failed: ")));
    // One request was answered and one was dropped. The dropped one had been sent, so the server
    // may have acted on it, and it isn't repeated in spite of `retry`.
    EXPECT_THAT(server->Requests(path), SizeIs(2));
}

TEST_F(RealSockets, ACallDoesNotUseAConnectionThatTheServerClosedWhileItWasIdle) {
    Start();
    // The server closes the connection after the first two answers, so the second and the third
    // call each find the previous connection closed.
    server->Inject(path, Fault::CloseAfterAnswer(), 2);
    for (size_t sent = 1; sent <= 3; ++sent) {
        Call(path);
        ASSERT_THAT(AwaitEvents(2), ElementsAre("gold=1", "call ok"));
        // `Requests` runs on the server's thread, after this thread has closed the connection. So the next call must
        // open a new one.
        EXPECT_THAT(server->Requests(path), SizeIs(sent));
    }
}

TEST_F(RealSockets, AnEndlessAnswerIsCutOff) {
    Start();
    const auto http = Network::Current().CreateHttpClient();
    const auto ask = [&](size_t maxAnswerSize) {
        // `get` blocks until the callback has set the response, so the callback can refer to this
        // local variable.
        std::promise<HttpResponse> response;
        http->Send({.url = *Url::TryParse(server->Url(path)),
                    .body = "",
                    .tls = {.certificate = certificate},
                    .maxAnswerSize = maxAnswerSize},
                   [&](HttpResponse ended) { response.set_value(std::move(ended)); });
        return response.get_future().get();
    };
    const HttpResponse whole = ask(HttpRequest().maxAnswerSize);
    EXPECT_EQ(whole.outcome, HttpOutcome::Finished);
    // The limit equals the size of the body alone. The headers push the answer over it, and no
    // part of the body is handed out.
    const HttpResponse cut = ask(whole.body.size());
    EXPECT_THAT(cut.error, HasSubstr("too long")) << "its headers count as well";
    EXPECT_EQ(cut.body, "");
}

TEST_F(RealSockets, ASynchronousCallReturnsOnceItsAnswerHasArrived) {
    Start();
    // This client replaces the one that `Start` gave a hook for "gold", so only the call's own
    // completion is recorded.
    CreateClient({.async = false});
    Call(path);
    // Unlike in the other tests, nothing waits for the answer here. It must already be there when
    // `Call` returns.
    RunFrames();
    EXPECT_THAT(events, ElementsAre("call ok"));
}

TEST_F(RealSockets, AClientMayGoWhileANameServerIsSilent) {
    Start();
    config->appServerDomain = config->subscriptionServerDomain = silentServer;
    Call(path);
    Connect();
    // The call and the socket each look up the name, so two look-ups must be blocked before the
    // client goes.
    EXPECT_TRUE(RunUntil([] { return silentLookUps == 2; }));
    client = nullptr;
    EXPECT_EQ(silentLookUps, 2) << "it waited for their end";
    givenUp.release(2);
    // Waits for both look-ups to leave the replacement function, so that none of them runs on into
    // another test.
    EXPECT_TRUE(RunUntil([] { return silentLookUps == 0; }));
}

TEST_F(RealSockets, AClientMayGoWithAnswersInFlight) {
    Start();
    // The network thread ends when the last client is destroyed. `survivor` keeps it running, so that it can still
    // receive answers for the clients that are destroyed below.
    const Ref<RemoteClient> survivor = client;
    for (int round = 0; round < 10; ++round) {
        CreateClient();
        Watch("gold");
        Connect();
        auto screen = New<Object>();
        // A weak reference. Once `screen` is cleared, only the completions held by the client keep
        // the object alive, so this handle tells when they are gone.
        const Handle<Object> caller = screen;
        for (int i = 0; i < 3; ++i)
            client->PerformRemoteCall(path, {}, {screen, [](const Value&) { FAIL(); }});
        screen = nullptr;
        // In every second round, the client goes only when work is already waiting for the main
        // thread. In the others, it goes right after sending.
        if (round % 2 == 1)
            EXPECT_TRUE(MainThread::WaitForWork(TimeSpan::FromSeconds(20)));
        client = nullptr;
        EXPECT_FALSE(caller) << "its completions were dropped here, on the main thread";
        // Runs whatever was left for the main thread. A completion that still ran here would reach
        // `FAIL`.
        RunFrames();
    }
    client = survivor;
    Call(path);
    // Exactly two events also mean that the hooks and sockets of the destroyed clients have
    // recorded nothing.
    EXPECT_THAT(AwaitEvents(2), ElementsAre("gold=1", "call ok"));
}

} // namespace
} // namespace Nuvo

/*
 * Drives calls of a remote client through a scripted network and checks what goes out and which
 * callbacks come back. A test makes a call, ends the latest transfer by an answer, a failure or
 * the clock, runs frames and then reads `events`, where callbacks, hooks and posthooks leave their
 * entries in the order in which they ran. `TakeEvents` empties that list, so a test with several
 * steps takes the events after one step to keep them out of the next. Many of the later tests are
 * about calls that must take effect once: when they are repeated, how long their key lasts and
 * what the caller is told.
 */
#include "engine/frame/frame_loop.h"
#include "net/base_api.h"
#include "net/idempotent_request_manager.h"
#include "net/remote_client_utility.h"
#include "tests/net/remote_fixture.h"

namespace Nuvo {
namespace {

using testing::AllOf, testing::Each, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::MatchesRegex,
    testing::Not, testing::SizeIs;

class RemoteCall : public ScriptedRemoteFixture {
protected:
    // Posthooks write to the same list as the callbacks, so one `ElementsAre` checks both that
    // they ran and that they came after the callback.
    void RecordPosthooks() {
        client->AddRemoteCallPosthook(
            [this](const std::string& path, const RemoteParameters&) { Record("after " + path); });
    }

    std::vector<std::string> SentHeaders() const {
        std::vector<std::string> lines;
        // The value of Accept-Language is replaced by "*", so the tests fix its presence and its
        // place among the headers but not its content.
        for (const auto& [name, value] : network.LastTransfer().request.headers)
            lines.push_back(name + ": " + (name == "Accept-Language" ? "*" : value));
        return lines;
    }
};

// The first call has neither token nor locale, and so no Authorization or Application-Language
// header. The second sets everything that can add or replace a header.
TEST_F(RemoteCall, SendsAFormWithTheHeadersInOrder) {
    Call("game/a/");
    EXPECT_EQ(network.LastTransfer().request.url.ToString(), "https://app.test:8443/game/a/");
    EXPECT_THAT(SentHeaders(), ElementsAre("User-Agent: nuvo bundle_id=org.example.game version=34",
                                           "Content-Type: application/x-www-form-urlencoded;charset=utf-8",
                                           "Accept: application/json", "Accept-Language: *"));

    // The client must remove the line breaks from a token, because they would end the request's headers.
    information.accessToken = "T\r\n\r\n";
    information.locale = "fr";
    config->appServerHostHeader = "front.test";
    // The lower-case "accept" takes the place of the default "Accept", so header names have to be
    // compared without regard to case. Otherwise both would be sent.
    config->appServerHeaders = {{"accept", "text/json"}};
    client->CustomHeaders().Set("User-Agent", "custom");
    // A list becomes one pair for each element, so `ids` appears twice and the empty `none` not at
    // all. Null is sent as an empty value and true as "True". An inner list is written as JSON and
    // then escaped: [1,2] becomes %5B1%2C2%5D.
    Call("game/a/", {{"ids", ListRef{1, 2}},
                     {"name", "a b&é"},
                     {"flag", true},
                     {"note", nullptr},
                     {"none", ListRef()},
                     {"pairs", ListRef{ListRef{1, 2}, ListRef{3, 4}}}});
    EXPECT_EQ(network.LastTransfer().request.body,
              "ids=1&ids=2&name=a%20b%26%C3%A9&flag=True&note=&pairs=%5B1%2C2%5D&pairs=%5B3%2C4%5D");
    EXPECT_THAT(SentHeaders(),
                ElementsAre("Host: front.test", "accept: text/json", "Authorization: Bearer id=T",
                            "PloverAuthToken: Bearer id=T", "Accept-Language: *", "Application-Language: fr",
                            "User-Agent: custom", "Content-Type: application/x-www-form-urlencoded"));
}

// Shows that the status and the body together decide the outcome. 304 counts as success, the body
// of a 204 isn't read, and a 200 must hold a JSON object, so "[1]" fails although it is valid
// JSON. An error status gives the text in "exception", or the status text if that member is no
// text or the body is no JSON.
TEST_F(RemoteCall, EndsByStatusAndBodyWithoutRetrying) {
    const struct {
        int status;
        std::string body;
        std::string outcome;
        size_t errorLines;
    } cases[] = {
        {200, "{}", "call ok", 0},
        {304, "", "call ok", 0},
        {204, "ignored", "call ok", 0},
        {200, "[1]", "call failed: The server's answer could not be read.", 1},
        {200, R"({"access_token": "hush)", "call failed: The server's answer could not be read.", 1},
        {500, R"({"exception": "No gold"})", "call failed: No gold", 0},
        {500, R"({"exception": 5})", "call failed: Status text", 0},
        {502, "<html>", "call failed: Status text", 1},
    };
    for (const auto& [status, body, outcome, errorLines] : cases) {
        SCOPED_TRACE(body);
        // A call that waits for a retry reports nothing yet. The outcome after a single answer
        // therefore shows that an answered call isn't repeated, even with `retry` set.
        Call("game/a/", {}, {.retry = true});
        Answer(body, status);
        EXPECT_THAT(TakeEvents(), ElementsAre(outcome));
        // The cut-off answer with "hush" can't be parsed, and the error that is logged for it must
        // not quote the token.
        EXPECT_THAT(log.TakeErrors(), AllOf(SizeIs(errorLines), Each(Not(HasSubstr("hush")))));
    }
}

// The same word is both the password sent and the token received, so one check covers the two
// directions. The path and the server's message may be logged.
TEST_F(RemoteCall, ARefusalIsLoggedWithoutWhatElseWasSentAndReceived) {
    Call("game/auth/oauth/", {{"password", "hush"}});
    Answer(R"({"exception": "No such player", "access_token": "hush"})", 400);
    EXPECT_THAT(log.TakeMessages(),
                ElementsAre(AllOf(HasSubstr("/game/auth/oauth/ was refused: No such player"), Not(HasSubstr("hush")))));
}

// `removeProcessedKeys` has no effect here: the success callback still finds "user" in the answer
// after the hook for it has run.
TEST_F(RemoteCall, KeepsHookedMembersOverHttpEvenWhenAskedToRemoveThem) {
    Watch("user");
    Call("game/auth/oauth/", {}, {.removeProcessedKeys = true});
    Answer(R"({"user": 7})");
    EXPECT_THAT(events, ElementsAre("user=7", "call ok"));
    EXPECT_EQ(lastAnswer.Get("user"), 7);
}

TEST_F(RemoteCall, PosthooksFollowEvenAThrowingCallbackButNotAThrowingPrehook) {
    // This call is made before the posthook is added, and "after early" is missing from the events
    // below. A call thus runs the posthooks that existed when it was made, not those present when
    // its answer comes.
    client->PerformRemoteCall("early");
    RecordPosthooks();
    Answer("{}");
    // Without a failure callback nothing but the posthook can report the end of this call, and it
    // still runs.
    client->PerformRemoteCall("silent");
    Answer("{}", 500);
    client->PerformRemoteCall("throws", {}, [](const Value&) { throw Error("boom"); }, Failure());
    Answer("{}");
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error triggering success callback for throws")));

    // A prehook runs inside `PerformRemoteCall`, so its exception reaches the caller. Nothing is
    // sent, which leaves the count at three transfers, and neither a callback nor a posthook
    // follows.
    client->AddRemoteCallPrehook([](const std::string&, const RemoteParameters&) { throw Error("stop"); });
    EXPECT_THROW(Call("stopped"), Error);
    RunFrames();
    EXPECT_THAT(events, ElementsAre("after silent", "after throws"));
    EXPECT_THAT(network.transfers, SizeIs(3));
}

// A typed callback gets a converted packet. An empty 204 gives it a null packet, so it must check
// for that. If a 200 can't be converted, the failure callback runs instead of the success
// callback, and the posthook still runs once. If a refusal can't be converted, the server's own
// message is kept.
TEST_F(RemoteCall, TypedCallbacksGetTheirPacketOrTheCallFails) {
    using Packet = Ref<ResponsePacket<int>>;
    RecordPosthooks();
    const auto call = [&](const std::string& body, int status) {
        const RemoteSuccessCallback<Packet> success = [&](const Packet& p) {
            Record(p ? ToText(p->response) : "none");
        };
        const RemoteFailureCallback<Packet> failure = [&](const Packet&, const std::string& message) {
            Record(message);
        };
        client->PerformRemoteCall("a", {}, BaseAPI::Wrap(success), BaseAPI::Wrap(failure));
        Answer(body, status);
        return TakeEvents();
    };
    EXPECT_THAT(call(R"({"response": 5})", 200), ElementsAre("5", "after a"));
    EXPECT_THAT(call("", 204), ElementsAre("none", "after a"));
    EXPECT_THAT(call(R"({"response": []})", 200), ElementsAre("The server's answer could not be read.", "after a"));
    EXPECT_THAT(call(R"({"response": [], "exception": "No"})", 400), ElementsAre("No", "after a"));
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("response: expected a number")));

    client->PerformRemoteCall("a", {}, {},
                              RemoteClientUtility::GetDefaultFailureCallback<Value>(RemoteClientUtility::LogFailure));
    // The message contains format signs. It has to reach the log as plain text, because using it
    // as a format would change "{0}" or fail on it.
    Answer(R"({"exception": "100% {0}"})", 400);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Remote call failed: 100% {0}")));
}

TEST_F(RemoteCall, RunsItsSuccessCallbackOnceEvenIfThatCannotReadARow) {
    const auto success = [this](const Value&) {
        Record("took effect");
        // The error names a row that the answer really has, just as an error from reading a spoilt
        // row would. The client must not take it for one, drop the row and call the callback
        // again, since the callback has already taken effect.
        throw UnreadableAnswerError("response.0: unreadable");
    };
    client->PerformRemoteCall("a", {}, success, Failure());
    Answer(R"({"response": [{}, {}]})");
    EXPECT_THAT(TakeEvents(), ElementsAre("took effect", "call failed: The server's answer could not be read."));
    log.TakeErrors();
}

TEST_F(RemoteCall, IsCancelledByItsTimeOutOrForWantOfAFirstByte) {
    // The limit depends on how far the transfer has come. By default both connecting and waiting
    // end after 5 seconds, with different messages. An abort delay of 5 takes effect only at 20,
    // while one of 60 is used as given. Once the answer is being downloaded, only the whole
    // time-out of 90 ends the call.
    const struct {
        RemoteCallOptions options;
        HttpProgress progress;
        double seconds;
        std::string message;
    } cases[] = {
        {{}, HttpProgress::Connecting, 5, "Connection timed out"},
        {{}, HttpProgress::Waiting, 5, "Processing the request timed out"},
        {{.overwriteTimeout = 90, .overwriteAbortDelay = 5}, HttpProgress::Waiting, 20, "Request aborted"},
        {{.overwriteTimeout = 90, .overwriteAbortDelay = 60}, HttpProgress::Waiting, 60, "Request aborted"},
        {{.overwriteTimeout = 90}, HttpProgress::Downloading, 90, "Processing the request timed out"},
    };
    for (const auto& [options, progress, seconds, message] : cases) {
        Call("a", {}, options);
        network.LastTransfer().SetProgress(progress);
        // Brackets the limit by a tenth of a second on either side: for a limit of 5, nothing may
        // have happened at 4.9, and the call must have ended by 5.1.
        RunSeconds(seconds - 0.1);
        EXPECT_THAT(events, IsEmpty()) << seconds;
        RunSeconds(0.2);
        EXPECT_THAT(TakeEvents(), ElementsAre("call failed: " + message));
        EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("HTTP Error: " + message)));
    }
}

TEST_F(RemoteCall, ARetryWaitsOutAPauseAndCarriesTheNewToken) {
    Call("a", {}, {.retry = true});
    network.LastTransfer().Fail("Reset by peer");
    FrameLoop::SetPaused(true);
    // The first retry is due after 2.5 seconds, so 11 seconds would be ample if the game weren't
    // paused.
    RunSeconds(11);
    EXPECT_THAT(network.transfers, SizeIs(1));

    // The token changes after the first attempt has failed. Finding it in the header shows that a
    // retry builds its request anew instead of sending the old one again.
    information.accessToken = "fresh";
    FrameLoop::SetPaused(false);
    RunFrames();
    EXPECT_EQ(network.LastTransfer().request.headers.Get("Authorization"), "Bearer id=fresh");
    Answer("{}");
    EXPECT_THAT(events, ElementsAre("call ok"));
}

// Under flow control a call waits for the next frame. While a call is in flight, identical ones
// wait and later share one transfer and its answer. Calls with other parameters go out beside it.
TEST_F(RemoteCall, FlowControlSendsIdenticalWaitingCallsAsOne) {
    RecordPosthooks();
    client->SetRequestFlowManagerEnabled(true);
    Call("a", {{"x", 1}});
    EXPECT_THAT(network.transfers, IsEmpty());
    RunFrames();

    // The two calls with x=1 wait for the one in flight, and the call with x=2 is sent, which
    // makes two transfers.
    Call("a", {{"x", 1}});
    Call("a", {{"x", 1}});
    Call("a", {{"x", 2}});
    RunFrames();
    EXPECT_THAT(TakeEvents(), IsEmpty());
    EXPECT_THAT(network.transfers, SizeIs(2));

    // The answer to the first call frees the waiting pair. As the fixture processes answers before
    // it sends, the pair can leave in the same frame, as the third transfer.
    network.transfers[0]->Answer();
    RunFrames();
    EXPECT_THAT(TakeEvents(), ElementsAre("call ok", "after a"));
    ASSERT_THAT(network.transfers, SizeIs(3));
    EXPECT_EQ(network.LastTransfer().request.body, "x=1");
    Answer("{}");
    EXPECT_THAT(TakeEvents(), ElementsAre("call ok", "after a", "call ok", "after a"));
    Call("a", {{"x", 1}});
    RunFrames();

    // Calls that must take effect once don't share an answer: the second is refused while the
    // first is pending. The first is still sent despite the reset. It is the fifth transfer, after
    // the three above and the ordinary repeat.
    Call("a", {{"x", 1}}, {.mustTakeEffectOnce = true});
    Call("a", {{"x", 1}}, {.mustTakeEffectOnce = true});
    client->ResetRequestFlowManager();
    RunFrames();
    EXPECT_THAT(TakeEvents(),
                ElementsAre("call failed: The game is still working on this. Please wait a moment.", "after a"));
    EXPECT_THAT(network.transfers, SizeIs(5));
}

TEST_F(RemoteCall, FailsOnceWhenSendingThrows) {
    RecordPosthooks();
    network.onRequest = [](ScriptedTransfer&) { throw Error("No sockets left"); };
    // The second round with flow control would hang if the failed call still counted as in flight,
    // because an identical call waits for that one to end.
    for (const bool flowControl : {false, true, true}) {
        client->SetRequestFlowManagerEnabled(flowControl);
        Call("a");
        // Answers are processed before requests are sent, so a failure that arises while sending
        // may be reported only in the second frame.
        RunFrames(2);
        EXPECT_THAT(TakeEvents(), ElementsAre("call failed: No sockets left", "after a"));
        EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error sending remote request")));
    }
}

// Gives the client a caller in four states: waiting for a retry, in flight, subscribing without an
// open socket, and held by flow control. `Clean` must release all four without calling them.
TEST_F(RemoteCall, CleanLetsGoOfEveryCaller) {
    Handle<Object> caller;
    {
        const auto screen = New<Object>();
        caller = screen;
        // The callback owns `screen`. After the block, only the copies inside the client can keep
        // it alive, and `caller` tells whether any is left.
        const RemoteFailureCallback<> failure{screen, [](const Value&, const std::string&) { FAIL(); }};
        client->PerformRemoteCall("retrying", {}, {}, failure, {.retry = true});
        network.LastTransfer().Fail("Reset by peer");
        RunFrames();
        client->PerformRemoteCall("in flight", {}, {}, failure);
        client->Subscribe("queued", {}, {}, failure);
        client->SetRequestFlowManagerEnabled(true);
        client->PerformRemoteCall("ready", {}, {}, failure);
    }
    EXPECT_TRUE(caller);
    client->Clean();
    EXPECT_FALSE(caller);
    // This is longer than the 2.5 seconds before the first retry. The count stays at the two
    // transfers already made, so neither the retry nor the held call is sent.
    RunSeconds(11);
    EXPECT_THAT(network.transfers, SizeIs(2));
}

// Without a key the server can't recognise a repeat, so the client may repeat only what can't have
// reached it.
TEST_F(RemoteCall, WithoutKeysACallWithOnceIsRepeatedOnlyIfItWasNeverSent) {
    client->SetLostAnswerCallback([&](const std::string& path, const RemoteParameters&) { Record(path + " lost"); });
    Call("buy", {}, {.retry = true, .mustTakeEffectOnce = true});
    EXPECT_EQ(network.LastTransfer().request.resendLimit, 0);
    EXPECT_FALSE(network.LastTransfer().request.headers.Get("Idempotency-Key"));
    // A failure while connecting proves that the request never left, so the retry follows after
    // 2.5 seconds. The next failure comes without that proof: the call ends, the lost answer is
    // reported first, and no third transfer is made.
    network.LastTransfer().SetProgress(HttpProgress::Connecting);
    network.LastTransfer().Fail("No route to host");
    RunSeconds(2.6);
    ASSERT_THAT(network.transfers, SizeIs(2));
    network.LastTransfer().Fail("Reset by peer");
    RunSeconds(20);
    EXPECT_THAT(TakeEvents(), ElementsAre("buy lost", HasSubstr("may have worked")));
    EXPECT_THAT(network.transfers, SizeIs(2));
}

TEST_F(RemoteCall, ACallWithOnceThatGotNoAnswerMayHaveWorked) {
    // None of these endings says whether the server acted. An ordinary call passes on the message
    // of the ending, but a call with `mustTakeEffectOnce` replaces all five by the warning that it
    // may have worked.
    const std::pair<HttpResponse, const char*> endings[] = {
        {{.outcome = HttpOutcome::Error, .error = "Please try again."}, "Please try again."},
        {{.outcome = HttpOutcome::TimedOut}, "Processing the request timed out"},
        {{.status = 200, .body = "<html>"}, "could not be read."},
        {{.status = 502, .statusText = "Bad Gateway"}, "Bad Gateway"},
        {{.status = 500, .statusText = "Server Error"}, "Server Error"},
    };
    for (const bool once : {false, true}) {
        for (const auto& [ending, message] : endings) {
            Call("buy", {}, {.mustTakeEffectOnce = once});
            network.LastTransfer().End(ending);
            RunFrames();
            EXPECT_THAT(TakeEvents(), ElementsAre(HasSubstr(once ? "may have worked" : message)));
        }
    }
    Call("buy", {}, {.mustTakeEffectOnce = true});
    // Here the request was never sent, so the warning would be wrong and the original message has
    // to come through.
    network.LastTransfer().SetProgress(HttpProgress::Connecting);
    network.LastTransfer().Fail("Please try again.");
    RunFrames();
    EXPECT_THAT(TakeEvents(), ElementsAre(HasSubstr("Please try again.")));
    log.TakeErrors();
}

TEST_F(RemoteCall, AnAnswerThatWouldFillTheMemoryIsNotRead) {
    // The text is only about 10 MB, but it holds 5,000,001 numbers, which need far more room once
    // they are parsed. The limit is therefore on the number of values.
    std::string answer = "{\"a\": [0";
    for (int i = 0; i < 5'000'000; ++i)
        answer += ",0";
    Call("a");
    Answer(answer + "]}");
    EXPECT_THAT(TakeEvents(), ElementsAre("call failed: The server's answer could not be read."));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("too many values")));
}

TEST_F(RemoteCall, ReportsALostAnswerEvenIfTheNextOneIsARefusal) {
    client->SetLostAnswerCallback([&](const std::string& path, const RemoteParameters&) { Record(path + " lost"); });
    const auto complete = [&] { Call("complete", {}, {.retry = true}); };
    complete();
    network.LastTransfer().Fail("Reset by peer");
    // The first attempt may have worked, and the refusal of the second may be the result of that.
    // So the lost answer is reported before the failure.
    RunSeconds(2.6);
    Answer(R"({"exception": "No longer under way"})", 400);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete lost", "call failed: No longer under way"));

    // The same refusal of a first attempt has no lost answer before it, and only the failure is
    // reported.
    complete();
    Answer(R"({"exception": "No longer under way"})", 400);
    EXPECT_THAT(TakeEvents(), ElementsAre("call failed: No longer under way"));
}

TEST_F(RemoteCall, KeepsItsKeyUntilItIsAnswered) {
    config->idempotencyKeysEnabled = true;
    // Reads the key of the latest transfer, so it must be called before another request goes out.
    // It also requires that the header is present.
    const auto key = [&] { return *network.LastTransfer().request.headers.Get("Idempotency-Key"); };
    const auto buy = [&](int id) {
        // Only the call with id 1 is repeated by the client. The others end when they fail, and
        // calling them again stands for the player's own second try.
        Call("buy", {{"id", id}}, {.retry = id == 1});
        return key();
    };
    const std::string first = buy(1);
    network.LastTransfer().Fail("Reset by peer");
    RunSeconds(2.6);
    ASSERT_THAT(network.transfers, SizeIs(2));
    EXPECT_EQ(key(), first);
    Answer("{}");
    EXPECT_NE(buy(1), first);
    Answer("{}");

    // A key belongs to the path and the parameters: id 3 gets its own, while id 2 finds its old
    // one again, even after another call in between.
    const std::string failed = buy(2);
    network.LastTransfer().Fail("Reset by peer");
    RunFrames();
    EXPECT_NE(buy(3), failed);
    EXPECT_EQ(buy(2), failed) << "the player tries again";
    Answer("<html>");
    EXPECT_EQ(buy(2), failed);
    // This body is valid JSON but has no "exception", so it doesn't count as the server's answer
    // and the key stays. The 400 that follows does have one and ends the key.
    Answer(R"({"message": "Endpoint request timed out"})", 504);
    EXPECT_EQ(buy(2), failed) << "a gateway has answered";
    Answer(R"({"exception": "No gold"})", 400);
    const std::string last = buy(2);
    EXPECT_NE(last, failed);
    Answer("<html>");
    RunSeconds(61);
    const std::string later = buy(2);
    EXPECT_NE(later, last) << "after a minute, it counts as a new call";
    Answer("<html>");
    client->ForgetUnansweredCalls();
    EXPECT_NE(buy(2), later);
    log.TakeErrors();
}

TEST_F(RemoteCall, GetsANewKeyForAnotherTextInAnyScript) {
    config->idempotencyKeysEnabled = true;
    const auto keyOf = [&](const std::string& text) {
        Call("say", {{"text", text}});
        return *network.LastTransfer().request.headers.Get("Idempotency-Key");
    };
    // The two texts have equal length and no ASCII letters. If the comparison lost such letters,
    // they would look like one call and the second text would go out under the key of the first.
    const std::string first = keyOf("да");
    network.LastTransfer().Fail("Reset by peer");
    RunFrames();
    EXPECT_NE(keyOf("эх"), first);
    log.TakeErrors();
}

TEST_F(RemoteCall, WithKeysACallWithOnceIsRepeatedUntilItIsAnswered) {
    const auto key = [&] { return *network.LastTransfer().request.headers.Get("Idempotency-Key"); };
    const auto buy = [&] { Call("buy", {{"id", 1}}, {.mustTakeEffectOnce = true}); };
    config->idempotencyKeysEnabled = true;
    client->SetDelayedCallCallback(
        [&](const std::string& path, const RemoteParameters&) { Record(path + " delayed"); });
    buy();
    const std::string first = key();
    // Odd attempts fail without an answer and even ones get a 503 that is no JSON. Neither settles
    // the call, so it is repeated with the same key although `retry` isn't set. Six seconds
    // outlast the wait before each next attempt, so attempt 8 leads to the ninth transfer.
    for (int attempt = 1; attempt <= 8; ++attempt) {
        if (attempt % 2)
            network.LastTransfer().Fail("No route to host");
        else
            Answer("<html>Back soon", 503);
        RunFrames();
        EXPECT_EQ(TakeEvents().size(), attempt == 1 ? 1 : 0) << "only the first time is the player told";
        // The same purchase made while the first is unsettled is refused, and it adds no transfer
        // to the count below.
        buy();
        RunFrames();
        EXPECT_THAT(TakeEvents(), ElementsAre(HasSubstr("still working on this")));
        RunSeconds(6);
        ASSERT_THAT(network.transfers, SizeIs(attempt + 1));
        EXPECT_EQ(key(), first);
    }
    Answer("{}");
    EXPECT_THAT(TakeEvents(), ElementsAre("call ok"));

    buy();
    EXPECT_NE(key(), first) << "it is a new call";
    for (int attempt = 0; attempt < 4; ++attempt) {
        EXPECT_THAT(TakeEvents(), IsEmpty()) << attempt;
        Answer("<html>");
        // Drops what the answer itself brought, so that the check at the start of the next round
        // covers only the six seconds of waiting.
        TakeEvents();
        RunSeconds(6);
    }
    log.TakeErrors();
}

TEST_F(RemoteCall, AnIdempotencyKeyLastsUntilSuccessOrOtherParameters) {
    // The fixture's random source returns 0.5 each time. A seeded one replaces it for this test,
    // in which keys have to differ.
    const ScopedRandom seeded(1);
    const DictionaryRef data{{"id", 1}};
    const auto send = [&](const DictionaryRef& parameters, int status) {
        IdempotentRequestManager::GetInstance(*client, "sell").PerformRemoteCall(parameters, {}, {});
        Answer("{}", status);
        return *network.LastTransfer().request.body;
    };
    const std::string first = send(data, 500);
    EXPECT_THAT(first, MatchesRegex("id=1&idempotency_key=[0-9a-f-]{36}"));
    EXPECT_EQ(send(data, 200), first);
    const std::string afterSuccess = send(data, 500);
    EXPECT_NE(afterSuccess, first);
    // The clone has equal contents but is another dictionary, and it gets a new key. The manager
    // thus goes by identity, so a caller must pass the same object to repeat a call.
    EXPECT_NE(send(data.Clone(), 500), afterSuccess);
    // The key was added to what is sent and not to the caller's dictionary.
    EXPECT_EQ(data.Count(), 1);
}

// Unlike a 500 without a message, these statuses settle the call even if the body is empty or
// plain text. There is no warning that it may have worked, and no lost answer is reported.
TEST_F(RemoteCall, ARefusalWithoutAMessageEndsACallWithOnce) {
    client->SetLostAnswerCallback([&](const std::string& path, const RemoteParameters&) { Record(path + " lost"); });
    for (const int status : {400, 401, 429}) {
        for (const char* body : {"", "Not enough gold"}) {
            Call("buy", {}, {.mustTakeEffectOnce = true});
            Answer(body, status);
            EXPECT_THAT(TakeEvents(), ElementsAre("call failed: Status text")) << status;
        }
    }
    log.TakeErrors();
}

TEST_F(RemoteCall, GetsANewKeyOnceItHasBeenUndone) {
    config->idempotencyKeysEnabled = true;
    const auto keyOf = [&](const std::string& path) {
        Call(path, {{"id", 3}});
        return *network.LastTransfer().request.headers.Get("Idempotency-Key");
    };
    const auto lose = [&] {
        network.LastTransfer().Fail("Reset by peer");
        RunFrames();
    };
    const std::string first = keyOf("game/equipment/unequip");
    lose();
    // A call that succeeds in between doesn't by itself end the key: after this poll, unequipping
    // still uses the first one.
    keyOf("game/poll/mail/");
    Answer("{}");
    EXPECT_EQ(keyOf("game/equipment/unequip"), first);
    lose();
    // Equipping the same id undoes what the lost call may have done. Unequipping is then a new
    // action, and under the old key the server could take it for a repeat and do nothing.
    keyOf("game/equipment/equip");
    Answer("{}");
    EXPECT_NE(keyOf("game/equipment/unequip"), first);
    log.TakeErrors();
}

} // namespace
} // namespace Nuvo

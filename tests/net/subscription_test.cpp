/*
 * Drives a client over a scripted web socket and checks the frames it sends and the callbacks it
 * runs. A test opens the socket, makes calls on the client and feeds JSON answers to the socket;
 * the client handles them when frames are run, and its callbacks append text to a list of events
 * that the test compares. An answer takes its id from the newest frame sent, so a request must
 * have gone out before it can be answered. Retries and timeouts are checked by running the client
 * for a number of seconds.
 */
#include "tests/net/remote_fixture.h"

namespace Nuvo {
namespace {

using testing::_, testing::AllOf, testing::Each, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty,
    testing::Not, testing::SizeIs;

class Subscription : public ScriptedRemoteFixture {
protected:
    // Leaves an open socket and an empty list of events. It fails if anything but "connected" has
    // been recorded since the last take, so a test that ends a connection has to take those events
    // first.
    ScriptedSocket& Open() {
        Connect();
        network.LastSocket().Open();
        RunFrames();
        EXPECT_THAT(TakeEvents(), ElementsAre("connected"));
        return network.LastSocket();
    }

    // Needs at least one frame sent on the newest socket, since it reads the last element
    // unchecked.
    Value LastFrame() const { return Json::Parse(network.LastSocket().sent.back()); }

    // Answers the newest frame by repeating its id, so two calls with no frame sent in between
    // answer the same request twice. `response` must be valid JSON, because it is parsed before it
    // goes into the payload.
    void Respond(int status, const std::string& response = "null") {
        const DictionaryRef payload{
            {"id", LastFrame().Get("id")}, {"status_code", status}, {"response", Json::Parse(response)}};
        network.LastSocket().Receive(Json::Write(DictionaryRef{{"type", 1}, {"payload", payload}}));
        RunFrames();
    }

    void RecordMetrics() {
        client->SetRequestErrorMetricCallback(
            [this](const std::string& url, int status) { Record(Format("{0} {1}", url, status)); });
    }
};

TEST_F(Subscription, OpensOnceWithItsHeadersAndSendsFrames) {
    information.accessToken = "T";
    config->gameIdString = "G";
    config->subscriptionServerHostHeader = "front.test";
    client->SetClusterId(3);
    Connect();
    const ScriptedSocket& socket = Open();
    // `Connect` has now been called before, within and after `Open`. A call while a connection is
    // opening or open must not create a second socket.
    Connect();
    EXPECT_THAT(network.sockets, SizeIs(1));
    EXPECT_EQ(socket.request.url.ToString(), "wss://push.test:9443");
    std::vector<std::string> headers;
    for (const auto& [name, value] : socket.request.headers)
        headers.push_back(name + ": " + value);
    EXPECT_THAT(headers, ElementsAre("Authorization: MAC id=T", "PloverAuthToken: MAC id=T", "Channel-Id: 16",
                                     "Client-Version: 1.2", "Client-Id: org.example.game", "Game-Id: G",
                                     "Cluster-Id: 3", "Host: front.test"));

    // Headers set after the handshake travel inside each frame. The path gains a leading slash and
    // keeps its trailing one.
    client->CustomHeaders().Set("Accept-Language", "xx");
    client->Subscribe("game/c/", {{"id", 4}},
                      [this](const Ref<SubscriptionResponse>& r) { Record(ToText(r->success)); });
    EXPECT_THAT(socket.sent, ElementsAre(R"({"id":1073741823,"uri":"/game/c/","method":"SUBSCRIBE","query":{"id":4},)"
                                         R"("headers":{"Accept-Language":"xx"}})"));
    Respond(200, R"({"success": true})");
    EXPECT_THAT(events, ElementsAre("True"));
}

// A status of 200 still fails if the response holds an exception, and a failure without one reads
// "Unknown Error". The hook on "gold" hears failed responses too, first the top level and then
// "data", before the failure callback runs. Of these statuses, 503 and 0 reach the metric
// callback, while 200 and 500 do not.
TEST_F(Subscription, EachResponseEndsItsRequestOnce) {
    const struct {
        int status;
        std::string response;
        std::vector<std::string> heard;
    } cases[] = {
        {200, "null", {"call ok"}},
        {200, R"({"exception": {"code": 1}})", {R"(call failed: {"code":1})"}},
        {500, R"({"exception": "No", "gold": 1, "data": {"gold": 2}})", {"gold=1", "gold=2", "call failed: No"}},
        {503, "{}", {"/a 503", "call failed: Unknown Error"}},
        {0, "{}", {"/a 0", "call failed: Unknown Error"}},
    };
    Open();
    Watch("gold");
    RecordMetrics();
    for (const auto& [status, response, heard] : cases) {
        client->PostWebSocket("a", {}, Success(), Failure());
        Respond(status, response);
        // Answers the same id again; a second callback would show up as an extra event in the
        // comparison.
        Respond(200);
        EXPECT_EQ(TakeEvents(), heard);
    }
}

TEST_F(Subscription, CarriesCallsOnlyWhereAllowedAndThenRemovesHookedMembers) {
    const RemoteCallOptions options{.useExistingConnection = true, .removeProcessedKeys = true};
    Open();
    // This client was not created with `allowUseExistingConnection`, so the option on the call is
    // not enough and the call goes out as a separate transfer.
    client->PerformRemoteCall("a", {}, {}, {}, options);
    EXPECT_THAT(network.transfers, SizeIs(1));

    CreateClient({.allowUseExistingConnection = true});
    Open();
    Watch("gold");
    Call("a", {}, options);
    Respond(200, R"({"gold": 1, "rest": 2})");
    EXPECT_THAT(events, ElementsAre("gold=1", "call ok"));
    EXPECT_EQ(Json::Write(lastAnswer), R"({"rest":2})");
}

TEST_F(Subscription, AChannelThatIsLeftAndJoinedAtOnceIsJoined) {
    const ScriptedSocket& socket = Open();
    client->SetRequestFlowManagerEnabled(true);
    for (int round = 0; round < 3; ++round) {
        client->Subscribe("a");
        client->Unsubscribe("a");
    }
    client->Subscribe("a", {}, {}, Failure());
    RunFrames(2);
    // Three rounds of two frames and the last join make seven. None may be dropped as a repeat of
    // an earlier one, or the channel could end up left.
    EXPECT_THAT(socket.sent, SizeIs(7));
    EXPECT_EQ(LastFrame().Get("method"), "SUBSCRIBE");
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(Subscription, RetriesTheSameFrameThreeTimes) {
    const ScriptedSocket& socket = Open();
    // The waits below add up to almost 13 seconds, in which the default timeout could end the
    // request before its last retry.
    client->SetWebSocketTimeout(20);
    client->Unsubscribe("a", {}, {}, Failure());
    // Each pass refuses the newest frame, then checks that nothing is sent up to 0.1 seconds
    // before the expected wait ends, and one frame by 0.1 seconds after. The repeat equals the
    // first frame in full, id included.
    for (const double wait : {2.5, 4.5, 5.5}) {
        const size_t sent = socket.sent.size();
        Respond(500);
        RunSeconds(wait - 0.1);
        EXPECT_THAT(socket.sent, SizeIs(sent));
        RunSeconds(0.2);
        EXPECT_THAT(socket.sent, AllOf(SizeIs(sent + 1), Each(socket.sent[0])));
    }
    Respond(500);
    EXPECT_THAT(events, ElementsAre("call failed: Unknown Error"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(_, _, "Retrying /a attempt #3"));
}

TEST_F(Subscription, AChannelIsJoinedAfterAnyNumberOfRefusalsUnlessItIsLeftOrReplacedMeanwhile) {
    const struct {
        int status;
        const char* response;
    } refusals[] = {{500, R"({"exception": "Busy"})"}, {503, "{}"}, {200, R"({"success": false})"}, {500, "null"}};
    const ScriptedSocket& socket = Open();
    client->SetWebSocketTimeout(20);
    const auto join = [&](const DictionaryRef& query) {
        const auto onJoined = [this](const Ref<SubscriptionResponse>&) { Record("joined"); };
        client->Subscribe("a", query, onJoined, Failure(), {.retry = true});
    };
    const auto isTriedAgain = [&] {
        // Keeps a count and not a reference to the last frame, because the list may move its
        // strings as it grows.
        const size_t sent = socket.sent.size();
        RunSeconds(11);
        return socket.sent.size() > sent && socket.sent.back() == socket.sent[sent - 1];
    };
    join({{"id", 1}});
    // Four refusals are one more than the three retries of the leave in the test above, and the
    // failure callback hears none of them.
    for (const auto& [status, response] : refusals) {
        Respond(status, response);
        EXPECT_TRUE(isTriedAgain()) << status;
    }
    Respond(200, R"({"success": true})");
    EXPECT_THAT(TakeEvents(), ElementsAre("joined"));

    // This join is refused and waiting for its retry when the channel is left and then joined with
    // another query. Its failure callback hears "Withdrawn" once, before the last join succeeds.
    join({{"id", 1}});
    Respond(500, R"({"exception": "Busy"})");
    client->Unsubscribe("a", DictionaryRef{{"id", 2}});
    Respond(200);
    join({{"id", 3}, {"replace", true}});
    Respond(200, R"({"success": true})");
    EXPECT_FALSE(isTriedAgain());
    EXPECT_THAT(TakeEvents(), ElementsAre("call failed: Withdrawn", "joined"));
    log.TakeErrors();
}

TEST_F(Subscription, AChannelThatIsJoinedAnewIsNotLeftByALateRetry) {
    const ScriptedSocket& socket = Open();
    client->Unsubscribe("a", DictionaryRef{{"id", 1}});
    // Leaves a retry of the leave pending. If it went out after the join below, it would undo that
    // join, so the count of frames must stay at two.
    Respond(503, "{}");
    client->Subscribe("a", DictionaryRef{{"id", 1}}, {}, {}, {.retry = true});
    Respond(200, R"({"success": true})");
    RunSeconds(11);
    EXPECT_EQ(LastFrame().Get("method"), "SUBSCRIBE");
    EXPECT_THAT(socket.sent, SizeIs(2));
    log.TakeErrors();
}

TEST_F(Subscription, TimesOutWithinASecondOfTheDeadline) {
    Open();
    RecordMetrics();
    client->Subscribe("a", {}, {}, Failure());
    // Nothing may fail by 4.9 seconds, and the request must have failed by 6.1.
    RunSeconds(4.9);
    EXPECT_THAT(events, IsEmpty());
    RunSeconds(1.2);
    EXPECT_THAT(events, ElementsAre("/a 408", "call failed: Request timed out."));
}

TEST_F(Subscription, APushFeedsTheHooksAndItsCallbacksArePosted) {
    const ScriptedSocket& socket = Open();
    Watch("gold");
    Watch("callbacks");
    // The first message is cut short, the second has no type, the third no payload, and the fourth
    // a type that is not handled. None may reach the hooks, and no logged error may quote the
    // text, which can contain a token.
    for (const char* nonsense :
         {R"({"token": "hush)", R"({"payload": {}})", R"({"type": 0})", R"({"type": 2, "payload": {"gold": 0}})"})
        socket.Receive(nonsense);
    // The type may also be a string. Although "callbacks" is watched, it yields no event; its
    // entry is posted to "/ack" instead.
    socket.Receive(R"({"type": "0", "payload": {"gold": 1, "callbacks": [{"uri": "ack", "query": {}}]}})");
    RunFrames();

    EXPECT_THAT(events, ElementsAre("gold=1"));
    EXPECT_THAT(socket.sent, ElementsAre(HasSubstr(R"("uri":"/ack","method":"POST","query":{})")));
    EXPECT_THAT(log.TakeErrors(), AllOf(SizeIs(3), Each(Not(HasSubstr("hush")))));
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(HasSubstr("unhandled message type [2]")));
}

TEST_F(Subscription, TheLastTwentyFramesWaitForAConnection) {
    // Makes 21 calls without a connection, one more than are kept: call 0 is dropped, and 1 to 20
    // go out in order once the socket opens.
    for (int i = 0; i <= 20; ++i)
        client->Subscribe(ToText(i), {}, {}, Failure(ToText(i)));
    const ScriptedSocket& socket = Open();
    ASSERT_THAT(socket.sent, SizeIs(20));
    // The quotes are part of the match, since "/1" alone would also be found in "/10".
    EXPECT_THAT(socket.sent.front(), HasSubstr("\"/1\""));
    EXPECT_THAT(socket.sent.back(), HasSubstr("\"/20\""));
    RunSeconds(6.1);
    EXPECT_THAT(events, SizeIs(21)) << "all drew one id, and one was never sent";
}

TEST_F(Subscription, AFrameWaitsIfTheServerHasClosedTheConnection) {
    for (const int code : {WebSocket::normalClosure, WebSocket::abnormalClosure}) {
        Open().End(code);
        RunFrames();
        TakeEvents();
        client->Subscribe("a");
        EXPECT_THAT(Open().sent, SizeIs(1)) << code;
        // Gives up this pass's connection, so that the next `Open` gets a new socket.
        client->Disconnect(/*mayReconnect=*/true);
    }
}

TEST_F(Subscription, DisconnectFailsWhatIsPendingOnceTheSocketHasClosed) {
    const ScriptedSocket& socket = Open();
    client->Subscribe("a", {}, {}, Failure());
    // The client stops counting as subscribing at once, while the failure callback is expected
    // after "disconnected" and names the closing code.
    client->Disconnect(/*mayReconnect=*/false);
    EXPECT_TRUE(socket.isClosing);
    EXPECT_FALSE(client->IsSubscribing() || client->Reconnecting());
    socket.End();
    RunFrames();
    EXPECT_THAT(events, ElementsAre("disconnected", "call failed: [NormalClosure] "));
}

TEST_F(Subscription, TheEndOfAnOldConnectionLeavesANewOneAlone) {
    const ScriptedSocket& oldest = Open();
    client->Disconnect(/*mayReconnect=*/true);
    const ScriptedSocket& old = Open();
    // Ends the first socket while the second is connected, which must neither record an event nor
    // change the client's state.
    oldest.End(WebSocket::abnormalClosure);
    RunFrames();
    EXPECT_THAT(events, IsEmpty());
    EXPECT_TRUE(client->IsSubscribing());

    client->Disconnect(/*mayReconnect=*/true);
    Connect();
    // The third socket is still opening here. If the end of the second reset the client's state,
    // the next `Connect` would create a fourth.
    old.End();
    RunFrames();
    Connect();
    EXPECT_THAT(network.sockets, SizeIs(3)) << "the third is still opening";
}

} // namespace
} // namespace Nuvo

/*
 * Feeds answers to a client and checks which response hooks run, in what order and with what
 * value. Two `Store` objects and the fixture's `owner` own the hooks, and all of them write to the
 * same `events`, so the order across owners is visible. Most tests go through a scripted HTTP
 * answer, and the last one triggers the hooks directly.
 */
#include "net/base_api.h"
#include "tests/net/remote_fixture.h"

namespace Nuvo {
namespace {

using testing::AllOf, testing::ElementsAre, testing::HasSubstr;

struct Store : Object {
    Store(std::vector<std::string>& events, std::string name) : events(events), name(std::move(name)) {}

    void OnGold(int gold) { events.push_back(Format("{0} {1}", name, gold)); }
    void AfterGold(int gold) const { events.push_back(Format("{0} after {1}", name, gold)); }
    void OnGoldOf(int gold, const std::optional<RequestView>& request) {
        events.push_back(Format("{0} for {1}", gold, request ? request->uri + Json::Write(request->data) : "nobody"));
    }

    // Refers to the fixture's own list, which is built before the stores because it belongs to a
    // base class.
    std::vector<std::string>& events;
    std::string name;
};

class ResponseHooks : public ScriptedRemoteFixture {
protected:
    // Passes no callbacks, so the result holds only what hooks and observers recorded.
    std::vector<std::string> Feed(const std::string& body, int status = 200) {
        client->PerformRemoteCall("game/a/", {{"x", 1}});
        Answer(body, status);
        return TakeEvents();
    }

    void RecordTransactions() {
        client->AddResponseHookTransactionObserver([this](bool isOpen) { Record(isOpen ? "begin" : "end"); });
    }

    Store first{events, "first"};
    Store second{events, "second"};
};

// Keys run in the order in which they were first registered, so both hooks for "gold" precede
// "tree.version", although the second was added after it. Registering again for the same key and
// owner replaces the hook but keeps its place. The after-hook waits until the transaction has
// ended.
TEST_F(ResponseHooks, RunInOrderOfRegistrationInsideOneTransaction) {
    RecordTransactions();
    client->AddResponseHook("gold", {&first, [](int) { FAIL() << "replaced"; }});
    Watch("tree.version");
    client->AddResponseHook("gold", {&second, &Store::OnGold});
    client->AddResponseHook("gold", {&first, &Store::OnGold}, {&first, &Store::AfterGold});

    EXPECT_THAT(Feed(R"({"tree": {"version": null}, "gold": 5})"),
                ElementsAre("begin", "first 5", "second 5", "tree.version=null", "end", "first after 5"));
    // A path is matched from the root, so a "version" at the top isn't "tree.version". The
    // transaction opens and closes even if no hook runs.
    EXPECT_THAT(Feed(R"({"version": 1})"), ElementsAre("begin", "end"));

    client->RemoveResponseHook("gold", first);
    client->ClearResponseHooks(owner);
    EXPECT_THAT(Feed(R"({"tree": {"version": 1}, "gold": 6})"), ElementsAre("begin", "second 6", "end"));
}

TEST_F(ResponseHooks, OneThatFailsToConvertOrThrowsDoesNotStopTheRest) {
    RecordTransactions();
    // Text that is no number must not arrive as an empty optional, because the hook would take
    // that for a missing value.
    client->AddResponseHook("gold", {&first, [](const std::optional<int>&) { FAIL() << "would clear the store"; }});
    client->AddResponseHook("gold", {&second, [](const std::string&) { throw Error("boom"); }});
    Watch("gold");
    EXPECT_THAT(Feed(R"({"gold": "much"})"), ElementsAre("begin", "gold=\"much\"", "end"));
    EXPECT_THAT(log.TakeErrors(), AllOf(testing::Contains(HasSubstr("gold: expected a number")),
                                        testing::Contains(HasSubstr("Error triggering DataCallback"))));
}

TEST_F(ResponseHooks, AndCallbacksDoWithoutASpoiltRow) {
    using Rows = std::vector<Ref<ResponsePacket<int>>>;
    const RemoteSuccessCallback<Ref<ResponsePacket<Rows>>> success = [this](const Ref<ResponsePacket<Rows>>& packet) {
        Record(Format("{0} answered", packet->response.size()));
    };
    const auto call = [&] {
        client->PerformRemoteCall("a", {}, BaseAPI::Wrap(success));
        Answer(R"({"response": [{"response": 1}, {"response": []}, {"response": 3}]})");
        return TakeEvents();
    };
    EXPECT_THAT(call(), ElementsAre("2 answered"));
    client->AddResponseHook("response",
                            {&first, [this](const Rows& rows) { Record(Format("{0} hooked", rows.size())); }});
    EXPECT_THAT(call(), ElementsAre("2 hooked", "2 answered"));
    // One error comes from the first call. The second call adds two, as the hook and the callback
    // each read the rows for themselves.
    EXPECT_EQ(log.TakeErrors().size(), 3);
}

// With an error status, "data" is fed first, then "metadata", then the answer itself, and hooks
// get no request. With success, "data" isn't unpacked, so its gold of 7 is ignored, and the meta
// hook answers to "__meta_ban" but not to a plain "ban".
TEST_F(ResponseHooks, AnErrorAnswerFeedsItsDataThenItsMetadataThenItself) {
    client->AddResponseHookWithRequest("gold", {&first, &Store::OnGoldOf});
    client->AddMetaHook("ban", {&second, &Store::OnGold});
    EXPECT_THAT(Feed(R"({"gold": 1, "metadata": {"ban": 2}, "data": {"gold": 3}})", 400),
                ElementsAre("3 for nobody", "second 2", "1 for nobody"));
    EXPECT_THAT(Feed(R"({"__meta_ban": 4, "ban": 5, "gold": 6, "data": {"gold": 7}})"),
                ElementsAre(R"(6 for /game/a/{"x":1})", "second 4"));
}

TEST_F(ResponseHooks, ABatchKeepsItsHooksButNotTheirOwners) {
    auto doomed = New<Store>(events, "doomed");
    client->AddResponseHook("gold", {&first, &Store::OnGold});
    client->AddResponseHook("gold", {doomed, &Store::OnGold});
    client->PerformRemoteCall("a");
    // The answer has arrived but no frame has processed it. The hook removed afterwards still
    // runs, while the one whose owner has been destroyed must be skipped.
    network.LastTransfer().Answer({{"gold", 1}});

    client->RemoveResponseHook("gold", first);
    doomed = nullptr;
    RunFrames();
    EXPECT_THAT(events, ElementsAre("first 1"));
}

TEST_F(ResponseHooks, RemovalHidesAMemberFromLaterKeys) {
    // The order matters: "a" is removed whole, so "a.inner" finds nothing, but "b.inner" goes
    // before "b", which then shows only "rest".
    for (const char* key : {"a", "a.inner", "b.inner", "b"})
        Watch(key);
    const Value answer = Json::Parse(R"({"a": {"inner": 1}, "b": {"inner": 2, "rest": 3}, "c": 4})");
    client->TriggerResponseHooks(answer, false, {}, true);
    EXPECT_THAT(events, ElementsAre(R"(a={"inner":1})", "b.inner=2", R"(b={"rest":3})"));
    EXPECT_EQ(Json::Write(answer), R"({"c":4})");
}

} // namespace
} // namespace Nuvo

#include "localserver/core/feature.h"
#include "runtime/clock.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

// What every feature builds on: documents, changes and the queue of events.

namespace LocalServer {
namespace {

using testing::ElementsAre;

constexpr int64_t day = 86'400;

void Note(State& state, const Value& text) {
    ListAt(state.Document("diary", "entries"), "entries").Add(ValueList{text, state.Now()});
}

const Feature diary([](Game& game) {
    game.AddEvent("note", [](State& state, const ValueDictionary& arguments) { Note(state, arguments.Get("text")); });
    game.AddEvent("note_and_fail", [](State& state, const ValueDictionary&) {
        Note(state, "never");
        throw InvalidOperationError("The pen is broken");
    });
    game.AddEvent("pocket_money", [](const Player& player, const ValueDictionary&) {
        player["savings"] = player["savings"].AsOr(0) + 1;
    });
    game.AddRecurringEvent("chime", 600, [](State& state) {
        Value& count = state.Document("diary", "chimes")["count"];
        count = count.AsOr(0) + 1;
    });

    game.AddMember({.key = "savings"});
    game.AddMember("clubs", {.key = "club_rooms", .isSentByRow = true});
    game.AddAudience("clubs", [](const std::string&, const ValueDictionary& club) {
        std::vector<Audience> members;
        for (const Value& member : ListAt(club, "members"))
            members.push_back({.userId = member.As<int>()});
        return members;
    });
});

class LocalServerState : public testing::Test {
protected:
    void Start() { server.emplace(ServerOptions{.folder = folder.Path()}); }

    Value Read(const char* id) {
        Value copy;
        server->WithState([&](State& state) { copy = Value(state.Document("diary", id)).DeepClone(); });
        return copy;
    }

    ManualClock clock{DateTime::FromUnixSeconds(1000)};
    TempFolder folder;
    std::optional<Server> server;
};

TEST_F(LocalServerState, EventsRunOnceInTheOrderOfTimeEvenIfTheServerWasStopped) {
    Start();
    server->WithState([](State& state) {
        state.Schedule(1300, "note", {{"text", "late"}});
        state.Schedule(1100, "note", {{"text", "early"}});
        state.Schedule(1200, "note_and_fail");
        state.Schedule(1200 + day, "note", {{"text", "tomorrow"}});
    });
    server.reset();
    clock.AdvanceSeconds(500);
    LogCapture log;
    for (int start = 0; start < 2; ++start) {
        Start();
        EXPECT_EQ(Json::Write(Read("entries")), R"({"entries":[["early",1100],["late",1300]]})");
    }
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("The pen is broken")));

    server->AdvanceClock(TimeSpan::FromDays(1));
    EXPECT_EQ(Read("entries").Get("entries").AsList().Count(), 3);
}

TEST_F(LocalServerState, WhatRepeatsMakesUpForAnHourAtMost) {
    Start();
    clock.AdvanceSeconds(1800);
    server->RunDueEvents();
    EXPECT_EQ(Read("chimes").Get("count"), 3);
    clock.AdvanceSeconds(30 * day);
    server->RunDueEvents();
    EXPECT_LE(Read("chimes").Get("count").As<int>(), 3 + 8);
}

TEST_F(LocalServerState, DocumentsAreFoundByWhatTheActionHasDoneToThem) {
    Start();
    const auto owners = [](State& state) { return state.IdsWhere("clubs", "owner.name", "Ada"); };
    server->WithState([&](State& state) {
        for (const int id : {2, 10, 3})
            state.Document("clubs", id)["owner"] = ValueDictionary{{"name", "Ada"}};
        EXPECT_EQ(owners(state).size(), 3);
    });
    server->WithState([&](State& state) {
        EXPECT_THAT(owners(state), ElementsAre("2", "3", "10"));
        state.Remove("clubs", 3);
        state.Document("clubs", 2)["owner"] = nullptr;
        EXPECT_THAT(owners(state), ElementsAre("10"));
        EXPECT_THAT(state.Ids("clubs"), ElementsAre("2", "10"));
    });
}

TEST(LocalServerChanges, ReachTheCallerInTheAnswerAndOthersByPush) {
    const Game game;
    const TempFolder folder;
    State state(folder.Path() / "save.db", game);
    const auto room = [](int version, int chairs) {
        return ValueDictionary{{"row_version", version}, {"chairs", chairs}};
    };
    state.Transact([&] {
        state.Document("clubs", 1)["members"] = ValueList{7, 8};
        state.Document("clubs", 1)["club_rooms"] = ValueDictionary{{"a", room(4, 1)}, {"b", room(1, 1)}};
    });
    state.Transact([&] {
        state.Document("clubs", 1)["club_rooms"].Get("a").AsDictionary().Set("chairs", 2);
        const std::vector<State::PendingPush> changes = state.TakeChanges();
        ASSERT_EQ(changes.size(), 2);
        EXPECT_EQ(changes[1].audience.userId, 8);
        EXPECT_EQ(Json::Write(changes[1].payload), R"({"club_rooms":{"a":{"row_version":5,"chairs":2}}})");
    });
}

TEST(LocalServerGame, RefusesToServeAPathTwiceAndPrefersACallToItsFallback) {
    Game game;
    const auto serve = [](Call& call) { call.answer["served"] = true; };
    game.AddCall("game/test/", serve, Access::Anyone);
    game.AddFallback("game/test/", "{}");
    EXPECT_THROW(game.AddCall("/game/test/", serve), ArgumentError);
    EXPECT_THROW(game.AddMember({.key = "savings"}), ArgumentError);

    const TempFolder folder;
    State state(folder.Path() / "save.db", game);
    const Request request{.method = "POST", .path = "game/test/"};
    Call call(request, state, {});
    game.Serve(call);
    EXPECT_EQ(call.answer.Get("served"), true);
}

} // namespace
} // namespace LocalServer

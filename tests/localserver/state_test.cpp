#include "localserver/accounts/accounts.h"
#include "localserver/common/rewards.h"
#include "localserver/core/dispatcher.h"
#include "localserver/core/feature.h"
#include "runtime/clock.h"
#include "runtime/json.h"
#include "runtime/random.h"
#include "tests/localserver/test_server.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

// Tests what all features are built on: documents, changes and the queue of events.

namespace LocalServer {
namespace {

using testing::ElementsAre;

constexpr int64_t day = 86'400;
constexpr int shopper = 900'001;

void AddDiaryEntry(State& state, const Value& text) {
    ListAt(state.Document("diary", "entries"), "entries").Add(ListRef{text, state.Now()});
}

const Feature diary([](Game& game) {
    game.AddEvent("note",
                  [](State& state, const DictionaryRef& arguments) { AddDiaryEntry(state, arguments.Get("text")); });
    game.AddEvent("note_and_fail", [](State& state, const DictionaryRef&) {
        AddDiaryEntry(state, "never");
        throw InvalidOperationError("The pen is broken");
    });
    game.AddEvent("pocket_money", [](const Player& player, const DictionaryRef&) {
        player["savings"] = player["savings"].AsOr(0) + 1;
    });
    game.OnTimeJump([](const Player& player, int64_t seconds) { player["seconds_asleep"] = seconds; });
    game.AddCall(
        "test/buy",
        [](Call& call) {
            const Player player(call.state, shopper);
            Charge(player, {RewardType::Points, 0, 1});
            Grant(player, {RewardType::Item, 301, 1});
            player.Schedule(player.Now(), "pocket_money");
        },
        Access::Anyone);
    game.AddRecurringEvent("chime", 600, [](State& state) {
        Value& count = state.Document("diary", "chimes")["count"];
        count = count.AsOr(0) + 1;
        if (state.Now() == 2200)
            throw Refusal("The bell is stuck.");
    });

    game.AddMember({.key = "savings"});
    game.AddMember("clubs", {.key = "club_rooms", .isSentByRow = true});
    game.AddAudience("clubs", [](State& state, const std::string& id) {
        std::vector<Audience> members;
        for (const Value& member : ListAt(state.Document("clubs", id), "members"))
            members.push_back({.userId = member.As<int>()});
        return members;
    });
});

class LocalServerState : public testing::Test {
protected:
    void StartServer() { server.emplace(ServerOptions{.folder = folder.Path()}); }

    Value ReadDiary(const char* id) {
        Value copy;
        server->WithState([&](State& state) { copy = Value(state.Document("diary", id)).DeepClone(); });
        return copy;
    }

    ManualClock clock{DateTime::FromUnixSeconds(1000)};
    TempFolder folder;
    std::optional<Server> server;
};

TEST_F(LocalServerState, EventsRunOnceInTheOrderOfTimeEvenIfTheServerWasStopped) {
    StartServer();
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
        StartServer();
        EXPECT_EQ(Json::Write(ReadDiary("entries")), R"({"entries":[["early",1100],["late",1300]]})");
    }
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("The pen is broken")));

    server->AdvanceClock(TimeSpan::FromDays(1));
    EXPECT_EQ(ReadDiary("entries").Get("entries").AsList().Count(), 3);
}

TEST_F(LocalServerState, AClockThatWasAheadStopsNothing) {
    clock.AdvanceSeconds(30 * day);
    StartServer();
    server->WithState([](State& state) { state.Schedule(state.Now() + 100, "note", {{"text", "in time"}}); });
    server.reset();
    clock.SetUtcNow(DateTime::FromUnixSeconds(2000));
    StartServer();
    clock.AdvanceSeconds(100);
    server->RunDueEvents();
    EXPECT_EQ(ReadDiary("entries").Get("entries").AsList().Count(), 1);
}

TEST_F(LocalServerState, WhatRepeatsMakesUpForAnHourAtMost) {
    StartServer();
    clock.AdvanceSeconds(1800);
    server->RunDueEvents();
    EXPECT_EQ(ReadDiary("chimes").Get("count"), 2) << "one of three was refused, and the next still came";
    clock.AdvanceSeconds(30 * day);
    server->RunDueEvents();
    EXPECT_LE(ReadDiary("chimes").Get("count").As<int>(), 2 + 8);
}

TEST_F(LocalServerState, AnEventWaitsWhileItCannotBeSaved) {
    StartServer();
    server->WithState([](State& state) { state.Schedule(1100, "note", {{"text", "patient"}}); });
    const auto report = [&] { return server->Post("game/metrics/send_experiment_events", {{"events", "[]"}}).status; };
    EXPECT_EQ(report(), 200);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{.rlim_cur = 0, .rlim_max = limit.rlim_max};
    const auto previous = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    LogCapture log;
    clock.SetUtcNow(clock.UtcNow().AddSeconds(day)); // As after a night in which the device was asleep.
    for (int attempt = 0; attempt < 3; ++attempt) {
        clock.AdvanceSeconds(100);
        server->RunDueEvents();
    }
    const int status = report();
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, previous);
    EXPECT_EQ(status, 200) << "nothing to save";
    EXPECT_EQ(log.TakeErrors().size(), 1);

    clock.AdvanceSeconds(100);
    server->RunDueEvents();
    EXPECT_EQ(Json::Write(ReadDiary("entries")), R"({"entries":[["patient",1100]]})");
    server->WithState([](State& state) { EXPECT_EQ(Player(state, shopper)["seconds_asleep"], day); });
}

TEST_F(LocalServerState, DocumentsAreFoundByWhatTheActionHasDoneToThem) {
    StartServer();
    const auto owners = [](State& state) { return state.IdsWhere("clubs", "owner.name", "Ada"); };
    server->WithState([&](State& state) {
        for (const int id : {2, 10, 3})
            state.Document("clubs", id)["owner"] = DictionaryRef{{"name", "Ada"}};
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

/// Serves purchases in a separate process, and kills that process after some answers. Returns how many purchases were
/// answered.
int BuyUntilKilled(const std::filesystem::path& folder, int answersToWaitFor) {
    int pipeEnds[2];
    EXPECT_EQ(pipe(pipeEnds), 0);
    const pid_t child = fork();
    if (child == 0) {
        Server server({.folder = folder});
        while (server.Post("test/buy", {}).status == 200 && write(pipeEnds[1], "x", 1) == 1) {
        }
        _exit(EXIT_FAILURE);
    }
    close(pipeEnds[1]);
    int answers = 0;
    for (char answer = 0; read(pipeEnds[0], &answer, 1) == 1; ++answers) {
        if (answers == answersToWaitFor)
            kill(child, SIGKILL);
    }
    close(pipeEnds[0]);
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status));
    return answers;
}

TEST_F(LocalServerState, AKillAtAnyMomentLosesNothingThatWasAnsweredAndDoublesNothing) {
    StartServer();
    server->WithState([](State& state) { Player(state, shopper).Rows("bank_account")["points"] = 100'000; });
    const auto read = [&](const char* path) {
        int number = 0;
        server->WithState(
            [&](State& state) { number = Json::Select(Player(state, shopper).Saved(), path)->As<int>(); });
        return number;
    };
    int bought = read("user_items.301.count");
    const int before = bought;
    Random dice(1);
    for (int round = 0; round < 6; ++round) {
        server.reset();
        const int answered = BuyUntilKilled(folder.Path(), dice.Range(0, 30));
        StartServer();
        const int nowBought = read("user_items.301.count");
        EXPECT_GE(nowBought, bought + answered);
        EXPECT_LE(nowBought, bought + answered + 1) << "at most one answer was still on its way";
        bought = nowBought;
        EXPECT_EQ(read("bank_account.points"), 100'000 - (bought - before));
        EXPECT_EQ(read("savings"), bought - before) << "each purchase planned one event";
    }
}

TEST(LocalServerChanges, ReachTheCallerInTheAnswerAndOthersByPush) {
    const Game game;
    const TempFolder folder;
    State state(folder.Path() / "save.db", game);
    const auto room = [](int version, int chairs) {
        return DictionaryRef{{"row_version", version}, {"chairs", chairs}};
    };
    state.Transact([&] {
        state.Document("clubs", 1)["members"] = ListRef{7, 8};
        state.Document("clubs", 1)["club_rooms"] = DictionaryRef{{"a", room(4, 1)}, {"b", room(1, 1)}};
    });
    state.Transact([&] {
        state.Document("clubs", 1)["club_rooms"].Get("a").AsDictionary().Set("chairs", 2);
        const std::vector<State::PendingPush> changes = state.PrepareChangesForClients();
        ASSERT_EQ(changes.size(), 2);
        EXPECT_EQ(changes[1].audience.userId, 8);
        EXPECT_EQ(Json::Write(changes[1].payload), R"({"club_rooms":{"a":{"row_version":5,"chairs":2}}})");
    });
}

struct RecordingSocket final : Socket {
    void Send(std::string frame) override { frames.push_back(std::move(frame)); }
    void Close(int, std::string) override {}
    void Drop() override {}

    std::vector<std::string> frames;
};

TEST(LocalServerChanges, OfASecondDocumentArePushedWhenTheAnswerHasTheFirst) {
    const ManualClock clock(DateTime::FromUnixSeconds(1000));
    const TempFolder folder;
    Dispatcher dispatcher(folder.Path() / "save.db", /*recordsRequests=*/false, /*isQuiet=*/true);
    Request request{.method = "POST", .path = "test/paint"};
    dispatcher.RunAction([&](State& state) {
        const DictionaryRef account = Accounts(state).Create({{"user_id", shopper}});
        request.accessToken = Accounts::IssueAccessToken(account);
    });
    const auto paint = [](Call& call) {
        for (const int id : {1, 2}) {
            const DictionaryRef club = call.state.Document("clubs", id);
            club["members"] = ListRef{shopper};
            club["club_rooms"] = DictionaryRef{{ToText(id), "blue"}};
        }
    };
    dispatcher.game.ReplaceCall("test/paint", paint, Access::LoggedIn);
    const auto socket = std::make_shared<RecordingSocket>();
    dispatcher.OnSocketOpened(request, socket);
    dispatcher.Serve(request, [](const Reply& reply) {
        EXPECT_EQ(reply.body, R"({"club_rooms":{"1":"blue"},"server_time":1000})");
    });
    EXPECT_THAT(socket->frames, ElementsAre(R"({"type":0,"payload":{"club_rooms":{"2":"blue"},"server_time":1000}})"));
}

TEST(LocalServerChanges, OfAPlayerWithoutASocketArePushedOnceThereIsOne) {
    const ManualClock clock(DateTime::FromUnixSeconds(1000));
    const TempFolder folder;
    Dispatcher dispatcher(folder.Path() / "save.db", /*recordsRequests=*/false, /*isQuiet=*/true);
    Request handshake;
    dispatcher.RunAction([&](State& state) {
        const DictionaryRef account = Accounts(state).Create({{"user_id", shopper}});
        handshake.accessToken = Accounts::IssueAccessToken(account);
        state.Document("players", shopper)["savings"] = 5;
    });
    const auto save = [&](int amount) {
        dispatcher.RunAction([&](State& state) { Player(state, shopper)["savings"] = amount; });
    };
    save(6);
    save(7);
    const auto socket = std::make_shared<RecordingSocket>();
    dispatcher.OnSocketOpened(handshake, socket);
    EXPECT_THAT(socket->frames, ElementsAre(R"({"type":0,"payload":{"savings":7,"server_time":1000}})"));
    dispatcher.OnSocketClosed(handshake.connectionId);
    dispatcher.OnSocketOpened(handshake, socket);
    EXPECT_EQ(socket->frames.size(), 1) << "nothing has changed since";

    // After a pause, the client asks for its whole state. The server doesn't know yet that the client's old socket is
    // closed, so the next push gets lost there. The server must repeat this push over the new socket.
    const Request resume{.method = "POST", .path = "test/resume", .accessToken = handshake.accessToken};
    dispatcher.game.ReplaceCall(
        resume.path, [](Call& call) { call.answer["game_state"] = DictionaryRef(); }, Access::LoggedIn);
    dispatcher.Serve(resume, [](const Reply&) {});
    save(8);
    const auto next = std::make_shared<RecordingSocket>();
    handshake.connectionId = 1;
    dispatcher.OnSocketOpened(handshake, next);
    EXPECT_THAT(next->frames, ElementsAre(R"({"type":0,"payload":{"savings":8,"server_time":1000}})"));

    // The server pushes the savings 8, and then answers with 9. The client may receive the push last, and can't tell
    // which value is newer. So the server must push the 9, too.
    dispatcher.RunAction([&](State& state) { Player(state, shopper).Schedule(state.Now(), "pocket_money"); });
    dispatcher.Serve(resume, [](const Reply&) {});
    EXPECT_EQ(next->frames.back(), R"({"type":0,"payload":{"savings":9,"server_time":1000}})");
}

TEST(LocalServerChanges, AreAnsweredAgainAlikeToAPlayerWithoutSavings) {
    const ManualClock clock(DateTime::FromUnixSeconds(1000));
    const TempFolder folder;
    Dispatcher dispatcher(folder.Path() / "save.db", /*recordsRequests=*/false, /*isQuiet=*/true);
    Request request{.method = "POST", .path = "test/look", .headers = {{"Idempotency-Key", "one"}}};
    dispatcher.RunAction([&](State& state) {
        request.accessToken = Accounts::IssueAccessToken(Accounts(state).Create({{"user_id", shopper}}));
        state.Document("players", shopper)["looks"] = 0;
    });
    const auto look = [](Call& call) {
        call.Caller()["looks"] = 1;
        call.answer["savings"] = 0;
    };
    dispatcher.game.ReplaceCall(request.path, look, Access::LoggedIn);
    for (int i = 0; i < 2; ++i)
        dispatcher.Serve(request,
                         [](const Reply& reply) { EXPECT_EQ(reply.body, R"({"savings":0,"server_time":1000})"); });
}

TEST(LocalServerPaths, CannotBeAddedTwiceAndPreferACallToItsDefaultAnswer) {
    Game game;
    const auto serve = [](Call& call) { call.answer["served"] = true; };
    game.AddCall("game/test/", serve, Access::Anyone);
    game.AddDefaultAnswer("game/test/", "{}");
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

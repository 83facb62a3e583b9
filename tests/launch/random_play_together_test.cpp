/*
 * Lets two game clients play at random against one server, and checks that each client ends up
 * showing what the server has saved. The test process owns the server and decides whose turn it
 * is: it advances the client whose clock is behind, and exchanges lines of JSON with it. A client
 * sends its time, whether it is idle and perhaps an answer, then waits for a line that may hold an
 * order. Each round gives the players possessions, lets them play in some weather, calls them
 * home, and compares their reports with the save.
 */
#include "app/launch_settings.h"
#include "game/core/stores/user_store.h"
#include "localserver/core/refusal.h"
#include "localserver/groups/crews.h"
#include "localserver/realm/city.h"
#include "net/remote_client_configuration.h"
#include "runtime/format.h"
#include "tests/launch/client_process.h"
#include "tests/launch/goods.h"
#include "tests/launch/random_dealings.h"
#include "tests/launch/ties.h"

#include <gmock/gmock.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <iostream>

// In this test, two clients play at random on the same server, each in a process of its own. The same seed leads to a
// similar game, but not always to the same one. So the test only runs when somebody starts it by hand:
//
//     PELLORY_SEED=7 PELLORY_ROUNDS=50 build/dev/launch_tests --gtest_also_run_disabled_tests \
//         --gtest_filter='RandomPlayTogether*'

namespace Pellory {
namespace {

using LocalServer::Fault;
using LocalServer::Request;

constexpr int actionsPerRound = 60;

// Each client draws its starting place separately, so both can begin at the same one.
constexpr const char* places[] = {"Inventory", "City",    "Razezes", "Minimap",      "Research", "Building",
                                  "Reports",   "Errands", "Store",   "Contests",     "Chat",     "Bedrooms",
                                  "Security",  "Story",   "Crew",    "Allies",       "Friends",  "Gifts",
                                  "Mail",      "Account", "Timers",  "Daily Reward", "Settings"};

// A variable that is set must begin with a number: `std::stoi` throws on "" or "abc", but reads
// "7x" as 7.
int FromEnvironment(const char* variable, int otherwise) {
    const char* value = getenv(variable);
    return value ? std::stoi(value) : otherwise;
}

/// Each of the two clients runs this test in its own process. `RandomPlayTogether` starts the processes, and tells them
/// what to do.
class ClientOfTwo : public RandomDealings {
protected:
    ClientOfTwo() : RandomDealings(FromEnvironment(ClientProcess::seedVariable, 0)) {
        // The client's loop has no end of its own. With this signal, the kernel kills the client
        // when its parent dies, so no client stays behind.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        LaunchSettings::serverConfiguration = RemoteClientConfiguration::Load(getenv(ClientProcess::serverVariable));
    }

    // Hands the turn to the test process and blocks until it is given back. A busy client first
    // uses up its turn: with a turn that ends at 3.1 seconds, a call at 3.05 returns at once. An
    // idle client hands over at each call, so that it hears of a new order soon.
    void LetOthersPlay() override {
        if (clock.Monotonic() < turnEnd && !isIdle)
            return;
        // `std::exchange` clears the answer, so each answer is sent once.
        line.Write(DictionaryRef{
            {"time", clock.Monotonic().Ticks()}, {"is_idle", isIdle}, {"answer", std::exchange(answer, {})}});
        // Each line replaces the order, and a null means that there is none. An order should
        // therefore reach an idle client: a busy one could lose it to the next line. If nothing
        // can be read, `_exit` ends the process at once, without the rest of the test.
        if (const std::optional<Value> heard = line.Read())
            order = *heard;
        else
            _exit(1);
        turnEnd = clock.Monotonic() + TimeSpan::FromSeconds(0.1);
    }

    // Plays on until `LetOthersPlay` has received an order. The client counts as idle just for
    // this time, which is what `AwaitBoth` waits for.
    Value AwaitOrder() {
        isIdle = true;
        while (order.IsNull())
            PlayInLongFrames(0.1);
        isIdle = false;
        return std::exchange(order, {});
    }

    // Carries out one order. Any task other than "play" and "come home" is taken as a request for
    // a report, whose answer leaves with the next line that `LetOthersPlay` writes.
    void Follow(const Value& told) {
        const std::string task = told.Get("task").AsText();
        if (task == "play") {
            GoTo(told.Get("place").AsText());
            SetStorm(told.Get("is_stormy").As<bool>());
            for (int action = 0; action < actionsPerRound; ++action)
                DealWith(told.Get("other").As<int>(), told.Get("home"));
        } else if (task == "come home") {
            SetStorm(false);
            ExpectAWayHome();
        } else {
            answer = Report();
        }
    }

private:
    // Describes what this client shows, for `ExpectAgreement` to judge. The errors are taken out
    // of the log, so the receiver must collect them over several reports. `has_failed` passes on
    // the checks that failed in this process, which the other process can't see by itself.
    Value Report() {
        const ListRef ties, errors;
        for (const std::string& tie : ShownTies())
            ties.Add(tie);
        for (const std::string& error : log.TakeErrors()) {
            Note(error);
            errors.Add(error);
        }
        return DictionaryRef{{"user", UserStore::Instance().UserId()},
                             {"goods", ShownGoods()},
                             {"ties", ties},
                             {"errors", errors},
                             {"has_failed", HasFailure()}};
    }

    // The line is read and written through the same descriptor, so standard input must be a
    // channel that works in both directions. Standard output stays free for the test's own
    // messages.
    JsonLine line{STDIN_FILENO};
    TimeSpan turnEnd;
    bool isIdle = false;
    Value order;
    Value answer;
};

// This loop runs until the process is killed or `LetOthersPlay` exits.
TEST_F(ClientOfTwo, DISABLED_PlaysAsTold) {
    StartNewGame();
    while (true)
        Follow(AwaitOrder());
}

// `PlayARound` tells the clients that both Stormy and Slow are stormy, but `SetWeather` disturbs
// the server differently for each. The test casts numbers to this type, so the order of the names
// decides the order of the rounds.
NAMED_ENUM(Weather, Calm, Stormy, Slow);

class RandomPlayTogether : public testing::Test {
protected:
    // Keeps the two clients close together in time by letting the one that is behind play next.
    // With clients at 5.0 and 5.1 seconds, the test's clock moves to 5.0, events due by then run,
    // and the first client plays. At equal times, the first client goes first. The clock is never
    // turned back.
    void PlayUntil(const std::function<bool()>& isDone) {
        while (!isDone()) {
            ClientProcess& next = clients[0]->Time() <= clients[1]->Time() ? *clients[0] : *clients[1];
            if (const TimeSpan passed = next.Time() - clock.Monotonic(); passed.Ticks() > 0) {
                clock.Advance(passed);
                server.RunDueEvents();
            }
            if (clock.Monotonic() >= nextTrouble)
                MakeTrouble();
            next.PlayFrame();
        }
    }
    void AwaitBoth() {
        PlayUntil([&] { return clients[0]->IsIdle() && clients[1]->IsIdle(); });
    }
    // Both clients play on while the answer is awaited, so the other one can still change things
    // in the meantime.
    Value ReportOf(ClientProcess& client) {
        client.Tell(DictionaryRef{{"task", "report"}});
        Value report;
        PlayUntil([&] { return !(report = client.TakeAnswer()).IsNull(); });
        return report;
    }

    /// Prepares both players for a round: gives them possessions, and sometimes brings them into the same crew.
    void BringTogether(int round) {
        for (size_t i = 0; i < clients.size(); ++i) {
            // Asks the client who its player is. If the client has deleted its player's account, it plays as another
            // player now.
            users[i] = ReportOf(*clients[i]).Get("user").As<int>();
            // `insert` reports true just for an id that hasn't been seen before, so a player gets
            // the living room once, even one that replaces a deleted player.
            if (known.insert(users[i]).second)
                server.SetLivingRoom(5, users[i]);
            server.ChangePlayer(means, users[i]);
        }
        // Subtracting the leader from the sum leaves the other player: of users 3 and 8 with
        // leader 8, the other is 3.
        const int leader = users[dice.Range(0, 2)], other = users[0] + users[1] - leader;
        // With 0, both join crew 1. With 1, both leave their crews, and the leader founds a new
        // one that the other asks to join. With 2 or 3, the crews stay as they are.
        const int crewKind = dice.Range(0, 4);
        server.WithState([&](LocalServer::State& state) {
            using namespace LocalServer;
            for (const int user : users) {
                if (crewKind == 0)
                    JoinCrewAs({state, user}, 1, LocalServer::CrewRole::Member);
                else if (crewKind == 1)
                    LeaveCrew({state, user});
            }
        });
        if (crewKind == 1) {
            const DictionaryRef founding{{"name", Format("Crew {0}", round)},
                                         {"tag", ToText(round)},
                                         {"use_points", true},
                                         {"language", "en"},
                                         {"description", "Hello!"},
                                         {"allow_join", true},
                                         {"auto_accept_join", dice.Range(0, 2) == 0}};
            server.Perform(leader, "game/group/create_group/", founding);
            try {
                server.Perform(other, "game/group/request_join/",
                               {{"group_id", server.Saved("group_info.group_id", leader)}});
            } catch (const LocalServer::Refusal&) {
                // Players can only join a crew of their own city. By now, these two players may live in different
                // cities.
            }
        }
    }

    // Both orders are given before the weather changes, and no client plays a frame until
    // `AwaitBoth`. The description is printed first, so that it can be read even if the round
    // never ends.
    void PlayARound(Weather newWeather) {
        std::string description = Format("{0} weather", newWeather);
        for (size_t i = 0; i < clients.size(); ++i) {
            const char* place = places[dice.Range(0, static_cast<int>(std::size(places)))];
            description += Format(", {0} from {1}", users[i], place);
            const int other = users[1 - i];
            clients[i]->Tell(DictionaryRef{{"task", "play"},
                                           {"place", place},
                                           {"is_stormy", newWeather != Weather::Calm},
                                           {"other", other},
                                           {"home", HomeOf(other)}});
        }
        std::cout << description << std::endl;
        SetWeather(newWeather);
        AwaitBoth();
        SetWeather(Weather::Calm);
        ComeHome();
    }

    void ComeHome() {
        for (const auto& client : clients)
            client->Tell(DictionaryRef{{"task", "come home"}});
        AwaitBoth();
    }

    // Asks for reports until one matches the save or the time is up. Errors from all the reports
    // are kept and judged together at the end, while just the last differences count.
    void ExpectAgreement(ClientProcess& client, bool hasRestarted) {
        std::vector<std::string> differences, errors;
        // Gives the client 20 seconds to receive everything. After a network storm, it can take up to 8 seconds until
        // it repeats a failed call.
        const TimeSpan end = clock.Monotonic() + TimeSpan::FromSeconds(20);
        do {
            const Value report = ReportOf(client);
            for (const Value& error : report.Get("errors").AsList())
                errors.push_back(error.AsText());
            EXPECT_FALSE(report.Get("has_failed").As<bool>());
            differences = DifferencesOf(report);
        } while (!differences.empty() && clock.Monotonic() < end);
        ExpectOnlyExplained(errors, hasRestarted);
        EXPECT_THAT(differences, testing::IsEmpty());
        if (HasFailure())
            std::cout << client.LastWords() << std::endl;
    }

    size_t CountLogins() { return server.Requests("game/auth/oauth/").size(); }

    // Members are created in this order and destroyed in reverse: the server needs the seed, the
    // configuration needs the server, and the clients are gone before the server is.
    const int seed = FromEnvironment("PELLORY_SEED", 0);
    ManualClock clock;
    LocalServer::TestServer server{{.isQuiet = seed % 2 == 0}};
    const std::filesystem::path configuration = server.WriteClientConfiguration();
    std::array<std::unique_ptr<ClientProcess>, 2> clients;

private:
    static constexpr const char* means = R"({
        "resources": {"1": {"amount": 9000}}, "bank_account": {"points": 900},
        "user_items": {"101": {"counter_unit_id": 101, "count": 9}, "501": {"counter_unit_id": 501, "count": 1},
                       "502": {"counter_unit_id": 502, "count": 1}, "504": {"counter_unit_id": 504, "count": 1},
                       "601": {"counter_unit_id": 601, "count": 2}},
        "user_requirements": {"101": {"requirement_id": 101, "level": 2},
                              "105": {"requirement_id": 105, "level": 1}}})";

    /// Returns the tile of the player's home. If the player has no home any more, returns the corner of the city.
    DictionaryRef HomeOf(int user) {
        DictionaryRef tile{{"x", 0}, {"y", 0}};
        server.WithState([&](LocalServer::State& state) {
            if (const auto home = FindObject(state, LocalServer::sitesKind, {LocalServer::SiteType::Home, user}))
                tile = {{"x", home->At("x")}, {"y", home->At("y")}};
        });
        return tile;
    }

    // Calm weather removes the faults before it releases the delayed calls, so that no further
    // calls are held back.
    void SetWeather(Weather newWeather) {
        weather = newWeather;
        if (weather == Weather::Calm) {
            server.ClearFaults();
            return server.ReleaseDelayed();
        }
        // The faults get random numbers of their own. Otherwise, the number of calls would change
        // what the test draws next. The shared pointer lets copies of the function continue the
        // same sequence.
        server.Disturb([this, dice = std::make_shared<Random>(dice.Range(0, INT_MAX))](const Request& request) {
            if (weather == Weather::Stormy)
                return DrawFault(*dice);
            // Delays some calls, so that both players act before the server serves the first call. Calls over a
            // WebSocket aren't delayed, because they must keep their order.
            return !request.overSocket && dice->Range(0, 3) == 0 ? std::optional(Fault::Delay()) : std::nullopt;
        });
    }

    // In slow weather, delayed calls are released every 0.5 seconds, otherwise every 2. Outside
    // calm weather, each time has a chance of 1 in 40 to drop the sockets, and the same chance to
    // move the server's clock forward by 1 to 299 seconds.
    void MakeTrouble() {
        nextTrouble = clock.Monotonic() + TimeSpan::FromSeconds(weather == Weather::Slow ? 0.5 : 2);
        server.ReleaseDelayed();
        const int roll = weather == Weather::Calm ? -1 : dice.Range(0, 40);
        if (roll == 0)
            server.DropSockets();
        else if (roll == 1)
            server.AdvanceClock(TimeSpan::FromSeconds(dice.Range(1, 300)));
    }

    // Ties that are shown and saved cancel out. With A and B shown, and B and C saved, the result
    // is "Only shown: A" and "Only saved: C". The sets make a repeated tie count once.
    std::vector<std::string> DifferencesOf(const Value& report) {
        const int user = report.Get("user").As<int>();
        std::vector<std::string> differences = GoodsAtOdds(server, user, report.Get("goods").AsDictionary());
        std::set<std::string> shown, saved = SavedTies(server, user);
        for (const Value& tie : report.Get("ties").AsList())
            shown.insert(tie.AsText());
        for (const std::string& tie : shown)
            differences.push_back("Only shown: " + tie);
        for (const std::string& tie : saved) {
            if (std::erase(differences, "Only shown: " + tie) == 0)
                differences.push_back("Only saved: " + tie);
        }
        return differences;
    }

    Random dice{static_cast<uint64_t>(seed)};
    std::array<int, 2> users{};
    std::set<int> known;
    Weather weather = Weather::Calm;
    TimeSpan nextTrouble;
};

TEST_F(RandomPlayTogether, DISABLED_LeavesBothInAgreementWithTheSave) {
    // Seed 7 gives the clients the seeds 14 and 15, so different seeds of the test never share a
    // client's seed.
    for (size_t i = 0; i < clients.size(); ++i)
        clients[i] = std::make_unique<ClientProcess>("ClientOfTwo.*", configuration, seed * 2 + static_cast<int>(i));
    AwaitBoth();
    for (int round = 0, rounds = FromEnvironment("PELLORY_ROUNDS", 1); round < rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        BringTogether(round);
        ComeHome();
        const size_t logins = CountLogins();
        // The rounds go through Slow, Calm and Stormy in turn: round 0 gives 2, round 1 gives 0,
        // and round 2 gives 1.
        PlayARound(static_cast<Weather>((round + 2) % 3));
        // A login by either client during the round counts as a restart for both.
        for (const auto& client : clients)
            ExpectAgreement(*client, CountLogins() > logins);
    }
}

} // namespace
} // namespace Pellory

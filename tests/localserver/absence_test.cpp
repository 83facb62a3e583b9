/*
 * Checks what the server does to a player during absence and when the device's clock jumps. The
 * tests run a dispatcher on a manual clock and a save file in a temporary folder. Time passes in
 * three ways: the clock advances while the server runs, only the system's clock is set, or the
 * server is gone in the meantime and starts again from the same file. Each test then compares
 * saved values with what a player should still have.
 */
#include "localserver/accounts/accounts.h"
#include "localserver/common/rewards.h"
#include "localserver/core/dispatcher.h"
#include "localserver/core/world.h"
#include "localserver/home/rooms.h"
#include "localserver/realm/attacks.h"
#include "localserver/realm/shields.h"
#include "localserver/story/novelties.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"
#include "runtime/clock.h"
#include "runtime/hash_set.h"
#include "runtime/json.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

// Tests what happens while nobody plays: the game is closed, the device is asleep, or the game is open but nobody taps.
// Also tests clocks that are wrong.

namespace LocalServer {
namespace {

constexpr int64_t coins = 20'000, hour = 3600, day = 24 * hour;

// Stands for a connected client, whose incoming messages these tests don't need.
struct IgnoringSocket final : Socket {
    void Send(std::string) override {}
    void Close(int, std::string) override {}
    void Drop() override {}
};

/// A player whose Living Room is at level 4, and who has many coins. Their client has an open WebSocket.
class LocalServerAbsence : public testing::Test {
protected:
    // The order matters: starting the server yields the secret that creating the user requires,
    // and the answer holds the access token for all later calls. The player can be prepared only
    // after that, and the socket opens last with the finished handshake.
    explicit LocalServerAbsence(bool isQuiet = true) : isQuiet(isQuiet) {
        StartServer();
        const Value packet = Call("game/auth/create_user/",
                                  {{"client_secret", secret}, {"client_information", R"({"udid": "laptop"})"}});
        handshake.accessToken = packet.Get("access_token").AsText();
        handshake.connectionId = 1;
        server->RunAction([](State& state) {
            const Player player(state, 1);
            CompleteTutorial(player);
            SetRoomLevel(player, 1, 4);
            UnlockDueNovelties(player);
            player.Rows("resources")["1"] = DictionaryRef{{"type", 1}, {"amount", coins}};
        });
        server->OnSocketOpened(handshake, std::make_shared<IgnoringSocket>());
    }

    // Also serves as a restart. The old server is destroyed before the new one opens the same
    // file, so the saved state carries over.
    void StartServer() {
        server.reset();
        server.emplace(folder.Path() / "save.db", /*recordsRequests=*/false, isQuiet);
        server->RunAction([&](State& state) { secret = Accounts(state).ClientSecret(); });
    }

    // Sends a request with the player's token and connection. The callback writes to a local
    // variable, so the reply has to arrive before `Serve` returns.
    Value Call(const std::string& path, const DictionaryRef& parameters = {}) {
        Request request = handshake;
        request.method = "POST";
        request.path = path;
        request.parameters = parameters;
        Value answer;
        server->Serve(request, [&](const Reply& reply) { answer = Json::Parse(reply.body); });
        return answer;
    }

    /// Advances only the system's clock, as when the device is asleep.
    void Sleep(int64_t seconds) {
        clock.SetUtcNow(clock.UtcNow().AddSeconds(static_cast<double>(seconds)));
        // Setting the clock alone triggers nothing here, so the events that have come due are run
        // explicitly.
        server->RunDueEvents();
    }

    // Returns null if the path leads nowhere. The value is cloned, because the state is only meant
    // to be used inside the action.
    Value Saved(const char* path) {
        Value copy;
        server->RunAction([&](State& state) {
            if (const Value* found = Json::Select(Player(state, 1).Saved(), path))
                copy = found->DeepClone();
        });
        return copy;
    }

    const bool isQuiet;
    // Members are destroyed in reverse order, so the server goes before the folder with its file
    // and before the clock.
    ManualClock clock;
    TempFolder folder;
    std::optional<Dispatcher> server;
    Request handshake;
    std::string secret;
};

class LocalServerNight : public LocalServerAbsence {
protected:
    LocalServerNight() : LocalServerAbsence(/*isQuiet=*/false) {}

    /// Lets this many minutes pass. In each of them, the client makes this call once.
    void PassMinutes(int minutes, const char* call) {
        // Looks for attacks after every single minute, since a march may be over and gone by the
        // end of the loop.
        for (int minute = 0; minute < minutes; ++minute) {
            clock.AdvanceSeconds(60);
            Call(call, {{"resource_type", 1}});
            RecordAttacks();
        }
    }

    // Notes the ids of attacks on the player. Marches that are seen in several minutes count once,
    // because the ids form a set.
    void RecordAttacks() {
        server->RunAction([&](State& state) {
            for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
                if (IsAttack(IntentOf(march)) && DetailOf(march, Detail::TargetUserId) == 1)
                    attackIds.Add(march.At("object_id").As<int64_t>());
            }
        });
    }

    HashSet<int64_t> attackIds;
};

TEST_F(LocalServerNight, AsleepOrOpenWithoutATapBringsOneVisitAtMost) {
    for (const bool isAsleep : {true, false}) {
        attackIds.Clear();
        // The next attack is due in half a minute. It will come from a neighbour who can beat the player's heroes.
        server->RunAction([](State& state) {
            const Player player(state, 1);
            // With 1770 seconds, the 30 that are missing make 1800, so the attack falls into the
            // first of the minutes below.
            player["seconds_of_peace"] = 1770;
            player["intrusions"] = 1;
            player.Rows("resources")["1"].AsDictionary().Set("amount", coins);
            SetShield(player, 0);
        });
        // Two minutes of collecting count as playing. After that the player either sleeps for 8
        // hours or leaves the game open for 150 minutes with nothing but pings. Neither may bring
        // a second attack.
        PassMinutes(2, "game/resource/collect_produced_resources/");
        if (isAsleep)
            Sleep(8 * hour);
        PassMinutes(isAsleep ? 1 : 150, "game/nonessential/ping/");
        EXPECT_EQ(attackIds.Count(), 1) << isAsleep;
        // Of 20,000 coins, at least 15,000 must be left.
        EXPECT_GE(Saved("resources.1.amount").As<int64_t>(), coins * 3 / 4) << isAsleep;
    }
}

TEST_F(LocalServerAbsence, AClockThatIsSetRightHasEatenNoPaidTime) {
    constexpr const char* builder = "pellory.second_builder";
    const auto subscriptionEnd = [&] {
        return Saved("user_subscriptions").AsDictionary().At(builder).Get("expiry_date").As<int64_t>();
    };
    const auto perkEnd = [&] { return Saved("user_requirements.901.expiry_date").As<int64_t>(); };
    // Asks the server for the time, so that the remaining time is measured by the clock it goes
    // by.
    const auto now = [&] { return Call("game/nonessential/ping/").Get("server_time").As<int64_t>(); };
    const DateTime truth = clock.UtcNow();
    server->RunAction([](State& state) {
        const Player player(state, 1);
        player.Rows("user_subscriptions")[builder] = DictionaryRef{{"expiry_date", state.Now() + 30 * day}};
        Grant(player, {RewardType::Requirement, 901, 1});
    });
    // What counts is the time that remains, not the date: the server may move the dates as long as
    // these differences stay the same.
    const int64_t secondsOfSubscription = subscriptionEnd() - now(), secondsOfPerk = perkEnd() - now();
    // First the clock is far behind, like that of a device whose battery was empty. Then it is ahead.
    for (const int64_t error : {-2000 * day, 400 * day}) {
        // The server starts once under the wrong clock and once under the right one, so it meets
        // the jump in both directions.
        clock.SetUtcNow(truth.AddSeconds(static_cast<double>(error)));
        StartServer();
        server->RunAction([](State& state) { Grant({state, 1}, {RewardType::Requirement, 903, 1}); });
        clock.SetUtcNow(truth);
        StartServer();
        EXPECT_EQ(subscriptionEnd() - now(), secondsOfSubscription) << error;
        EXPECT_EQ(perkEnd() - now(), secondsOfPerk) << error;
        // This perk was granted under the wrong clock. If its date stayed as it was, a clock 400
        // days ahead would leave it running for more than 400 days.
        EXPECT_LE(Saved("user_requirements.903.expiry_date").As<int64_t>() - now(), 2 * day) << "no gift either";
    }
}

TEST_F(LocalServerAbsence, AStepOfTheStoryThatHasFourMinutesWaitsForWhoeverLeaves) {
    constexpr int doorbell = 108;
    server->RunAction([](State& state) {
        // Cloned, so that the different starting stage doesn't get into the world's own table.
        const DictionaryRef quest = World::RequireRow("story_quests", 1).AsDictionary().Clone();
        quest["starting_stage_id"] = doorbell;
        QuestRun::Start({state, 1}, quest);
    });
    // Returns the running stage of quest 1, or null if that quest isn't running.
    const auto stage = [&] {
        Value stageRun;
        server->RunAction([&](State& state) {
            for (const QuestRun& run : QuestRun::RunningOf({state, 1})) {
                if (run.Quest().Get("quest_id") == Value(1))
                    stageRun = Value(run.StageRun()).DeepClone();
            }
        });
        return stageRun;
    };
    const auto wait = [&](double seconds) {
        clock.AdvanceSeconds(seconds);
        server->RunDueEvents();
    };
    // Only time with the game open counts towards the 240 seconds: 120 here and 60 after the
    // restart make 180, so the stage still runs. The 8 hours and the 7 days add nothing. Another
    // 90 make 270, and the story moves on.
    wait(120);
    Sleep(8 * hour);
    server.reset();
    clock.AdvanceSeconds(7 * day);
    StartServer();
    wait(60);
    EXPECT_EQ(stage().Get("stage_id"), Value(doorbell));
    // Start and end must move together, or the bar would show a different length than the four
    // minutes.
    EXPECT_EQ(stage().Get("maximum_end_date").As<int64_t>() - stage().Get("start_date").As<int64_t>(), 240)
        << "as long as its bar";
    wait(90);
    EXPECT_EQ(stage().Get("stage_id"), Value(110)) << "the time is up";
}

} // namespace
} // namespace LocalServer

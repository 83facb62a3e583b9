#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/resource_store.h"
#include "runtime/files.h"
#include "runtime/random.h"
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/inotify.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

// This test starts another process that plays the game, with the server inside it as in the shipped game. It kills this
// process, and then checks what was saved.

namespace Pellory {
namespace {

constexpr const char* folderVariable = "PELLORY_KILLED_GAME";

constexpr int purseCost = 10;
constexpr int purseWorth = 500;
constexpr int pointsOfNewPlayer = 1'000'000;

/// How many purses of coins the player has bought, and how many of them they have used.
struct Deeds {
    int bought = 0;
    int used = 0;

    bool operator==(const Deeds&) const = default;
};

class GameToKill : public LaunchTest {
protected:
    GameToKill() : LaunchTest(true, Folder() / "server") {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        // The test's clock starts at the same time in each process. So this moves the server's clock forward, past the
        // time that the previous process has saved.
        server.AdvanceClock(TimeSpan::FromSeconds(3600));
        server.OnNewPlayer([](const LocalServer::Player& newcomer) {
            newcomer.Rows("bank_account")["points"] = pointsOfNewPlayer;
            newcomer.Rows("user_items")["201"].AsDictionary().Set("count", 0);
            newcomer.Rows("resources")["1"].AsDictionary().Set("amount", 0);
        });
    }

    static std::filesystem::path Folder() { return getenv(folderVariable); }

    void EnterGame() {
        Launch();
        Await([&] {
            if (player.CanTap("Play"))
                player.Tap("Play");
            return IsInGame();
        });
        AwaitGame();
    }

    /// Plays, and writes into a file how many purses the player has bought and used, whenever these numbers change in
    /// the client. From then on, the game must not lose these purchases and uses, even if it is killed.
    void PlayAndWriteDown(double seconds) {
        for (; seconds > 0; seconds -= frameSeconds) {
            Play(frameSeconds);
            if (!IsInGame())
                continue;
            const Deeds deeds{(pointsOfNewPlayer - BankStore::Instance().Points()) / purseCost,
                              static_cast<int>(ResourceStore::Instance().GetDisplayedAmount(1)) / purseWorth};
            if (deeds != lastSeen)
                ledger << deeds.bought << ' ' << deeds.used << std::endl;
            lastSeen = deeds;
        }
    }

    JourneyDriver player{[this](double seconds) { PlayAndWriteDown(seconds); }};

private:
    DeviceStorage storage{Folder() / "client"};
    std::ofstream ledger{Folder() / "ledger", std::ios::app};
    Deeds lastSeen{-1, -1};
};

TEST_F(GameToKill, DISABLED_BuysAndUsesUntilTheEnd) {
    EnterGame();
    ViewManager::Instance().PresentView({"Inventory/InventoryDialog", "dialog"});
    player.WaitForView("Inventory/InventoryDialog");
    while (true) {
        player.Tap("Shop");
        player.Tap("Resources");
        for (int i = Random::Shared().Range(1, 4); i > 0; --i) {
            player.TapInCell("Purse of Coins", "Buy");
            player.WaitForView("Inventory/BuyMultiplePopup");
            player.Tap("Buy");
            Await([&] { return !player.SeesView("Inventory/BuyMultiplePopup"); });
        }
        player.Tap("Items");
        player.Tap("Resources");
        while (player.SeesInCell("Purse of Coins", "Use"))
            player.TapInCell("Purse of Coins", "Use");
    }
}

class KilledGame : public testing::Test {
protected:
    void Start() {
        std::filesystem::create_directories(folder.Path() / "server");
        const std::string filter = "--gtest_filter=GameToKill.*", output = folder.Path() / "output";
        std::vector<char*> arguments{const_cast<char*>("game"), const_cast<char*>(filter.c_str()),
                                     const_cast<char*>("--gtest_also_run_disabled_tests"), nullptr};
        setenv(folderVariable, folder.Path().c_str(), 1);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        ASSERT_EQ(posix_spawn(&game, "/proc/self/exe", &actions, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&actions);
    }

    /// Waits until the game has written `deeds` more lines into the file "ledger". Then kills the game at a moment when
    /// the server is saving.
    void Kill(size_t deeds) {
        const int end = static_cast<int>(syscall(SYS_pidfd_open, game, 0)), writes = inotify_init1(IN_CLOEXEC);
        inotify_add_watch(writes, (folder.Path() / "server").c_str(), IN_MODIFY);
        const size_t enough = Confirmed().size() + deeds;
        for (int further = Random::Shared().Range(1, 20); further > 0; further -= Confirmed().size() >= enough) {
            pollfd events[] = {{end, POLLIN, 0}, {writes, POLLIN, 0}};
            poll(events, std::size(events), -1);
            ASSERT_FALSE(events[0].revents) << ReadFile(folder.Path() / "output");
            char ignored[4096];
            EXPECT_GT(read(writes, ignored, sizeof ignored), 0);
        }
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        close(writes);
        close(end);
    }

    std::vector<Deeds> Confirmed() const {
        std::vector<Deeds> seen;
        std::ifstream ledger(folder.Path() / "ledger");
        for (Deeds deeds; ledger >> deeds.bought >> deeds.used;)
            seen.push_back(deeds);
        return seen;
    }

    Deeds Saved() const {
        LocalServer::TestServer server({.folder = folder.Path() / "server", .isQuiet = true});
        const auto number = [&](const char* path) { return server.Saved(path).AsOrDefault<int>(); };
        const Deeds deeds{(pointsOfNewPlayer - number("bank_account.points")) / purseCost,
                          number("resources.1.amount") / purseWorth};
        EXPECT_EQ(number("user_items.201.count"), deeds.bought - deeds.used);
        return deeds;
    }

    const TempFolder folder;
    pid_t game = 0;
};

TEST_F(KilledGame, LosesNothingThatThePlayerHasSeenAndDoublesNothing) {
    for (const size_t deeds : {3, 6}) {
        ASSERT_NO_FATAL_FAILURE(Start());
        ASSERT_NO_FATAL_FAILURE(Kill(deeds));
        const Deeds confirmed = Confirmed().back(), saved = Saved();
        EXPECT_GE(saved.bought, confirmed.bought);
        EXPECT_GE(saved.used, confirmed.used);
        // The server may have saved one more call, whose answer had not arrived yet.
        EXPECT_LE(saved.bought + saved.used, confirmed.bought + confirmed.used + 1);
    }
}

} // namespace
} // namespace Pellory

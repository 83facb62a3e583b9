#include "app/base_application.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "localserver/story/conversations.h"
#include "net/remote_client.h"
#include "platform/build_info.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "runtime/text.h"
#include "tests/client/goods.h"
#include "tests/client/random_play.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Pellory {
namespace {

constexpr int seedCount = 8;
constexpr int roundCount = 4;
constexpr int actionsPerRound = 60;

/// Buttons of the HUD and the menu, and what is beyond the city's. The first round begins at home, and each other of
/// them at one of these, so that all have their turn.
constexpr const char* places[] = {"Inventory", "City",     "Razezes",  "Minimap", "Research",     "Building",
                                  "Reports",   "Bedrooms", "Errands",  "Store",   "Contests",     "Chat",
                                  "Security",  "Story",    "Crew",     "Allies",  "Daily Reward", "Friends",
                                  "Gifts",     "Mail",     "Settings", "Account", "Mini Game",    "Timers"};
static_assert(std::size(places) == seedCount * (roundCount - 1));

/// A slice of the player's state that no record reads would be gone after a restart.
struct StateReader : Object {
    void Read(const ValueDictionary& state) {
        StrictReadContext context("game_state");
        FromValue<Ref<GameState>>(state, context);
        std::erase_if(context.unknownMembers,
                      [](const std::string& path) { return std::ranges::count(path, '.') > 1; });
        EXPECT_THAT(context.unknownMembers, testing::IsEmpty());
    }
};

/// The parameter is the seed.
class RandomPlayAlone : public RandomPlay, public testing::WithParamInterface<int> {
protected:
    RandomPlayAlone() : RandomPlay(GetParam()) {}

    int CountLogins() { return CountRequests("game/auth/oauth/"); }

    /// The checksums of all tables as the game has them now, one to a line.
    std::string SaveTables() {
        const Ref<Task> saving = TechTreeStore::Instance().SerializeAsync();
        Await([&] { return saving->IsDone(); });
        return ReplaceAll(ReadFile(TechTreeStore::PatchedTechTreePath() / "checksums.json"), ",", "\n");
    }

    StateReader reader;
};

TEST_P(RandomPlayAlone, RaisesNoErrorAndNeverLeavesInputBlocked) {
    StartNewGame({.isNewcomer = GetParam() % 2 == 1, .hasDailyQuests = true, .hasOffers = true});
    const std::string tables = SaveTables();
    for (int round = 0; round < roundCount && !HasFailure(); ++round) {
        const std::string place = round == 0 ? "Home" : places[GetParam() + (round - 1) * seedCount];
        SCOPED_TRACE(place);
        // By now most features have unfolded.
        if (round == 1) {
            server.SetLivingRoom(5);
            server.JoinCrew(1);
            server.WithState([](LocalServer::State& state) { LocalServer::OfferConversation({state, 1}, 1); });
            server.ChangePlayer(R"({"resources": {"1": {"amount": 9000}}, "bank_account": {"points": 500}})");
            Play(2);
            ExpectAWayHome();
        }
        if (round == 0)
            Focus("Living Room");
        // Only developers find the mini game in the menu.
        else if (place != "Mini Game" || IsDebugBuild())
            GoTo(place);
        const int logins = CountLogins();
        SetStorm(round % 2 == 1);
        for (int action = 0; action < actionsPerRound; ++action)
            Act();
        SetStorm(false);
        server.ReleaseDelayed();
        if (round % 2 == 1) {
            ExpectAWayBack();
            BaseApplication::Instance().GetRemoteClient().AddResponseHook("game_state", {&reader, &StateReader::Read});
            PauseAndResume();
        }
        ExpectAWayHome();
        // Whatever was paid for arrives, however late.
        Await([&] { return appStore.UnconfirmedOrders().empty(); });
        ExpectOnlyExplained(log.TakeErrors(), CountLogins() > logins);
        // The last pushes may still be on their way, which takes more frames the busier the machine is.
        std::vector<std::string> differences = GoodsAtOdds(server);
        for (int frame = 0; frame < 3600 && !differences.empty(); ++frame) {
            Play(frameSeconds);
            differences = GoodsAtOdds(server);
        }
        // Not compared again, since the world goes on by itself.
        EXPECT_THAT(differences, testing::IsEmpty());
    }
    EXPECT_EQ(SaveTables(), tables) << "a screen has written into a record that all share";
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayAlone, testing::Range(0, seedCount));

} // namespace
} // namespace Pellory

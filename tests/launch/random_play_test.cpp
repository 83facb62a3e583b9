#include "app/base_application.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "localserver/story/conversations.h"
#include "net/remote_client.h"
#include "platform/build_info.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "runtime/text.h"
#include "tests/launch/goods.h"
#include "tests/launch/random_play.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Pellory {
namespace {

constexpr int seedCount = 8;
constexpr int roundCount = 4;
constexpr int actionsPerRound = 60;

/// The places where the rounds begin, with the names that `GoTo` expects. For each seed, the first round begins at
/// home, and each further round at another one of these places.
constexpr const char* places[] = {"Inventory", "City",     "Razezes",  "Minimap", "Research",     "Building",
                                  "Reports",   "Bedrooms", "Errands",  "Store",   "Contests",     "Chat",
                                  "Security",  "Story",    "Crew",     "Allies",  "Daily Reward", "Friends",
                                  "Gifts",     "Mail",     "Settings", "Account", "Mini Game",    "Timers"};
static_assert(std::size(places) == seedCount * (roundCount - 1));

/// Checks that the client's `GameState` has a field for each member that the server sends at the top level of the game
/// state. Without a field, the client would ignore the member, and lack its data after a login.
struct StateReader : Object {
    void Read(const DictionaryRef& state) {
        StrictReadContext context("game_state");
        FromValue<Ref<GameState>>(state, context);
        std::erase_if(context.unknownMembers,
                      [](const std::string& path) { return std::ranges::count(path, '.') > 1; });
        EXPECT_THAT(context.unknownMembers, testing::IsEmpty());
    }
};

/// The parameter is the seed of the random numbers.
class RandomPlayAlone : public RandomPlay, public testing::WithParamInterface<int> {
protected:
    RandomPlayAlone() : RandomPlay(GetParam()) {}

    int CountLogins() { return CountRequests("game/auth/oauth/"); }

    /// Saves the tables as the client has them now, and returns their checksums, one on each line.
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
        // Gives the player most features after the first round.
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
        // The menu contains the mini game only in debug builds.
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
        // Every order that was paid for must be delivered in the end.
        Await([&] { return appStore.UnconfirmedOrders().empty(); });
        ExpectOnlyExplained(log.TakeErrors(), CountLogins() > logins);
        // Waits for the last pushes. On a busy machine, they can take many frames.
        std::vector<std::string> differences = GoodsAtOdds(server);
        for (int frame = 0; frame < 3600 && !differences.empty(); ++frame) {
            Play(frameSeconds);
            differences = GoodsAtOdds(server);
        }
        // Uses the result of the loop's last comparison between client and server. A new comparison could fail, because
        // the server's data may have changed since then.
        EXPECT_THAT(differences, testing::IsEmpty());
    }
    EXPECT_EQ(SaveTables(), tables) << "a screen has written into a record that all share";
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayAlone, testing::Range(0, seedCount));

} // namespace
} // namespace Pellory

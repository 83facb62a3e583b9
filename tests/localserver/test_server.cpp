/*
 * Runs a server for tests, prepares each new player as the current `Beginning` asks, and lets
 * tests read and change saved state directly. The constructor registers `Begin` as the callback
 * for new players. Methods that touch the state or `beginning` go through `WithState`. Their
 * lambdas capture by reference, so they count on having run before it returns.
 */
#include "tests/localserver/test_server.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/heroes/heroes.h"
#include "localserver/home/production.h"
#include "localserver/home/rooms.h"
#include "localserver/store/catalogue.h"
#include "localserver/story/novelties.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"
#include "runtime/format.h"
#include "runtime/json.h"

namespace LocalServer {
namespace {

constexpr int livingRoomId = 1;
constexpr int otto = 2;

/// Keeps the client from starting quests by itself, by saving that they have already been started.
void PreventAutomaticQuests(const Player& player) {
    for (const auto& [id, quest] : World::Table("story_quests").AsDictionary()) {
        if (quest.Get("auto_start").AsOr(false))
            QuestRows(player, "results")[id] = DictionaryRef{
                {"quest_id", quest.Get("quest_id")}, {"last_started_date", player.Now()}, {"row_version", 1}};
    }
}

/// Keeps offers from appearing, by saving that their time is over.
void PreventOffers(const Player& player) {
    for (const auto& [id, product] : World::Setting("products").AsDictionary()) {
        if (product.Get("highlight_type").AsOrDefault<int>() > 0) {
            const DictionaryRef history = OfferHistoryOf(player, id);
            // Start and end are the same moment, so the offer's time is already over.
            history["since"] = player.Now();
            history["until"] = player.Now();
        }
    }
}

void RaiseLivingRoom(const Player& player, int level) {
    // The level is set first, because it decides which novelties are due.
    SetRoomLevel(player, livingRoomId, level);
    UpdateProduction(player);
    UnlockDueNovelties(player);
}

// With a default `Beginning`, the player has finished the tutorial, holds 2000 of resource 1, has
// a hero at 80 health, gets neither automatic quests nor offers, and joins no crew.
void Begin(const Player& player, const Beginning& beginning) {
    if (!beginning.isNewcomer) {
        CompleteTutorial(player);
        // Tests need a hero who can be healed, and enough coins to buy things.
        FindOrAddHero(player, otto)["health"] = 80;
        player.RequireRow("resources", 1)["amount"] = 2000;
    }
    if (!beginning.isNewcomer && !beginning.hasDailyQuests)
        PreventAutomaticQuests(player);
    if (!beginning.hasOffers)
        PreventOffers(player);
    if (beginning.livingRoom > 1)
        RaiseLivingRoom(player, beginning.livingRoom);
    if (beginning.crew)
        JoinCrewAs(player, beginning.crew, CrewRole::Member);
}

} // namespace

// `TempFolder` is the first base, so the folder exists before `Server` is constructed and outlives
// it. The callback is registered in the body, when `beginning` has been initialized.
TestServer::TestServer(ServerOptions options)
    : Server({.folder = options.folder.empty() ? Path() : options.folder,
              .hostNames = std::move(options.hostNames),
              .recordsRequests = true,
              .isQuiet = options.isQuiet}) {
    OnNewPlayer([this](const Player& player) { Begin(player, beginning); });
}

void TestServer::SetBeginning(const Beginning& wanted) {
    WithState([&](State&) { beginning = wanted; });
}

void TestServer::SetLivingRoom(int level, int userId) {
    WithState([&](State& state) { RaiseLivingRoom({state, userId}, level); });
}

void TestServer::JoinCrew(int crewId, int userId) {
    WithState([&](State& state) { JoinCrewAs({state, userId}, crewId, CrewRole::Member); });
}

void TestServer::FoundCrew(const TestPlayer& leader) {
    Post("game/group/create_group/",
         {{"name", "Moles"},
          {"tag", "MOL"},
          {"description", ""},
          {"language", "en"},
          {"auto_accept_join", true},
          {"allow_join", true},
          {"use_points", true}},
         leader.accessToken);
}

std::string TestServer::Url(std::string_view path) const {
    return Format("https://{0}:{1}/{2}", host, Port(), WithoutLeadingSlash(path));
}

std::string TestServer::SocketUrl() const {
    return Format("wss://{0}:{1}", host, Port());
}

TestPlayer TestServer::CreatePlayer() {
    // Each player gets a different device id, beginning with `test-device-1`. Creation uses the
    // same call as a client's, so the callback for new players applies here too.
    const DictionaryRef device{{"udid", Format("test-device-{0}", ++playerCount)}};
    const DictionaryRef parameters{{"client_secret", ClientSecret()}, {"client_information", Json::Write(device)}};
    const Value packet = Json::Parse(Post("game/auth/create_user/", parameters).body);
    return {packet.Get("user").Get("user_id").As<int>(), packet.Get("access_token").AsText(),
            packet.Get("refresh_token").AsText()};
}

void TestServer::ChangePlayer(std::string_view patch, int userId) {
    WithState([&](State& state) {
        const Player player(state, userId);
        player.Patch(Json::Parse(patch).AsDictionary());
        // The patch may have changed rooms, as some tests do through `user_lands`, so what depends
        // on their levels is brought up to date.
        UpdateProduction(player);
        UnlockDueNovelties(player);
    });
}

Value TestServer::Saved(std::string_view path, int userId) {
    Value copy;
    WithState([&](State& state) {
        // `found` points into the live state. The deep copy can be read after the lambda ends, and
        // later changes don't show in it.
        if (const Value* found = Json::Select(Player(state, userId).Saved(), path))
            copy = found->DeepClone();
    });
    return copy;
}

void TestServer::Perform(int userId, std::string_view path, const DictionaryRef& parameters) {
    // The qualifier is needed, because the member `Perform` hides the free function of that name.
    WithState([&](State& state) { LocalServer::Perform(Player(state, userId), std::string(path), parameters); });
}

void TestServer::Answer(std::string_view path, const DictionaryRef& answer) {
    // Keeps the answer as text and parses it for each call, so that each call gets a dictionary of
    // its own and nothing added to one answer shows up in the next.
    Serve(
        path, [text = Json::Write(answer)](Call& call) { call.answer = Json::Parse(text).AsDictionary(); },
        Access::Anyone);
}

} // namespace LocalServer

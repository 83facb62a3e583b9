#pragma once

#include "localserver/server.h"
#include "tests/support/temp_folder.h"

namespace LocalServer {

/// A player who was created and logged in without a client.
struct TestPlayer {
    int userId;
    std::string accessToken;
    std::string refreshToken;
};

/// The state of a new player at the beginning of a test.
struct Beginning {
    /// Whether the player must still do the tutorial.
    bool isNewcomer = false;
    /// Whether the daily chores and some other quests start by themselves. If `isNewcomer` is true, they always do.
    bool hasDailyQuests = false;
    /// Whether the shop's special offers can appear.
    bool hasOffers = false;
    int livingRoom = 1;
    /// The id of the player's crew in `data/server/crews.json`, or 0 for no crew.
    int crew = 0;
};

/// A running server that records its requests. Clients use it with the configuration of `WriteClientConfiguration()`.
/// Other programs can use `Url(path)`, and must trust `CertificateFile()`.
class TestServer : private TempFolder, public Server {
public:
    /// Uses a temporary folder unless `options` names one.
    explicit TestServer(ServerOptions options = {.isQuiet = true});

    std::string Url(std::string_view path) const;
    std::string SocketUrl() const;

    /// Sets what the players who are created from now on have at the beginning.
    void SetBeginning(const Beginning& beginning);
    TestPlayer CreatePlayer();

    /// Sets the level of the Living Room, and opens the novelties that are then due.
    void SetLivingRoom(int level, int userId = 1);
    void JoinCrew(int crewId, int userId = 1);
    /// Founds a crew with this player as its leader. It accepts everybody who wants to join.
    void FoundCrew(const TestPlayer& leader);

    /// Merges JSON into the player's saved state, as `Player::Patch` does, and pushes the changes:
    /// `ChangePlayer(R"({"bank_account": {"points": 3}})")`.
    void ChangePlayer(std::string_view patch, int userId = 1);
    /// Returns a copy of the value at a dotted path of the player's saved state, such as `Saved("resources.1.amount")`.
    /// It is null if there is none.
    Value Saved(std::string_view path, int userId = 1);

    /// Makes a call for a player or a neighbour, without a client: `Perform(900001, "game/chat/...", {...})`.
    void Perform(int userId, std::string_view path, const DictionaryRef& parameters = {});

    /// Answers calls of `path` with these members and "server_time". The caller needn't be logged in.
    void Answer(std::string_view path, const DictionaryRef& answer = {});

private:
    int playerCount = 0;
    /// Used only on the server's thread.
    Beginning beginning;
};

} // namespace LocalServer

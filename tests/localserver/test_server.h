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

/// What a new player finds.
struct Beginning {
    /// The tutorial is still to come.
    bool isNewcomer = false;
    /// Quests start by themselves.
    bool hasDailyQuests = false;
    /// Highlights and timed offers turn up, from Living Room 3 on.
    bool hasOffers = false;
    int livingRoom = 1;
    /// One of `data/server/crews.json`, or 0.
    int crew = 0;
};

/// A running server that records requests and keeps its files in a temporary folder. A client reaches
/// it with `WriteClientConfiguration()`, or at `Url(path)` while trusting `CertificateFile()`.
class TestServer : private TempFolder, public Server {
public:
    /// The folder is its own unless one is given. Other `hostNames` give a certificate that is trusted but names the
    /// wrong host.
    explicit TestServer(ServerOptions options = {.isQuiet = true});

    std::string Url(std::string_view path) const;
    std::string SocketUrl() const;

    /// For the players who are created from now on.
    void SetBeginning(const Beginning& beginning);
    TestPlayer CreatePlayer();

    /// Opens all that the level brings with it.
    void SetLivingRoom(int level, int userId = 1);
    void JoinCrew(int crewId, int userId = 1);
    /// One that takes in whoever asks.
    void FoundCrew(const TestPlayer& leader);

    /// Lays JSON over what is saved about a player (see `Player::Patch`) and pushes what changed:
    /// `ChangePlayer(R"({"bank_account": {"points": 3}})")`.
    void ChangePlayer(std::string_view patch, int userId = 1);
    /// A copy of what is saved about a player at a dotted path: `Saved("resources.1.amount")`.
    Value Saved(std::string_view path, int userId = 1);

    /// A player or a neighbour makes a call, without a client: `Perform(900001, "game/chat/...", {...})`.
    void Perform(int userId, std::string_view path, const ValueDictionary& parameters = {});

    /// Serves `path` with a fixed answer, and "server_time", to anyone.
    void Answer(std::string_view path, const ValueDictionary& answer = {});

private:
    int playerCount = 0;
    /// For the server's thread.
    Beginning beginning;
};

} // namespace LocalServer

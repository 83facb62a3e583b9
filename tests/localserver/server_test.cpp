#include "platform/network/trusted_certificate.h"
#include "runtime/clock.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

// Tests accounts, saves, and how the server reads calls. The client's network tests cover the server's sockets and
// faults.

namespace LocalServer {
namespace {

using testing::HasSubstr;
using testing::Not;

constexpr const char* temporaryGrant = "urn:orvane:temporary:v1";

Value Auth(Server& server, std::string_view call, const DictionaryRef& extra, const std::string& accessToken = {}) {
    const DictionaryRef parameters{{"client_secret", server.ClientSecret()},
                                   {"client_information", R"({"vantle_uuid":"phone"})"}};
    for (const auto& [name, value] : extra)
        parameters.Set(name, value);
    return Json::Parse(server.Post("game/auth/" + std::string(call) + "/", parameters, accessToken).body);
}

TEST(LocalServer, ANewDeviceCreatesOnePlayerWhoOutlivesTheServer) {
    const TempFolder folder;
    std::optional<Server> server(std::in_place, ServerOptions{.folder = folder.Path()});
    const Value first = Auth(*server, "oauth", {{"grant_type", temporaryGrant}});
    EXPECT_TRUE(first.Get("refresh_token").IsText());
    EXPECT_TRUE(first.Get("access_token").IsNull());

    const Value user = Auth(*server, "create_user", {{"refresh_token", ""}, {"username", "Ada"}}).Get("user");
    EXPECT_EQ(user.Get("username"), "Ada");
    const Value repeated = Auth(*server, "create_user", {});
    EXPECT_EQ(repeated.Get("user"), user);

    const std::string certificate = ReadFile(server->CertificateFile());
    const std::string refreshToken = repeated.Get("refresh_token").AsText();
    server.emplace(ServerOptions{.folder = folder.Path()});
    const Value login = Auth(*server, "oauth", {{"grant_type", "refresh_token"}, {"refresh_token", refreshToken}});
    EXPECT_EQ(Auth(*server, "resume_connection", {}, login.Get("access_token").AsText()).Get("user"), user);
    EXPECT_EQ(ReadFile(server->CertificateFile()), certificate);
    EXPECT_THAT(ReadFile(folder.Path() / "save.db"), Not(HasSubstr(refreshToken)));
}

TEST(LocalServer, RenewsItsCertificateWithTheSameKeyUnlessItStartsAnew) {
    const TempFolder folder;
    const auto keyAtNextStart = [&] {
        const Server server({.folder = folder.Path()});
        return TrustedCertificate::Read(ReadFile(server.CertificateFile())).publicKey;
    };
    const std::string key = keyAtNextStart();
    WriteFileAtomically(folder.Path() / "certificate.pem", "damaged");
    EXPECT_EQ(keyAtNextStart(), key);
    // Moves the private key to a separate file, where earlier versions of the server kept it.
    Server({.folder = folder.Path()}).WithState([&](State& state) {
        WriteFileAtomically(folder.Path() / "key.pem", state.Global().At("private_key").AsText());
        state.Global().Remove("private_key");
    });
    EXPECT_EQ(keyAtNextStart(), key);

    for (const char* save : {"save.db", "save.db-copy"})
        std::filesystem::remove(folder.Path() / save);
    EXPECT_NE(keyAtNextStart(), key);
}

TEST(LocalServer, ANewcomerTakesNobodysName) {
    TestServer server;
    const int next = server.CreatePlayer().userId + 1;
    const auto create = [&](const std::string& name) {
        return Auth(server, "create_user", {{"username", name}}).Get("user").Get("username").ToString();
    };
    for (const std::string& name : {std::string("hazel"), std::string("Two Words"), std::string(900'000, 'x')})
        EXPECT_EQ(create(name), "");
    server.ChangePlayer(Format(R"({{"user": {{"username": "Player{0}"}}}})", next));
    EXPECT_EQ(create(""), Format("Player{0}", next + 1));
}

TEST(LocalServer, RefusesWhatItCannotVouchFor) {
    TestServer server;
    const TestPlayer player = server.CreatePlayer();
    const std::pair<Value, const char*> cases[] = {
        {Auth(server, "oauth", {{"grant_type", temporaryGrant}, {"client_secret", "guess"}}), "another server"},
        {Auth(server, "oauth", {{"grant_type", temporaryGrant}, {"client_information", "{}"}}), "couldn't identify"},
        {Auth(server, "oauth", {{"grant_type", "refresh_token"}, {"refresh_token", player.accessToken}}), "valid"},
        {Auth(server, "oauth", {{"grant_type", "magic"}}), "can't log in this way"},
        {Auth(server, "oauth", {}), "parameter grant_type"},
        {Auth(server, "resume_connection", {}, player.refreshToken), "log in"},
    };
    for (const auto& [answer, message] : cases)
        EXPECT_THAT(answer.Get("exception").ToString(), HasSubstr(message));

    LogCapture log;
    EXPECT_THAT(Auth(server, "unheard_of", {}, player.accessToken).Get("exception").ToString(),
                HasSubstr("does not serve"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("does not serve POST game/auth/unheard_of")));
}

TEST(LocalServer, ASignInOpensTheHomeOnlyWhereItIsStillSignedIn) {
    TestServer server;
    const TestPlayer player = server.CreatePlayer();
    const DictionaryRef fox{{"username", "fox@example.org"}, {"password", "acorns"}, {"grant_type", "password"}};
    const auto on = [](const char* device) {
        return DictionaryRef{{"client_information", Format(R"({{"vantle_uuid": "{0}"}})", device)}};
    };
    const auto isLoggedIn = [&](const Value& login) {
        return Auth(server, "resume_connection", {}, login.Get("access_token").AsText()).Get("user").IsDictionary();
    };
    server.Post("game/link/nuvo_create_account/", With(fox, {{"consented_to_marketing", false}}), player.accessToken);

    // The account "fox" has no home yet. The player signs in with it on a friend's device and creates a home there,
    // which then belongs to the account. When they sign in on their own device, the friend's device is logged out.
    Auth(server, "oauth", With(fox, on("a friend's")));
    const Value atFriends = Auth(server, "create_user", on("a friend's"));
    const Value atHome = Auth(server, "oauth", With(fox, on("own")));
    EXPECT_EQ(atHome.Get("user"), atFriends.Get("user"));
    EXPECT_FALSE(isLoggedIn(atFriends));
    EXPECT_NE(Auth(server, "create_user", on("a friend's")).Get("user"), atHome.Get("user"));

    // If the player disconnects a device from their account, they are logged out on all other devices. The disconnected
    // device stays logged in until the game restarts there.
    const DictionaryRef choice{{"user_id_selection_map", Format(R"({{"1": {0}}})", player.userId)}};
    const DictionaryRef owl = With(fox, {{"username", "owl@example.org"}, {"consented_to_marketing", false}});
    server.Post("game/link/nuvo_create_account/", owl, player.accessToken);
    server.Post("game/link/nuvo_link_users/", With(owl, choice), player.accessToken);
    const Value elsewhere = Auth(server, "oauth", With(owl, on("another")));
    server.Post("game/link/disconnect_current_device/", {}, elsewhere.Get("access_token").AsText());
    EXPECT_TRUE(isLoggedIn(elsewhere)) << "until it restarts";
    EXPECT_FALSE(isLoggedIn(DictionaryRef{{"access_token", player.accessToken}}));
    const auto refusalOf = [&](const Value& token) {
        return Auth(server, "oauth", {{"grant_type", "refresh_token"}, {"refresh_token", token}}).Get("code");
    };
    EXPECT_EQ(refusalOf(elsewhere.Get("refresh_token")), Value()) << "a fresh game begins there";
    EXPECT_FALSE(isLoggedIn(elsewhere));
    EXPECT_EQ(refusalOf(player.refreshToken), "invalid_grant") << "the others are told";

    // The player disconnects a device again, but this time the game doesn't restart there. So the device stays logged
    // in until the player logs in on another one.
    const Value kept = Auth(server, "oauth", With(owl, on("another")));
    server.Post("game/link/disconnect_current_device/", {}, kept.Get("access_token").AsText());
    Auth(server, "oauth", With(owl, on("own")));
    EXPECT_FALSE(isLoggedIn(kept));
}

TEST(LocalServer, ANewHomeBelongsToWhoeverHasJustSignedIn) {
    TestServer server;
    const std::string token = server.CreatePlayer().accessToken;
    const auto account = [&](const char* name) {
        const DictionaryRef grant{
            {"username", Format("{0}@example.org", name)}, {"password", "acorns"}, {"grant_type", "password"}};
        server.Post("game/link/nuvo_create_account/", With(grant, {{"consented_to_marketing", false}}), token);
        return grant;
    };
    const DictionaryRef fox = account("fox"), owl = account("owl");
    const auto homeOf = [&](const DictionaryRef& grant) {
        const DictionaryRef own{{"client_information", R"({"vantle_uuid": "own"})"}};
        return Auth(server, "oauth", With(grant, own)).Get("user");
    };
    Auth(server, "oauth", fox);
    Auth(server, "oauth", owl);
    const Value home = Auth(server, "create_user", {}).Get("user");
    server.AdvanceClock(TimeSpan::FromMinutes(60));
    EXPECT_EQ(Auth(server, "create_user", {}).Get("user"), home) << "whose answer was lost";
    EXPECT_EQ(homeOf(owl), home);

    Auth(server, "oauth", fox);
    server.AdvanceClock(TimeSpan::FromMinutes(60));
    Auth(server, "create_user", {});
    EXPECT_TRUE(homeOf(fox).IsNull()) << "who had left before their home was made";
}

TEST(LocalServer, RefusesParametersOfTheWrongShape) {
    TestServer server;
    server.SetBeginning({.livingRoom = 2, .crew = 1});
    const std::string token = server.CreatePlayer().accessToken;
    const DictionaryRef chat{{"global_messages_last_id", 0},
                             {"cross_global_messages_last_id", 0},
                             {"group_chat_last_id", 0},
                             {"group_announcements_last_ids", "[1]"}};
    const std::pair<const char*, DictionaryRef> calls[] = {
        {"metrics/send_experiment_events", {{"events", "[1]"}}},
        {"metrics/send_experiment_events", {{"events", "{}"}}},
        {"metrics/send_experiment_events", {{"events", "["}}},
        {"version/get_tech_tree_branch", {{"leaves", ListRef{1}}}},
        {"android/purchase_product/", {{"signed_data", R"({"order_id": 1})"}, {"signature", "pretend"}}},
        {"poll/chat/", chat},
        {"world/send_user_reusable_march", {{"heroes", R"(["Rex"])"}}},
    };
    for (const auto& [path, parameters] : calls) {
        const Reply reply = server.Post("game/" + std::string(path), parameters, token);
        EXPECT_EQ(reply.status, 400) << path;
        EXPECT_THAT(reply.body, HasSubstr("Something went wrong in the game")) << path;
    }
}

TEST(LocalServer, ACallThatFailsChangesNothing) {
    TestServer server;
    const TestPlayer player = server.CreatePlayer();
    server.Serve("earn", [](Call& call) {
        Value& gold = call.Caller()["gold"];
        gold = gold.AsOr(0) + 1;
        call.answer["gold"] = gold.As<int>() * call.Int("factor");
        call.request.parameters.At("receipt");
    });
    LogCapture log;
    EXPECT_EQ(server.Post("earn", {{"factor", "many"}}, player.accessToken).status, 400);
    EXPECT_EQ(server.Post("earn", {{"factor", 1}}, player.accessToken).status, 500);
    EXPECT_EQ(log.TakeErrors().size(), 1u);
    server.Serve("beg", [](Call&) { throw Refusal("Not today.", {{"next_try", 7}}); });
    EXPECT_EQ(server.Post("beg", {}, player.accessToken).body, R"({"exception":"Not today.","next_try":7})");
    const Reply reply = server.Post("earn", {{"factor", "10"}, {"receipt", ""}}, player.accessToken);
    EXPECT_EQ(Json::Parse(reply.body).Get("gold"), 10);
}

TEST(LocalServer, EveryAnswerCarriesTheServersOwnTime) {
    const ManualClock clock(DateTime::FromUnixSeconds(1000));
    TestServer server;
    server.Answer("ping");
    server.AdvanceClock(TimeSpan::FromMinutes(1));
    EXPECT_EQ(server.Post("ping", {}).body, R"({"server_time":1060})");
}

TEST(LocalServer, DoesNotStartOnATakenPort) {
    const TestServer running;
    const TempFolder folder;
    EXPECT_THROW(Server({.folder = folder.Path(), .port = running.Port()}), IoError);
}

TEST(LocalServer, AnOlderSaveGetsTheMembersThatItLacksAndOpensEvenIfOnePlayersRowsMakeNoSense) {
    const TempFolder folder;
    std::optional<Server> server(std::in_place, ServerOptions{.folder = folder.Path()});
    server->WithState([](State& state) {
        Player(state, 900'001).Saved().Remove("user_energy");
        Player(state, 900'001).Rows("bank_account")["points"] = 7;
        Player(state, 900'002).Rows("timer_help_requests")["lost"] = DictionaryRef{{"timer_type", "?"}};
    });
    server.emplace(ServerOptions{.folder = folder.Path()});
    server->WithState([](State& state) {
        EXPECT_FALSE(Player(state, 900'001).Row("user_energy", 1).IsNull());
        EXPECT_EQ(Player(state, 900'001)["bank_account"].Get("points"), 7);
    });
}

TEST(LocalServer, ASaveThatItCannotReadIsKeptAndItStartsAfresh) {
    const TempFolder folder;
    const std::filesystem::path save = folder.Path() / "save.db";
    const auto start = [&] { EXPECT_GT(Server({.folder = folder.Path()}).Port(), 0); };
    WriteFileAtomically(folder.Path() / "state.json", "{}");
    start();
    EXPECT_EQ(ReadFile(folder.Path() / "state-unreadable-1.json"), "{}");
    EXPECT_EQ(std::filesystem::status(save).permissions(), std::filesystem::perms(0600));

    std::string damaged = ReadFile(save);
    std::ranges::fill(damaged.begin() + 4096, damaged.end(), '?');
    std::string newer = ReadFile(save);
    // SQLite keeps the version of the save as a big-endian number at byte 60. This line makes it a version that the
    // server doesn't know yet.
    newer[62] = 1;
    std::string garbled = ReadFile(save);
    garbled[garbled.find(R"({"user")")] = '?';
    int number = 0;
    for (const std::string& unreadable : {std::string("{broken"), damaged, newer, garbled}) {
        WriteFileAtomically(save, unreadable);
        WriteFileAtomically(save.string() + "-copy", unreadable);
        start();
        const std::string kept = Format("save-unreadable-{0}.db", ++number);
        EXPECT_EQ(ReadFile(folder.Path() / kept), unreadable);
        EXPECT_EQ(ReadFile(folder.Path() / (kept + "-copy")), unreadable);
    }
}

TEST(LocalServer, ADamagedSaveGoesBackToTheLastStartAndEachOfItsPlayersIsToldOnce) {
    ManualClock clock;
    const TempFolder folder;
    const std::filesystem::path save = folder.Path() / "save.db";
    const ServerOptions options{.folder = folder.Path(), .isQuiet = true};
    std::optional<TestServer> server(std::in_place, options);
    const TestPlayer player = server->CreatePlayer();
    const auto restart = [&] {
        server.reset();
        clock.AdvanceSeconds(1);
        server.emplace(options);
    };
    const auto notice = [&](const TestPlayer& who) {
        return Auth(*server, "resume_connection", {}, who.accessToken).Get("startup_notice").Get("text").ToString();
    };
    for (const char* left : {"{broken", ""}) {
        restart();
        server->ChangePlayer(R"({"savings": 7})");
        server.reset();
        WriteFileAtomically(save, left);
        restart();
        EXPECT_EQ(server->Saved("savings"), Value());
        EXPECT_EQ(std::filesystem::status(save).permissions(), std::filesystem::perms(0600));
        EXPECT_THAT(notice(player), HasSubstr("an earlier save"));
        EXPECT_EQ(notice(player), "");
    }
    EXPECT_EQ(notice(server->CreatePlayer()), "");
}

TEST(LocalServer, ReadsFormsAndFramesAlike) {
    const TempFolder folder;
    const Game game;
    State state(folder.Path() / "save.db", game);
    for (const DictionaryRef& parameters :
         {ParseForm("ids=1&ids=2&ids=3&one=4&name=a%20b%25%C3%A9&flag=True&note="),
          Json::Parse(R"({"ids":[1,2,3],"one":[4],"name":"a b%é","flag":true,"note":null})").AsDictionary()}) {
        const Request request{.parameters = parameters};
        const Call call(request, state, {});
        EXPECT_THAT(call.Longs("ids"), testing::ElementsAre(1, 2, 3));
        EXPECT_THAT(call.Longs("one"), testing::ElementsAre(4));
        EXPECT_THAT(call.Longs("none"), testing::IsEmpty());
        EXPECT_EQ(call.Text("name"), "a b%é");
        EXPECT_TRUE(call.Bool("flag"));
        EXPECT_FALSE(call.Has("note"));
    }
}

TEST(LocalServer, SubscriptionsMatchByQueryAndCanBeReplaced) {
    Subscriptions subscriptions;
    subscriptions.Add("chat", {{"group_id", 1}});
    subscriptions.Add("chat", {{"group_id", 2}});
    subscriptions.Remove("chat", {{"group_id", 1}});
    EXPECT_FALSE(subscriptions.Includes("chat", {{"group_id", 1}}));
    EXPECT_TRUE(subscriptions.Includes("chat", {{"group_id", 2}}));

    subscriptions.Add("map", {{"replace", true}, {"segment_ids", ListRef{1, 2}}});
    subscriptions.Add("map", {{"replace", true}, {"segment_ids", ListRef{2, 3}}});
    EXPECT_FALSE(subscriptions.Includes("map", {{"segment_ids", 1}}));
    EXPECT_TRUE(subscriptions.Includes("map", {{"segment_ids", 3}}));
    EXPECT_FALSE(subscriptions.Includes("notices", {}));
}

} // namespace
} // namespace LocalServer

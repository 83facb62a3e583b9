/*
 * Checks logins against the local server: which parameters the client sends, and what the store
 * keeps over a restart. `Await` turns the API's callbacks into a return value, and `LastSent`
 * shows the parameters of the latest request. Logging in takes two steps here, as a test passes
 * the awaited packet to `ProcessLoginPacket` itself.
 */
#include "app/auth/login_auth.h"
#include "app/stores/base_auth_store.h"
#include "app/stores/base_user_store.h"
#include "tests/app/application_fixture.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;

struct Packet : BaseLoginPacket {
    static void Describe(Fields<Packet>& fields) { fields.Inherit<BaseLoginPacket>().Add("user", &Packet::user); }

    Ref<GameUser> user;
};

class Auth : public ApplicationTest {
protected:
    /// Starts a call and waits until it ends. Returns its answer, or null if the call fails.
    template <class Start>
    Ref<Packet> Await(Start start) {
        // An empty optional means that no answer has come yet, and a null inside it means that the
        // call failed.
        std::optional<Ref<Packet>> result;
        start([&](const Ref<Packet>& packet) { result = packet; },
              [&](const Value&, const std::string&) { result = nullptr; });
        // If the wait times out, this expectation fails and `value()` then throws, so a timeout is
        // not mistaken for a failed call.
        EXPECT_TRUE(RunUntil([&] { return result.has_value(); }));
        return result.value();
    }

    Ref<Packet> Login() { return Await(SharedAuthAPI::Login<Ref<Packet>>); }

    Ref<Packet> CreateUser() {
        return Await([](auto success, auto failure) {
            SharedAuthAPI::CreateGameUser<Ref<Packet>>({}, "Ada", success, failure, true);
        });
    }

    // `app` is not updated and still refers to the ended application, so later code must use
    // `BaseApplication::Instance()`.
    void Restart() {
        StopApplication();
        StartApplication();
    }

    DictionaryRef LastSent() { return server.Requests().back().parameters; }
    static BaseAuthStore& Store() { return BaseAuthStore::Instance(); }

    // The server is a member of the base class and therefore exists before this initializer writes
    // its configuration.
    Handle<TestApplication> app = StartApplication();
};

TEST_F(Auth, ANewDeviceCreatesItsUserAndComesBackWithTheRefreshToken) {
    LogCapture log;
    // A device without a user gets a refresh token but is not logged in, hence the false result.
    EXPECT_FALSE(Store().ProcessLoginPacket(*Login()));
    EXPECT_EQ(LastSent().Get("grant_type"), "urn:orvane:temporary:v1");
    EXPECT_FALSE(LastSent().Contains("refresh_token"));
    EXPECT_TRUE(Store().RefreshToken() && !Store().isLoggedIn);

    const Ref<Packet> created = CreateUser();
    EXPECT_TRUE(Store().ProcessLoginPacket(*created));
    EXPECT_EQ(app->AccessToken(), created->accessToken);

    Restart();
    // The access token is lost in the restart; the refresh token was saved, as the next request
    // shows.
    EXPECT_EQ(Store().accessToken, std::nullopt);
    const Ref<Packet> returned = Login();
    EXPECT_THAT(LastSent().Keys(), ElementsAre("grant_type", "client_version", "channel_id", "client_id",
                                               "client_secret", "scope", "refresh_token", "client_information"));
    EXPECT_EQ(LastSent().Get("scope"), "[]");
    // Both the store's hook and the caller must get the member "user" of the answer.
    EXPECT_EQ(BaseUserStore::Instance().GetGameUser()->userId, created->user->userId);
    EXPECT_EQ(returned->user->username, "Ada");
    EXPECT_TRUE(Store().ProcessLoginPacket(*returned));
    EXPECT_EQ(Store().RefreshToken(), created->refreshToken);

    // The capture began with the test, so this covers the first login, the creation of the user
    // and the return after the restart.
    const std::string logged = Join(log.TakeMessages(), "\n") + Join(log.TakeWarnings(), "\n");
    for (const std::string& secret : {created->refreshToken, created->accessToken, server.ClientSecret()})
        EXPECT_FALSE(Contains(logged, secret));
}

TEST_F(Auth, AnOverrideOutlastsARestartAndWinsOverTheStoredToken) {
    // Stores a refresh token, which the override then has to beat.
    LogIn();
    BaseAuthStore::overrideLogin = New<PasswordLogin>("ada@example.org", "p&ss word");
    Restart();
    Login();
    EXPECT_EQ(LastSent().Get("grant_type"), "password");
    // An unescaped ampersand would end the value early in a form body.
    EXPECT_EQ(LastSent().Get("password"), "p&ss word");
    EXPECT_FALSE(LastSent().Contains("refresh_token"));

    BaseAuthStore::overrideLogin = New<AppleLogin>("identity", "sign-in client");
    Login();
    // The sign-in's own client ID travels inside this nested JSON, so it does not replace the
    // application's `client_id` at the top level.
    const Value information = Json::Parse(LastSent().Get("client_information").AsText());
    EXPECT_EQ(information.Get("apple_id_token"), "identity");
    EXPECT_EQ(information.Get("client_id"), "sign-in client");
    EXPECT_EQ(LastSent().Get("client_id"), BaseApplication::Instance().ClientId());
}

TEST_F(Auth, ATokenKeptInTheClearMovesToTheSecureStorage) {
    PreferencesKeyValueStorage preferences;
    // The running store was created before this entry, so it takes a restart for a new store to
    // find it.
    preferences.SetString("refresh_token", "old");
    Restart();
    EXPECT_EQ(Store().RefreshToken(), "old");
    EXPECT_FALSE(preferences.HasKey("refresh_token"));
    EXPECT_EQ(SecureKeyValueStorage().GetString("refresh_token"), "old");
}

} // namespace
} // namespace Nuvo

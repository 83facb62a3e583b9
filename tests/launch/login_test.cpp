/*
 * Launches the client against the local server and follows it from the first screen to the home,
 * or to the message that says why it can't get there. Most tests inject faults into the login, the
 * creation of the account or the download of the tables. Faults for one path are used up in the
 * order of their injection, one for each request, and after them the server answers normally. So
 * the number of requests shows how often the client has tried. `Quit` followed by `Launch` stands
 * for closing and reopening the game: objects in memory are gone, but the device's storage
 * remains.
 */
#include "app/auth/login_auth.h"
#include "app/launch_settings.h"
#include "app/stores/base_preference_store.h"
#include "game/boot/pellory_application.h"
#include "game/boot/startup/secrets_gate.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "platform/device/device.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"
#include "runtime/files.h"
#include "runtime/json.h"
#include "tests/foundation/scoped_language.h"
#include "tests/journeys/recording_browser.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
using LoginLaunch = LaunchTest;

constexpr const char* loginPath = "game/auth/oauth/";
constexpr const char* createPath = "game/auth/create_user/";
constexpr const char* branchPath = "game/version/get_tech_tree_branch";

TEST_F(LoginLaunch, TheFirstCreatesAnAccountAndTheSecondUsesItWithTheCachedTables) {
    Launch();
    player.WaitFor("Play");
    player.SaveScreenshot("launch_new_player");
    // Merely opening the game must not create an account. That waits for the tap on "Play".
    EXPECT_EQ(CountRequests(createPath), 0);

    // Holds the answers back, so that the progress stays at 0/3 while the test looks at it.
    // Without the release below, `AwaitGame` would wait in vain.
    server.Inject(branchPath, Fault::Delay());
    player.Tap("Play");
    player.WaitFor("[3/5] Updating Game Data... 0/3");
    EXPECT_TRUE(player.Sees("Narrative Intro"));
    player.SaveScreenshot("launch_intro");
    server.ReleaseDelayed();
    AwaitGame();
    player.SaveScreenshot("launch_home");
    EXPECT_EQ(CountRequests(branchPath), 3);
    const int userId = UserStore::Instance().UserId();
    EXPECT_TRUE(TutorialStore::Instance().completedTutorials.Contains(1)) << "so it disturbs no other test";

    Quit();
    server.Inject(loginPath, Fault::Delay());
    Launch();
    player.WaitFor("[2/5] Logging In...");
    player.SaveScreenshot("launch_second");
    server.ReleaseDelayed();
    AwaitGame();
    // The second start logs in with the token that the first one has stored, and so gets the same
    // user.
    EXPECT_EQ(server.Requests(loginPath).back().parameters.Get("grant_type"), "refresh_token");
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    // There were 3 requests on the first start, one for each branch, and none have been added. So
    // the tables come from the cache.
    EXPECT_EQ(CountRequests(branchPath), 3);
    EXPECT_TRUE(TechTreeStore::Tables().items[101]);
}

TEST_F(LoginLaunch, TheGameGoesOnOnceTimesNeedMoreThan32Bits) {
    // Since January 2038, the seconds since 1970 no longer fit into a signed 32-bit number.
    clock.SetUtcNow(DateTime(2040, 1, 1));
    StartNewGame();
}

TEST_F(LoginLaunch, AFailedLoginSaysWhyAndCountsDownWithoutLosingTheStoredOne) {
    StartNewGame();
    Quit();
    // Each of the four faults spoils one attempt, and the wait doubles each time: 1, 2, 4 and 8
    // seconds. The second one has status 200, but its "exception" still makes it a failure.
    server.Inject(loginPath, Fault::Garble());
    server.Inject(loginPath, Fault::Answer(200, R"({"exception": "Closed for repairs"})"));
    server.Inject(loginPath,
                  Fault::Answer(403, R"({"exception": "You play elsewhere", "code": "active_user_exists"})"));
    server.Inject(loginPath, Fault::Refuse("Back in a moment", 401));
    Launch();
    AwaitText("The server's answer could not be read.\nRetrying In 1...");
    AwaitText("Closed for repairs\nRetrying In 2...");
    AwaitText("You play elsewhere\nRetrying In 4...");
    AwaitText("Back in a moment\nRetrying In 8...");
    player.SaveScreenshot("launch_retry");
    // The attempt after the 8 seconds finds no server, which leads to a wait of 16 seconds. The
    // server is back before these end, so the sixth attempt succeeds.
    server.SetOnline(false);
    AwaitText("Retrying In 16...");
    server.SetOnline(true);
    AwaitGame();
    // Five failures in a row have not cost the player their stored token.
    EXPECT_EQ(server.Requests(loginPath).back().parameters.Get("grant_type"), "refresh_token");
    log.TakeErrors();
}

TEST_F(LoginLaunch, AFailedCreationLogsInAgainAndAFailedBranchIsAskedForAgain) {
    server.Inject(createPath, Fault::Refuse("Full up"));
    server.Inject(branchPath, Fault::Refuse("Busy"), 2);
    Launch();
    AwaitText("Play");
    player.Tap("Play");
    // The refused creation has already led to another login by the time the tap returns.
    EXPECT_EQ(CountRequests(loginPath), 2);
    AwaitText("Full up");
    player.Tap("Play");
    Await([&] { return CountRequests(branchPath) == 2; });
    // After the second refusal, the client has to pause before it asks again. A request within
    // these 1.8 seconds would raise the count to 3.
    Play(1.8);
    EXPECT_EQ(CountRequests(branchPath), 2);
    AwaitGame();
    const std::vector<LocalServer::Request> downloads = server.Requests(branchPath);
    // Two refused requests and three answered ones. This must stop the test if it fails, because
    // the next line reads the third element.
    ASSERT_EQ(downloads.size(), 5);
    // The client asks again for the branch that was refused, instead of skipping it.
    EXPECT_EQ(downloads[2].body, downloads[0].body);
    log.TakeErrors();
}

TEST_F(LoginLaunch, AnOverrideThatIsRefusedForGoodGivesWayToTheStoredLogin) {
    StartNewGame();
    // Pairs each refusal with the way in which the next attempt must log in. A 401 is final, so
    // the client turns to its stored token. After a 429 or a 500, the same password may still
    // work, so it is tried once more.
    const std::pair<Fault, const char*> cases[] = {
        {Fault::Answer(401, "{}"), "refresh_token"},
        {Fault::Answer(429), "password"},
        {Fault::Answer(500, "{}"), "password"},
    };
    for (const auto& [refusal, next] : cases) {
        // The list of requests grows over all rounds. So `before` is the index of this round's
        // first attempt, and `before + 1` that of the one after the refusal.
        const int before = CountRequests(loginPath);
        server.Inject(loginPath, refusal);
        // Logs in with a wrong password. The injected fault makes the first attempt fail. If the client then tries
        // again with the same password, the server must refuse that, too.
        AuthStore::overrideLogin = New<PasswordLogin>("nobody@example.org", "wrong");
        PelloryApplication::Restart();
        // The old home may still be there at first. `IsInGame` doesn't count it as long as the
        // restart is under way.
        AwaitGame();
        const std::vector<LocalServer::Request> logins = server.Requests(loginPath);
        EXPECT_EQ(logins.at(before).parameters.Get("grant_type"), "password");
        EXPECT_EQ(logins.at(before + 1).parameters.Get("grant_type"), next);
        EXPECT_EQ(logins.back().parameters.Get("grant_type"), "refresh_token");
    }
    log.TakeErrors();
}

TEST_F(LoginLaunch, AServerThatHasLostItsSaveOffersANewGame) {
    StartNewGame();
    Quit();
    // This server saves into a temporary folder of its own, so it doesn't know the account that
    // was created on the other one. The configuration is exchanged while the client isn't running.
    const LocalServer::TestServer emptied;
    LaunchSettings::serverConfiguration = RemoteClientConfiguration::Load(emptied.WriteClientConfiguration());
    Launch();
    AwaitText("Play");
}

TEST_F(LoginLaunch, ABlockingNoticeEndsTheLoginAndAnyOtherOnlyInterruptsIt) {
    RecordingBrowser browser;
    const auto launchWithNotice = [&](int type, const char* url) {
        const DictionaryRef notice{{"type", type}, {"text", "The city is being repaved."}, {"url", url}};
        // The notice is kept in the server's global state, so it replaces the one from the
        // previous launch.
        server.WithState([&](LocalServer::State& state) { state.Global()["startup_notice"] = notice; });
        Launch();
        player.WaitFor("The city is being repaved.");
    };
    StartNewGame();
    Quit();

    launchWithNotice(1, "https://example.org/status");
    player.SaveScreenshot("launch_blocking_notice");
    EXPECT_FALSE(player.Sees("Continue"));
    player.Tap("View");
    // Gives the login time to go on behind the notice, which it must not do. The button still
    // works after the page was opened.
    Play(5);
    EXPECT_TRUE(player.CanTap("View"));
    EXPECT_FALSE(IsInGame());
    Quit();

    launchWithNotice(2, "file:///etc/passwd");
    player.Tap("View");
    player.Tap("Continue");
    AwaitGame();
    // Lists the pages from both launches. The address of the second notice isn't a web page, so
    // the tap on "View" there must not open it.
    EXPECT_THAT(browser.opened, testing::ElementsAre("https://example.org/status"));
}

TEST_F(LoginLaunch, ALoginThatCannotBeCompletedIsTriedAgainAndASpoiltRowCostsOnlyItself) {
    StartNewGame();
    const DictionaryRef request = server.Requests(loginPath).front().parameters;
    // Really logs in to the account each time, so every call returns a new and valid answer that a
    // case can then spoil.
    const auto soundAnswer = [&] { return Json::Parse(server.Post(loginPath, request).body).AsDictionary(); };
    const std::string tokenKey = DeviceStorage::ServerKey("refresh_token");
    Quit();
    // The last number says how many logins it takes to get into the game. A wrong type in the
    // user's own data makes the whole answer unreadable. A spoilt row in a list is dropped, and
    // the rest of the answer is used at the first attempt.
    const std::tuple<const char*, const char*, Value, int> cases[] = {
        {"user", "power", "a lot", 3},
        {"game_state", "researches", ListRef{Value()}, 1},
        {"game_state", "researches", ListRef{DictionaryRef{{"research_id", "none"}}}, 1},
        {"game_state", "entity_action_records", ListRef{Value()}, 1},
    };
    for (const auto& [parent, member, value, attempts] : cases) {
        SCOPED_TRACE(member);
        const DictionaryRef answer = soundAnswer();
        SecureKeyValueStorage().SetString(tokenKey, answer.At("refresh_token").AsText());
        answer.At(parent).AsDictionary().Set(member, value);
        const int before = CountRequests(loginPath);
        // For 3 attempts, two answers are spoilt and the third is sound. For 1 attempt, `attempts
        // - 1` would be 0, so `std::max` makes sure that the spoilt answer is sent at all.
        server.Inject(loginPath, Fault::Answer(200, Json::Write(answer)), std::max(attempts - 1, 1));
        Launch();
        // Runs for waits of 1 and 2 seconds if there are 3 attempts, and not at all if there is
        // one.
        for (int wait = 1; wait < attempts; ++wait)
            AwaitText(Format("The server's answer could not be read.\nRetrying In {0}...", wait));
        AwaitGame();
        EXPECT_EQ(CountRequests(loginPath), before + attempts);
        Quit();
        log.TakeErrors();
    }
}

TEST_F(LoginLaunch, ABranchWithoutTablesIsAskedForAgainUnlessThereAreSomeAlready) {
    server.Inject(branchPath, Fault::Answer(200));
    server.Inject(branchPath, Fault::Answer(200, "{}"));
    StartNewGame();
    // The empty answer and the one without tables each cost one more request, in addition to the 3
    // that succeed.
    EXPECT_EQ(CountRequests(branchPath), 5);
    EXPECT_TRUE(TechTreeStore::Tables().items[101]);

    // The server announces newer tables, but then sends none.
    server.WithState([](LocalServer::State& state) { state.Document("global", "tables")["digest"] = "newer"; });
    // One answer without tables for each of the 3 branches. The client still has the earlier
    // tables, so it goes on with them and doesn't ask again: 5 + 3 = 8 requests.
    server.Inject(branchPath, Fault::Answer(200, "{}"), 3);
    Quit();
    Launch();
    AwaitGame();
    EXPECT_EQ(CountRequests(branchPath), 8);
    EXPECT_TRUE(TechTreeStore::Tables().items[101]);
    log.TakeErrors();
}

TEST_F(LoginLaunch, ASessionThatEndsDuringTheDownloadIsBegunAnew) {
    server.Inject(branchPath, Fault::Refuse("Please log in again.", 401));
    StartNewGame();
    // A 401 during the download means that the session is over. Asking for the branch again
    // wouldn't help, so the client logs in a second time.
    EXPECT_EQ(CountRequests(loginPath), 2);
    log.TakeErrors();
}

TEST_F(LoginLaunch, ALoginThatAnotherDeviceHasEndedLeavesEveryWayIn) {
    StartNewGame();
    const int userId = UserStore::Instance().UserId();
    Quit();
    // Logs in to the same account, as another device would do.
    const DictionaryRef request = server.Requests(loginPath).front().parameters;
    // This login makes the token on the device invalid, while the client isn't running.
    server.Post(loginPath, request);

    Launch();
    AwaitText("on another device");
    player.SaveScreenshot("launch_login_ended");
    Play(5);
    // One login is from the first start and one from this launch.
    EXPECT_EQ(CountRequests(loginPath), 2) << "the stored login is not tried again by itself";
    EXPECT_TRUE(player.CanTap("Sign In"));
    player.Tap("Play");
    AwaitGame();
    // "Play" leads back to the existing home here, instead of creating a new account.
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    log.TakeErrors();
}

TEST_F(LoginLaunch, TheServerSaysWhichOfTwoLoginsHasTheHome) {
    StartNewGame();
    const int userId = UserStore::Instance().UserId();
    Quit();
    const DictionaryRef request = server.Requests(loginPath).front().parameters;
    // The same login with a different device id yields a second token, which is stored next to the
    // client's own one below.
    request.Set("client_information", R"({"vantle_uuid": "another device"})");
    const Value withoutHome = Json::Parse(server.Post(loginPath, request).body).Get("refresh_token");

    KeyValueStore& secrets = DeviceStorage::Secrets();
    const std::string key = DeviceStorage::ServerKey("refresh_token");
    // The vault has a second place for the next value of a key. The client's own token goes there,
    // and the other token takes the first place. So the client has to find out which of them leads
    // to the home.
    secrets.Set(SecretVault::NameOfNextValue(key), secrets.Get(key));
    const Value withHome = secrets.Get(key);
    secrets.Set(key, withoutHome);
    Launch();
    AwaitGame();
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    // Entering the home through the other token leaves the first place as it was.
    EXPECT_EQ(secrets.Get(key), withoutHome);
    Quit();

    // Now the first token is refused. The client must not silently use the second one, but lets
    // the player choose first.
    secrets.Set(key, "ended");
    Launch();
    AwaitText("on another device");
    EXPECT_TRUE(player.CanTap("Sign In")) << "before another home opens";
    player.Tap("Play");
    AwaitGame();
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    // After "Play", the token from the second place has moved to the first one, and the second
    // place is empty again.
    EXPECT_EQ(secrets.Get(key), withHome);
    EXPECT_FALSE(secrets.Contains(SecretVault::NameOfNextValue(key)));
    Quit();

    // The reverse case: the ended token is in the second place. Whatever token the client gets on
    // "Play" must end up in the first place.
    secrets.Set(key, withoutHome);
    secrets.Set(SecretVault::NameOfNextValue(key), "ended");
    Launch();
    AwaitText("on another device");
    player.Tap("Play");
    AwaitGame();
    EXPECT_EQ(secrets.Get(key), Value(AuthStore::Instance().RefreshToken())) << "which the next start tries first";
    Quit();
    log.TakeErrors();
}

TEST_F(LoginLaunch, SpeaksThePlayersLanguageFromTheFirstScreenOn) {
    // The table has a column for each language, whose code is in brackets. The device says
    // "de_AT", for which there is no column of its own, so the one for "de" must be found.
    const ScopedLanguage english("en", "Key,German [de],French [fr]\nPlay,Spielen,Jouer\n");
    const struct : Device {
        std::string Locale() const override { return "de_AT"; }
    } device;
    SecretsGate::EnterGame();
    player.WaitFor("Spielen");

    // The language that the player has chosen takes precedence over that of the device, which is
    // still German.
    DeviceStorage::Preferences().Set(BasePreferenceStore::LOCALE_KEY, "fr");
    Quit();
    SecretsGate::EnterGame();
    player.WaitFor("Jouer");
}

TEST_F(LoginLaunch, ALoginThatCannotBeReadIsOnlyGivenUpByThePlayer) {
    const std::filesystem::path secrets = DeviceStorage::DataFolder() / "secrets.json";
    // The text breaks off in the middle, so it isn't valid JSON, as if the file had been damaged.
    WriteFileAtomically(secrets, "{\"token");
    SecretsGate::EnterGame();
    player.WaitFor("Your Home Is Safe");
    player.SaveScreenshot("launch_secrets_gate");
    player.Tap("Try Again");
    // Trying again must leave the file untouched, since it may become readable later. No login is
    // attempted meanwhile, because it could end in a new account.
    EXPECT_EQ(ReadFile(secrets), "{\"token");
    EXPECT_EQ(CountRequests(loginPath), 0);
    player.Tap("Go On");
    AwaitText("Play");
    EXPECT_TRUE(player.CanTap("Sign In"));
    // Going on keeps the unreadable content under another name instead of deleting it.
    EXPECT_EQ(ReadFile(secrets.string() + ".damaged"), "{\"token");
}

TEST_F(LoginLaunch, WhoeverHasNoRoomForTheirLoginIsToldInTime) {
    const std::filesystem::path secrets = DeviceStorage::DataFolder() / "secrets.json";
    EXPECT_FALSE(DeviceStorage::Secrets().Contains("token"));
    // A folder in the place of the file makes every attempt to save the login fail.
    std::filesystem::create_directory(secrets);
    Launch();
    player.WaitFor("Play");
    player.Tap("Play");
    AwaitText("couldn't be saved");
    player.SaveScreenshot("launch_unkept_login");
    // Now the file can be written, so "Continue" leads into the game.
    std::filesystem::remove(secrets);
    player.Tap("Continue");
    AwaitGame();
    log.TakeErrors();
}

/// Returns the name of each member of the login answer, and of each member of its objects "user" and "tech_tree". The
/// first text of a pair is the name of the object, or empty for the answer itself.
std::vector<std::pair<std::string, std::string>> MembersOf(const DictionaryRef& answer) {
    std::vector<std::pair<std::string, std::string>> members;
    // The empty name comes first and stands for the answer itself. Its members include "user" and
    // "tech_tree", so these are also spoilt as a whole, and not just member by member.
    for (const std::string parent : {"", "user", "tech_tree"}) {
        for (const std::string& name : (parent.empty() ? answer : answer.At(parent).AsDictionary()).Keys())
            members.emplace_back(parent, name);
    }
    return members;
}

/// Spoils each member of the login answer in turn: replaces the member by the parameter, or removes it if there is no
/// parameter. The next answer is valid again.
class SpoiltLogin : public LaunchTest, public testing::WithParamInterface<std::optional<Value>> {};

// Logs in once for each member, with that member spoilt. The client may recover or offer "Play",
// but must not get stuck, in which case `Await` throws an error.
TEST_P(SpoiltLogin, EndsInTheGameOrAtTheNewPlayersChoices) {
    StartNewGame();
    const DictionaryRef request = server.Requests(loginPath).front().parameters;
    const auto soundAnswer = [&] { return Json::Parse(server.Post(loginPath, request).body).AsDictionary(); };
    const std::filesystem::path cache = TechTreeStore::PatchedTechTreePath();
    const std::string tokenKey = DeviceStorage::ServerKey("refresh_token");
    Quit();
    for (const auto& [parent, member] : MembersOf(soundAnswer())) {
        SCOPED_TRACE(parent + " " + member);
        const DictionaryRef answer = soundAnswer();
        // Stores the answer's refresh token on the device, because the server no longer accepts the earlier one. The
        // client itself may not be able to read the new token after the test has spoilt the answer.
        SecureKeyValueStorage().SetString(tokenKey, answer.At("refresh_token").AsText());
        // Without the cached tables, each round has to cope with the answer on its own and can't
        // fall back on the download of an earlier one.
        std::filesystem::remove_all(cache);
        // Refers to a part of `answer` and doesn't copy it, so the change below is in the text
        // that is written from `answer`.
        const DictionaryRef holder = parent.empty() ? answer : answer.At(parent).AsDictionary();
        // Asks whether there is a parameter, not whether its value is null. So `Value()` sets the
        // member to null, and `std::nullopt` removes it.
        if (GetParam())
            holder[member] = *GetParam();
        else
            holder.Remove(member);
        server.Inject(loginPath, Fault::Answer(200, Json::Write(answer)));
        Launch();
        Await([&] { return IsInGame() || player.Sees("Play"); });
        Quit();
        log.TakeErrors();
    }
}

INSTANTIATE_TEST_SUITE_P(RemovedNullOrMistyped, SpoiltLogin,
                         testing::Values(std::nullopt, Value(), Value(ListRef{DictionaryRef()})));

TEST_F(LoginLaunch, ACreationThatFailsAfterASignInSaysWhyWhileItIsTriedAgain) {
    // The answer has a token but no user, so the client goes on to create an account after the
    // sign-in.
    server.Inject(loginPath, Fault::Answer(200, R"({"refresh_token": "token"})"), 4);
    server.Inject(createPath, Fault::Refuse("Full up"), 2);
    Launch();
    player.WaitFor("Sign In");
    player.Tap("Sign In");
    player.WaitFor("Log In");
    player.Type("EmailInput", "hazel@example.org");
    player.Type("PasswordInput", "password");
    player.Tap("Log In");
    // A wait of 2 seconds means that the second attempt has failed, too. The server's reason must
    // still be shown along with the countdown.
    AwaitText("Full up - Could Not Create :(\nRetrying In 2...");
    log.TakeErrors();
}

} // namespace
} // namespace Pellory

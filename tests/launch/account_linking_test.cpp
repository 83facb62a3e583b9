/*
 * Drives the client through its views against a local server and checks which player a login leads
 * to and what gets linked to it. Accounts of other players are posted straight to the server by
 * CreateAccountElsewhere, before the client logs in. A test then either enters a game with
 * StartNewGame and opens the account view there, or calls Launch and signs in from the splash
 * screen. The outcome is read from UserStore, from the links that the server reports and from the
 * login requests that it has recorded.
 */
#include "game/account/model/link_api.h"
#include "game/account/model/link_packets.h"
#include "game/account/ui/apple_login_controller.h"
#include "game/account/ui/link_display_setting.h"
#include "game/boot/pellory_application.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/stores/user_store.h"
#include "platform/device/apple_sign_in.h"
#include "runtime/text.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

// Shared by the counting of logins, by LastGrant and by the injected faults. The path doesn't tell
// how the client logged in, so LastGrant reads the grant type for that.
constexpr const char* loginPath = "game/auth/oauth/";
constexpr const char* accountView = "Account/NuvoId";
constexpr const char* email = "willow@example.org";
constexpr const char* password = "acorns";

class AccountLinkingLaunch : public LaunchTest {
protected:
    void OpenAccountView() {
        ViewPresentorUtility::PresentView(ListRef{accountView, "dialog"});
        player.WaitForView(accountView);
    }

    /// Opens the sign-in view from the splash screen.
    void OpenSignIn() {
        player.WaitFor("Sign In");
        player.Tap("Sign In");
        player.WaitForView(accountView);
    }

    // Needs the login form on the screen. Inside a game, the account view shows it after a tap on
    // "I Have an Account", at the splash screen right away. Doesn't wait for the answer, because
    // the callers expect different ones.
    void LogInWith(const std::string& typedPassword) {
        player.Type("EmailInput", email);
        player.Type("PasswordInput", typedPassword);
        player.Tap("Log In");
    }

    void ConfirmAndAwaitRestart() {
        // The count must be taken before the tap, or a quick login would already be in it and the
        // wait would not end. AwaitGame alone isn't enough, because the old game is still running
        // at the tap.
        const int logins = CountRequests(loginPath);
        player.Tap("OK");
        Await([&] { return CountRequests(loginPath) > logins; });
        AwaitGame();
    }

    /// Creates the account with the address `email` for another player. Returns the player's id.
    int CreateAccountElsewhere(bool linked) {
        // Both posts carry this player's access token, so the account is made for them and not for
        // the player of the client.
        const LocalServer::TestPlayer other = server.CreatePlayer();
        const DictionaryRef form{{"username", email},
                                 {"password", password},
                                 {"consented_to_marketing", true},
                                 {"user_id_selection_map", Json::Write(DictionaryRef{{"1", other.userId}})}};
        EXPECT_EQ(server.Post("game/link/nuvo_create_account/", form, other.accessToken).status, 200);
        // Without this post, the account exists but leads to no player yet.
        if (linked)
            EXPECT_EQ(server.Post("game/link/nuvo_link_users/", form, other.accessToken).status, 200);
        return other.userId;
    }

    // The callback fills a local variable by reference, so the function must not return before the
    // packet has come.
    Ref<LinkDisplayInfoPacket> FetchLinks() {
        Ref<LinkDisplayInfoPacket> links;
        LinkAPI::GetLinkDisplayInfo([&](const Ref<LinkDisplayInfoPacket>& packet) { links = packet; }, {}, false);
        Await([&] { return static_cast<bool>(links); });
        return links;
    }

    // Needs at least one recorded login, because back() has no element to return from an empty
    // list.
    Value LastGrant() { return server.Requests(loginPath).back().parameters.Get("grant_type"); }
    static int UserId() { return UserStore::Instance().UserId(); }

    AppleSignIn apple;
};

TEST_F(AccountLinkingLaunch, CreatesAnAccountLinksItAndDisconnects) {
    StartNewGame();
    const int userId = UserId();
    OpenAccountView();
    // The address lacks an "@". The complaint must show as soon as the password is typed, without
    // a tap on the button.
    player.Type("EmailInput", "willow");
    player.Type("PasswordInput", password);
    EXPECT_TRUE(player.Sees("Not a valid email. Please try again."));
    // The space at the end is deliberate: the request is checked below for the address without it.
    player.Type("EmailInput", std::string(email) + " ");
    player.Type("ConfirmationInput", "acorn");
    // The consent is expected to be false at the end, so this one tap must leave it switched off.
    player.Tap("Send me news and offers");
    player.SaveScreenshot("linking_create");
    player.Tap("Create Account");
    EXPECT_TRUE(player.Sees("Passwords don't match"));
    player.Tap("Okay");
    player.Type("ConfirmationInput", password);
    player.Tap("Create Account");
    Await([&] { return !player.SeesView(accountView); });
    EXPECT_EQ(server.Requests("game/link/nuvo_create_account/").back().parameters.Get("username"), email);

    OpenAccountView();
    player.Tap("I Have an Account");
    LogInWith("wrong");
    player.WaitFor("The email or the password is wrong.");
    player.Tap("Okay");
    LogInWith(password);
    // Creating the account hasn't linked it yet. That takes this login and the confirmation.
    player.WaitFor("This Nuvo Account will now be associated with Player1. Continue?");
    player.SaveScreenshot("linking_confirm");
    ConfirmAndAwaitRestart();
    EXPECT_EQ(LastGrant(), "password");
    // Linking keeps the player, although the client has restarted and logged in anew.
    EXPECT_EQ(UserId(), userId);
    const Ref<LinkDisplayInfoPacket> links = FetchLinks();
    EXPECT_EQ(links->userLinkInfo.Get(Channel::NUVO_ID), email);
    EXPECT_EQ(links->emailMeta->consented, false);
    player.Tap("Menu");
    player.Tap("Account");
    player.WaitForView("Hud/SettingsDialog");
    player.WaitFor(email);

    // Restarts in the callback, so that the device is disconnected before the client starts again.
    // "Play" then begins with a different player.
    LinkAPI::DisconnectCurrentDevice([](const Value&) { PelloryApplication::Restart(); }, {});
    AwaitText("Sign In");
    player.Tap("Play");
    AwaitGame();
    EXPECT_NE(UserId(), userId);
}

TEST_F(AccountLinkingLaunch, SwapsToThePlayerThatHasTheAccount) {
    const int other = CreateAccountElsewhere(true);
    // The name contains markup that must stay visible as text. The check looks for "b>Oak", so it
    // leaves open how the bracket before it is shown.
    server.WithState(
        [&](LocalServer::State& state) { LocalServer::Player(state, other).Rows("user")["username"] = "<b>Oak"; });
    StartNewGame();
    OpenAccountView();
    player.Tap("I Have an Account");
    LogInWith(password);
    player.WaitFor("Swap?");
    player.SaveScreenshot("linking_swap");
    EXPECT_THAT(Join(player.ShownTexts(), "\n"), testing::HasSubstr("b>Oak"));
    player.Tap("Cancel");
    // Cancelling must link nothing. This holds only if the post from CreateAccountElsewhere, made
    // before the game started, isn't counted.
    EXPECT_EQ(CountRequests("game/link/nuvo_link_users/"), 0);

    // The form has kept the address and the password, so a tap is enough.
    player.Tap("Log In");
    player.WaitFor("Swap?");
    ConfirmAndAwaitRestart();
    EXPECT_EQ(UserId(), other);
}

TEST_F(AccountLinkingLaunch, SigningInAtTheSplashGivesAnUnlinkedAccountItsPlayer) {
    const int other = CreateAccountElsewhere(false);
    Launch();
    OpenSignIn();
    EXPECT_FALSE(player.Sees("New Account"));
    player.SaveScreenshot("linking_sign_in");
    LogInWith(password);
    AwaitGame();
    // The account was created with the token of `other` but not linked, so signing in must not
    // lead to that player. The link appears on the player whom the client gets instead.
    EXPECT_NE(UserId(), other);
    EXPECT_EQ(FetchLinks()->userLinkInfo.Get(Channel::NUVO_ID), email);
}

TEST_F(AccountLinkingLaunch, SigningInAtTheSplashWorksAgainAfterALoginThatWasUndone) {
    CreateAccountElsewhere(true);
    Launch();
    const auto signIn = [&] {
        OpenSignIn();
        LogInWith(password);
    };
    // The fault is injected once the splash screen is up, so that it meets the sign-in and not an
    // earlier request.
    player.WaitFor("Sign In");
    // The answer to the first sign-in is unusable, because the player's "power" isn't a number. So the client logs in
    // again with the refresh token from this answer. The server refuses that, because it doesn't know the token.
    const DictionaryRef user{{"user_id", 5}, {"power", "a lot"}};
    server.Inject(loginPath,
                  LocalServer::Fault::Answer(
                      200, Json::Write(DictionaryRef{{"access_token", "a"}, {"refresh_token", "b"}, {"user", user}})));
    signIn();
    AwaitText("no longer valid");
    signIn();
    AwaitGame();
    log.TakeErrors();
}

TEST_F(AccountLinkingLaunch, ASecondTapOnTheSplashSignsInNoSecondTime) {
    CreateAccountElsewhere(true);
    Launch();
    OpenSignIn();
    player.Type("EmailInput", email);
    player.Type("PasswordInput", password);
    // Counted before the first tap, so that exactly one more login is expected after two taps.
    const int loginsBefore = CountRequests(loginPath);
    // Keeps the point instead of looking for the button twice, because the button may be gone or
    // disabled at the second tap.
    const Vector2 button = InputDriver::PointOf(player.Find("Log In"));
    for (int tap = 0; tap < 2; ++tap) {
        player.input.Tap(button);
        RunFrames();
    }
    AwaitGame();
    EXPECT_EQ(CountRequests(loginPath), loginsBefore + 1) << "another would end the session of the first";
}

TEST_F(AccountLinkingLaunch, WhoeverClosesTheSignInMeanwhileBeginsNoNewGameBesideIt) {
    const int other = CreateAccountElsewhere(true);
    Launch();
    OpenSignIn();
    // The refusal leaves the form open, so the next attempt needs no typing.
    server.Inject(loginPath, LocalServer::Fault::Refuse("Not now"));
    LogInWith(password);
    player.WaitFor("Not now");
    player.Tap("Okay");

    // Holds back the answer until ReleaseDelayed, so that the view can be closed while the login
    // is still under way.
    server.Inject(loginPath, LocalServer::Fault::Delay());
    player.Tap("Log In");
    player.SaveScreenshot("linking_wait");
    player.PressBack();
    AwaitText("[2/5] Logging In...");
    // "Play" would begin a new game beside the pending login, which goes on although its view is
    // closed.
    EXPECT_FALSE(player.CanTap("Play"));
    player.SaveScreenshot("linking_closed");
    server.ReleaseDelayed();
    AwaitGame();
    EXPECT_EQ(UserId(), other);
    log.TakeErrors();
}

TEST_F(AccountLinkingLaunch, AnAppleIdFallsBackToTheFullSignInAndLinks) {
    StartNewGame();
    const int userId = UserId();
    // Uses the controller on a node of its own, without a view. Its settings are set before the
    // first attempt.
    const auto controller = SceneNode::Create("Apple")->AddComponent<AppleLoginController>();
    controller->settings = New<LinkDisplaySetting>();

    apple.refusal = "You said no.";
    controller->AttemptLink();
    player.WaitFor("Could not sign in with Apple ID: You said no.");
    player.Tap("Okay");

    // Apple's part succeeds from here on. The server's answer without selections then ends the
    // second attempt, and the third one gets the real answer.
    apple.refusal.reset();
    server.Inject("game/link/apple_get_selections/", LocalServer::Fault::Answer(200, R"({"link_selections": {}})"));
    controller->AttemptLink();
    player.WaitFor("Cannot link this Apple ID. Try again later.");
    player.Tap("Okay");

    controller->AttemptLink();
    player.WaitFor("Link?");
    ConfirmAndAwaitRestart();
    EXPECT_EQ(LastGrant(), "urn:orvane:appleid:v1");
    EXPECT_EQ(UserId(), userId);
}

} // namespace
} // namespace Pellory

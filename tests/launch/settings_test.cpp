/*
 * Plays through the settings dialog and the request for a review, and checks what lasts beyond a
 * restart or a change of account. The tests act through the visible buttons and reach into stores
 * or the server only to prepare a situation or to read a result. For the music, a substitute sound
 * device writes the loudest gain into a field of the fixture, where the test can still read it
 * after the engine has taken ownership of the device.
 */
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_engine.h"
#include "game/account/ui/store_review_controller.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/user_store.h"
#include "platform/device/help_desk.h"
#include "platform/device/review_service.h"
#include "tests/journeys/recording_browser.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

/// A sound device that remembers the highest volume of the music.
struct Listener final : SoundDevice {
    // Raises whichever maximum it was given, so one class serves both music and effects. For
    // effects that is a member of the device, which therefore has to outlive the voice.
    struct Heard final : Voice {
        explicit Heard(float& loudest) : loudest(loudest) {}
        // Keeps the maximum, so a short loud moment is not forgotten. Gains of 0, 0.3 and 0 leave
        // 0.3.
        void SetGain(float gain) override { loudest = std::max(loudest, gain); }
        float& loudest;
    };

    explicit Listener(float& loudestMusic) : loudestMusic(loudestMusic) {}

    std::unique_ptr<Voice> Play(const SoundClip& clip, bool, float gain) override {
        // Tells music from effects by the name of the folder that holds the clip.
        auto voice = std::make_unique<Heard>(clip.File().parent_path().filename() == "music" ? loudestMusic : effects);
        // Records the initial gain as well. Otherwise a voice that starts loud and is never
        // adjusted would go unnoticed.
        voice->SetGain(gain);
        return voice;
    }

    float& loudestMusic;
    // Collects the gains of all other clips, to keep them out of the music's maximum.
    float effects = 0;
};

class SettingsLaunch : public LaunchTest {
protected:
    void OpenSettings() {
        player.Tap("Menu");
        player.Tap("Settings");
        player.WaitForView("Hud/SettingsDialog");
        player.Settle();
    }

    // Starts below any gain a voice would report. A result of exactly 0 thus proves that music was
    // played and was silent, while -1 would mean that none was played.
    float loudestMusic = -1;
};

TEST_F(SettingsLaunch, TheMusicStaysDownAndADeletedPlayerBeginsAnew) {
    StartNewGame();
    OpenSettings();
    player.SaveScreenshot("settings");
    player.Tap("Music Volume");
    EXPECT_LT(PreferenceStore::Instance().MusicVolumeAmount(), 1);
    player.Scroll("Sound", 2000);
    player.SaveScreenshot("settings_end");
    player.Tap("About Deletion");
    player.WaitForView("Account/AccountDeletionDialog");
    // This dialog, opened from `About Deletion`, only informs. The button that deletes appears
    // later, by way of `Delete Account`.
    EXPECT_FALSE(player.Sees("Delete My Account"));
    player.PressBack();
    PreferenceStore::Instance().SetMusicVolumeAmount(0);
    Quit();

    // Installed between `Quit` and `Launch`, so that it hears the very first notes of the new
    // start.
    SoundEngine::SetDevice(std::make_unique<Listener>(loudestMusic));
    Launch();
    AwaitGame();
    EXPECT_EQ(loudestMusic, 0) << "not even a note at the start";
    OpenSettings();
    player.Scroll("Sound", 2000);
    player.Tap("Delete Account");
    player.WaitFor("Delete My Account");
    player.SaveScreenshot("account_deletion");
    player.Tap("Delete My Account");
    // Breaks off the answer to the deletion partway. The player must still arrive at the
    // confirmation.
    server.Inject("game/account_deletion/request_user_account_deletion/", LocalServer::Fault::DropInBody());
    player.Tap("I'm sure");
    player.WaitFor("Deletion Requested");
    player.Tap("Okay");
    AwaitText("Sign In");
    player.Tap("Play");
    // The store may be absent while the game restarts, hence `TryInstance` first. User 2 is a new
    // player, as the deleted one was user 1.
    Await([] { return UserStore::TryInstance() && UserStore::Instance().UserId() == 2; });
    AwaitGame();
    EXPECT_EQ(loudestMusic, 0) << "nor after a restart";
}

TEST_F(SettingsLaunch, AnAccountIsLinkedAndItsDeviceDisconnected) {
    StartNewGame({.livingRoom = 3});
    const RecordingBrowser browser;
    // Blocks a neighbour in the name of player 1 before the dialog opens, so that there is
    // somebody to unblock.
    server.Perform(1, "game/message/v2/set_blocked_user/", {{"blocked_user_id", 900002}, {"blocked", true}});
    OpenSettings();
    player.Tap("Show");
    player.WaitFor("Willow");
    player.Tap("Unblock");
    player.WaitFor("You haven't blocked anybody.");
    player.PressBack();
    player.Scroll("Sound", 2000);
    player.Tap("Moving");
    player.WaitForView("Realm/TransferInfoPopup");
    player.SaveScreenshot("settings_moving");
    player.Tap("Got It");
    for (const char* link : {"Report", "Community", "Website", "Terms", "Privacy"})
        player.Tap(link);
    EXPECT_THAT(browser.opened, testing::SizeIs(5));
    EXPECT_THAT(browser.opened, testing::Each(testing::StartsWith("https://example.org/")));
    player.Scroll("Terms", -2000);

    const std::string email = "fox@example.org", password = "acorns and chestnuts";
    player.Tap("Link");
    player.Type("EmailInput", email);
    player.Type("PasswordInput", password);
    player.Type("ConfirmationInput", password);
    player.Tap("Create Account");
    player.WaitForView("Hud/SettingsDialog");
    // Links a second time, now with the account just created, to take the path of a player who
    // already has one.
    player.Tap("Link");
    player.Tap("I Have an Account");
    player.Type("EmailInput", email);
    player.Type("PasswordInput", password);
    player.Tap("Log In");
    player.WaitFor("OK");
    // Counted before the tap on `OK`, because that tap sets off the new login that is awaited.
    const int logins = CountRequests("game/auth/oauth/");
    player.Tap("OK");
    Await([&] { return CountRequests("game/auth/oauth/") > logins; });
    AwaitGame();

    OpenSettings();
    player.WaitFor(email);
    player.SaveScreenshot("settings_linked");
    player.Tap("Send me news and offers");
    AwaitText("Successfully opted ");
    player.Tap("Disconnect Device");
    player.WaitFor("Are you sure?");
    player.SaveScreenshot("settings_disconnecting");
    server.Inject("game/link/disconnect_current_device/", LocalServer::Fault::DropInBody());
    player.Tap("Confirm");
    AwaitText("Sign In");
    player.Tap("Play");
    AwaitGame();
    // The linked account stays with user 1. Whoever taps `Play` without signing in on the
    // disconnected device begins as a new player.
    EXPECT_EQ(UserStore::Instance().UserId(), 2);
}

TEST_F(SettingsLaunch, AReviewIsAskedForOnceAtTheFifthLivingRoom) {
    const ReviewService reviews;
    StartNewGame({.livingRoom = 4});
    player.Tap("Menu");
    // Reaches the fifth living room while the menu is open. The question has to wait until the
    // menu is closed.
    server.SetLivingRoom(5);
    Play(4);
    EXPECT_FALSE(player.Sees("Yes, I love it!")) << "over what the player is looking at";
    player.PressBack();
    Await([&] { return player.Sees("Yes, I love it!"); });
    player.Settle();
    player.SaveScreenshot("review_intro");
    player.Tap("Yes, I love it!");
    Await([&] { return player.Sees("Maybe later"); });
    player.Settle();
    player.Tap("Of course!");
    Await([&] { return reviews.launchCount == 1; });
    // Asks again right after the review. The dates that were just stored must suppress the
    // question.
    StoreReviewController::Instance().PromptPreReview(true);
    player.Settle();
    EXPECT_FALSE(player.Sees("Not really")) << "it is too early";

    // Zero puts both dates far in the past, so the waiting time counts as over and the question
    // may appear again.
    PreferenceStore::Instance().SetLastReviewAskDate(0);
    PreferenceStore::Instance().SetLastReviewDate(0);
    StoreReviewController::Instance().PromptPreReview(true);
    Await([&] { return player.CanTap("Not really"); });
    player.Tap("Not really");
    Await([&] { return player.CanTap("Yes, here goes"); });
    player.Tap("Yes, here goes");
    // A player who is not happy is led to a conversation with the help desk.
    Await([] { return HelpDesk::Current().shownPage == HelpDeskPage::Conversation; });
}

} // namespace
} // namespace Pellory

#include "engine/controls/selectable.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "localserver/story/conversations.h"
#include "net/remote_client.h"
#include "runtime/random.h"
#include "runtime/text.h"
#include "tests/client/goods.h"
#include "tests/client/room_fixture.h"
#include "tests/journeys/recording_browser.h"

#include <gmock/gmock.h>

#include <span>

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr int seedCount = 8;
constexpr int roundCount = 4;
constexpr int actionsPerRound = 60;
/// Of several floors.
constexpr RealmCoordinate arcade{29, 32};

/// Buttons of the HUD and the menu, and what is beyond the city's. The first round begins at home, and each other of
/// them at one of these, so that all have their turn.
constexpr const char* places[] = {"Inventory", "City",     "Razezes",  "Minimap", "Research",     "Building",
                                  "Reports",   "Bedrooms", "Errands",  "Store",   "Events",       "Chat",
                                  "Security",  "Story",    "Crew",     "Allies",  "Daily Reward", "Friends",
                                  "Gifts",     "Mail",     "Settings", "Account", "Mini Game",    "Timers"};
static_assert(std::size(places) == seedCount * (roundCount - 1));

/// Why a request fails in a storm. An error in the log that names none of these is one of the game's own.
constexpr const char* effectsOfStorm[] = {"What a storm!", "HTTP Error", "WebSocket", "timed out", "aborted",
                                          "transfer closed", "Empty reply", "connection error", "connection was lost",
                                          "Unable to parse remote response", "answer could not be read", "will retry",
                                          "Please log in again.", "NormalClosure", "Retrying /game/subscribe/",
                                          // An earlier one still waits for its answer.
                                          "already under way", "ItemAlreadyOwned",
                                          // A tap in the middle of a transition.
                                          "loading of another scene already in progress",
                                          // The mini game's editor was given any text.
                                          "not a level", "not a compressed text", "expected a value"};

/// Explained only by the last frames before a restart.
constexpr const char* effectsOfRestart[] = {"does not have a related PrerequisiteDriver", "There is no instance of",
                                            "The scene to unload is not loaded"};

bool ContainsAny(const std::string& error, std::span<const char* const> texts) {
    return std::ranges::any_of(texts, [&](const char* text) { return Contains(error, text); });
}

/// On a bad day for the network, one request in eight.
std::optional<Fault> DrawFault(Random& dice) {
    switch (dice.Range(0, 64)) {
    case 0:
    case 1: return Fault::Refuse("What a storm!");
    case 2: return Fault::Drop();
    case 3:
    case 4:
    case 5: return Fault::DropInBody();
    case 6: return Fault::Garble();
    case 7: return Fault::Delay();
    default: return std::nullopt;
    }
}

/// Somebody who presses anything, often in the middle of a transition. The parameter is the seed.
class RandomPlay : public RoomLaunchTest, public testing::WithParamInterface<int> {
protected:
    RandomPlay() : RoomLaunchTest(false) {}

    void Act() {
        const int roll = dice.Range(0, 100);
        // The settings offer developers a crash, which ends the program.
        if (player.Sees("Leave Game?") || player.Sees("Crash") || roll < 8)
            player.input.PressKey(Key::Escape);
        else if (roll < 18)
            player.input.Fling(AnyPoint(), AnyPoint());
        else if (roll < 20)
            player.input.Scroll(AnyPoint(), dice.Range(-8.f, 8.f));
        else if (roll < 24)
            Interrupt();
        else
            player.input.Tap(roll < 42 ? AnyPoint() : AnyControl());
        PlayInLongFrames(dice.Range(0, 3) * 0.08);
    }

    void SetStorm(bool begins) {
        isStormy = begins;
        // Lost calls wait for the clock before they are sent again.
        patience = isStormy ? 5 : 400;
        if (!isStormy)
            return server.ClearFaults();
        server.Disturb([dice = std::make_shared<Random>(dice.Range(0, INT_MAX))](const LocalServer::Request&) {
            return DrawFault(*dice);
        });
    }

    /// From the home.
    void GoTo(const std::string& place) {
        if (place == "Minimap" || place == "Building")
            GoTo("City");
        if (place == "Building") {
            RealmService::OpenMenuForRealmLocation(arcade.x, arcade.y);
            player.WaitForView("Realm/BuildingPreview");
            player.Tap("Go Inside");
            return Await([] { return Scenes::IsMultiSiteRunning(arcade); });
        }
        Await([&] {
            if (!player.CanTap(place) && CanTapOrMakeWay("Menu")) {
                player.Tap("Menu");
                player.Settle();
            }
            return player.CanTap(place);
        });
        player.Tap(place);
        if (place == "City") {
            Await([] {
                const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
                return Scenes::IsRealmSceneRunning() && camera && !camera->IsAnimating();
            });
        }
    }

    /// The back key closes whatever is open, and the menu then answers a tap.
    void ExpectAWayBack() {
        PlayInLongFrames(4);
        StayInGame();
        // An answer that a storm has lost may block the way for as long as the player waits for it.
        Await([&] {
            if (player.Sees("Leave Game?"))
                return true;
            AnswerWhatInsists();
            player.PressBack();
            return false;
        });
        StayInGame();
        if (player.Sees("Back"))
            player.Tap("Back");
        // Inside a building there is nothing but its own controls.
        if (Scenes::IsMultiSiteSceneRunning()) {
            TapOnceFree("Step Outside");
            Await(&Scenes::IsRealmSceneRunning);
            player.Settle();
        }
        TapOnceFree("Menu");
        player.WaitForView("Hud/MainMenu");
        player.PressBack();
    }

    /// Once nothing is open, no camera is held, and the home is a tap away.
    void ExpectAWayHome() {
        ExpectAWayBack();
        if (const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController()) {
            Await([&] { return !camera->IsAnimating(); });
            EXPECT_FALSE(camera->focusTarget);
        }
        if (!IsInGame())
            TapOnceFree("Home");
        Await([] { return IsInGame() && PelloryApplication::Instance().GetRemoteClient().IsSubscribing(); });
        player.Settle();
        Await([] { return !HomeCamera().IsAnimating(); });
        EXPECT_FALSE(HomeCamera().IsFocused());
    }

    void PauseAndResume() {
        FrameLoop::SetPaused(true);
        clock.AdvanceSeconds(dice.Range(0, 100));
        FrameLoop::SetPaused(false);
        // A login that the storm has held up may have ended the session that followed it.
        Await([&] {
            AnswerWhatInsists();
            return !PelloryApplication::IsRestarting() && !PelloryApplication::Instance().Pausing() && IsAnywhere();
        });
    }

    int CountLogins() { return CountRequests("game/auth/oauth/"); }

    void ExpectOnlyExplainedErrors(bool hasRestarted) {
        for (const std::string& error : log.TakeErrors())
            EXPECT_TRUE(ContainsAny(error, effectsOfStorm) || (hasRestarted && ContainsAny(error, effectsOfRestart)))
                << error;
    }

private:
    using Scenes = SceneTransitionController;

    /// At least one. They are what a test like this spends its time on.
    void PlayInLongFrames(double seconds) {
        do {
            const double step = std::min(seconds, 0.25);
            clock.AdvanceSeconds(step);
            Play(frameSeconds);
            seconds -= step;
        } while (seconds > 0);
    }

    /// Something may still cover it, or come up meanwhile.
    void TapOnceFree(const std::string& label) {
        Await([&] { return CanTapOrMakeWay(label); });
        player.Tap(label);
    }

    /// If it cannot be tapped, closes what a quest or the store may have brought up.
    bool CanTapOrMakeWay(const std::string& label) {
        if (player.CanTap(label))
            return true;
        AnswerWhatInsists();
        player.PressBack();
        StayInGame();
        return false;
    }

    static bool IsAnywhere() {
        return Scenes::GetActiveScene(
                   {Scenes::HomeSceneItemName, Scenes::RealmSceneItemName, Scenes::MultiSiteSceneItemName})
            .has_value();
    }

    /// What the back key does not close: a session that is over, the first screen without a stored login, and a
    /// conversation, which must be heard to its end, whatever is chosen.
    void AnswerWhatInsists() {
        if (player.CanTap("Re-Login"))
            player.Tap("Re-Login");
        else if (!IsAnywhere() && player.CanTap("Play"))
            player.Tap("Play");
        else if (player.Sees("Conversation"))
            player.input.Tap(AnyControl());
    }

    void Interrupt() {
        switch (dice.Range(0, 6)) {
        case 0:
            FrameLoop::SetPaused(true);
            clock.AdvanceSeconds(dice.Range(0, 100));
            return FrameLoop::SetPaused(false);
        case 1: clock.AdvanceSeconds(dice.Range(1, 200)); return server.RunDueEvents();
        case 2: return server.AdvanceClock(TimeSpan::FromSeconds(dice.Range(1, 300)));
        case 3: return server.DropSockets();
        case 4: return server.ReleaseDelayed();
        case 5:
            if (!isStormy)
                PelloryApplication::Restart();
        }
    }

    /// What was still loading when the question was asked has come up beneath it, or a conversation over it.
    void StayInGame() {
        for (int taps = 0; player.Sees("Leave Game?"); ++taps) {
            ASSERT_LT(taps, 200) << Join(player.ShownTexts(), " | ");
            if (player.CanTap("Cancel")) {
                player.Tap("Cancel");
            } else {
                player.input.Tap(AnyControl());
                Play(0.1);
            }
        }
    }

    Vector2 AnyPoint() {
        return {static_cast<float>(dice.Range(0, Screen::Width())),
                static_cast<float>(dice.Range(0, Screen::Height()))};
    }

    Vector2 AnyControl() {
        std::vector<Handle<Selectable>> controls = SceneManager::FindComponents<Selectable>();
        while (!controls.empty()) {
            const auto drawn = controls.begin() + dice.Range(0, static_cast<int>(controls.size()));
            if (InputDriver::CanReach((*drawn)->Node()))
                return InputDriver::PointOf((*drawn)->Node());
            controls.erase(drawn);
        }
        return AnyPoint();
    }

    RecordingBrowser browser;
    bool isStormy = false;
    Random dice{static_cast<uint64_t>(GetParam())};
    ScopedRandom gameDice{static_cast<uint64_t>(GetParam())};
};

TEST_P(RandomPlay, RaisesNoErrorAndNeverLeavesInputBlocked) {
    StartNewGame({.isNewcomer = GetParam() % 2 == 1, .hasDailyQuests = true, .hasOffers = true});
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
        if (round > 0)
            GoTo(place);
        else
            Focus("Living Room");
        const int logins = CountLogins();
        SetStorm(round % 2 == 1);
        for (int action = 0; action < actionsPerRound; ++action)
            Act();
        SetStorm(false);
        server.ReleaseDelayed();
        if (round % 2 == 1) {
            ExpectAWayBack();
            PauseAndResume();
        }
        ExpectAWayHome();
        ExpectOnlyExplainedErrors(CountLogins() > logins);
        // The last pushes may still be on their way, which takes more frames the busier the machine is.
        for (int frame = 0; frame < 600 && !GoodsAtOdds(server).empty(); ++frame)
            Play(frameSeconds);
        EXPECT_THAT(GoodsAtOdds(server), testing::IsEmpty());
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlay, testing::Range(0, seedCount));

} // namespace
} // namespace Pellory

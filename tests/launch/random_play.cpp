#include "tests/launch/random_play.h"

#include "engine/controls/selectable.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "net/remote_client.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <span>

namespace Pellory {
namespace {

using LocalServer::Fault;
using Scenes = SceneTransitionController;

/// The tile of a building with several floors.
constexpr RealmCoordinate arcade{29, 32};

/// Parts of the error messages that are allowed during random play. Most of them come from a network storm, in which
/// random requests fail.
constexpr const char* effectsOfStorm[] = {"What a storm!", "HTTP Error", "WebSocket", "timed out", "aborted",
                                          "transfer closed", "Empty reply", "connection error", "connection was lost",
                                          "Unable to parse remote response", "answer could not be read", "will retry",
                                          "Please log in again.", "NormalClosure", "Retrying /game/subscribe/",
                                          // These errors appear while an earlier call or purchase is still waiting for
                                          // its answer.
                                          "still working on this", "ItemAlreadyOwned",
                                          // This error appears if the app store offers an order again before its
                                          // delivery was confirmed.
                                          "PurchaseMissing",
                                          // This message appears if an order is delivered later.
                                          "You'll get your purchase when the connection is back.",
                                          // This error appears if the player has deleted their account, and the game
                                          // hasn't restarted yet.
                                          "Removing user city",
                                          // This error appears if the player taps something during a transition.
                                          "loading of another scene already in progress",
                                          // These errors appear if the player enters random text in the editor of the
                                          // mini game.
                                          "not a level", "not a compressed text", "expected a value"};

/// Parts of the error messages that can only appear in the last frames before a restart.
constexpr const char* effectsOfRestart[] = {"does not have a related PrerequisiteDriver", "There is no instance of",
                                            "The scene to unload is not loaded"};

bool ContainsAny(const std::string& error, std::span<const char* const> texts) {
    return std::ranges::any_of(texts, [&](const char* text) { return Contains(error, text); });
}

} // namespace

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

void ExpectOnlyExplained(const std::vector<std::string>& errors, bool hasRestarted) {
    for (const std::string& error : errors)
        EXPECT_TRUE(ContainsAny(error, effectsOfStorm) || (hasRestarted && ContainsAny(error, effectsOfRestart)))
            << error;
}

RandomPlay::RandomPlay(int seed)
    : RoomLaunchTest(false), dice(static_cast<uint64_t>(seed)), gameDice(static_cast<uint64_t>(seed)) {}

void RandomPlay::Act() {
    const int roll = dice.Range(0, 100);
    // Closes the settings with the back key as soon as they are open. They contain a button for developers that crashes
    // the game, and a random tap could hit it.
    if (player.Sees("Leave Game?") || player.Sees("Crash") || roll < 8)
        player.input.PressKey(Key::Escape);
    else if (roll < 18)
        player.input.Fling(AnyPoint(), AnyPoint());
    else if (roll < 20)
        player.input.Scroll(AnyPoint(), dice.Range(-8.f, 8.f));
    else if (roll < 24)
        Interrupt();
    else if (Input::IsTyping() && roll < 60)
        Write();
    else
        player.input.Tap(roll < 42 ? AnyPoint() : AnyControl());
    PlayInLongFrames(dice.Range(0, 3) * 0.08);
}

void RandomPlay::SetStorm(bool begins) {
    isStormy = begins;
    // While an answer is missing, the game's clock stands still for up to `patience` frames. In a network storm, this
    // must be short: the answer may be lost, and the client repeats the call only after the clock has moved on.
    patience = isStormy ? 5 : 400;
    if (!isStormy)
        return server.ClearFaults();
    server.Disturb([dice = std::make_shared<Random>(dice.Range(0, INT_MAX))](const LocalServer::Request&) {
        return DrawFault(*dice);
    });
}

void RandomPlay::GoTo(const std::string& place) {
    if (place == "Minimap" || place == "Building")
        GoTo("City");
    if (place == "Building") {
        RealmService::OpenMenuForRealmLocation(arcade.x, arcade.y);
        player.WaitForView("Realm/BuildingPreview");
        // The player may first have to tap through a conversation.
        Await([&] {
            if (!player.CanTap("Go Inside"))
                AnswerWhatInsists();
            return player.CanTap("Go Inside");
        });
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
    if (place != "City")
        return player.Tap(place);
    // Looks for the button only in the tool bar, because the latest chat messages in the HUD may also have a button
    // with this name.
    player.input.Tap(*player.Find("Tool Bar").Find(place));
    Await([] {
        const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
        return Scenes::IsRealmSceneRunning() && camera && !camera->IsAnimating();
    });
}

void RandomPlay::ExpectAWayBack() {
    PlayInLongFrames(4);
    StayInGame();
    // Presses the back key until the game asks whether to leave. If an answer was lost in a network storm, a screen may
    // stay blocked until the client gives up the call.
    Await([&] {
        if (player.Sees("Leave Game?"))
            return true;
        AnswerWhatInsists();
        player.PressBack();
        return false;
    });
    StayInGame();
    // Leaves the building first, because there is no button for the menu inside.
    if (Scenes::IsMultiSiteSceneRunning()) {
        TapOnceFree("Step Outside");
        Await(&Scenes::IsRealmSceneRunning);
        player.Settle();
    }
    TapOnceFree("Menu");
    player.WaitForView("Hud/MainMenu");
    player.PressBack();
}

void RandomPlay::ExpectAWayHome() {
    ExpectAWayBack();
    if (const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController()) {
        Await([&] { return !camera->IsAnimating(); });
        // The camera may still follow a march, but must not stay fixed on anything else.
        EXPECT_TRUE(!camera->focusTarget || camera->IsFollowing());
    }
    if (!IsInGame())
        TapOnceFree("Home");
    Await([] { return IsInGame() && PelloryApplication::Instance().GetRemoteClient().IsSubscribing(); });
    player.Settle();
    Await([] { return !HomeCamera().IsAnimating(); });
    EXPECT_FALSE(HomeCamera().IsFocused());
}

void RandomPlay::PauseAndResume() {
    FrameLoop::SetPaused(true);
    clock.AdvanceSeconds(dice.Range(0, 100));
    FrameLoop::SetPaused(false);
    // Logs in again if necessary. A login that was delayed in a network storm may have ended the current session.
    Await([&] {
        AnswerWhatInsists();
        return !PelloryApplication::IsRestarting() && !PelloryApplication::Instance().Pausing() && IsAnywhere();
    });
}

void RandomPlay::PlayInLongFrames(double seconds) {
    do {
        const double step = std::min(seconds, 0.25);
        clock.AdvanceSeconds(step);
        Play(frameSeconds);
        seconds -= step;
    } while (seconds > 0);
}

void RandomPlay::TapOnceFree(const std::string& label) {
    Await([&] { return CanTapOrMakeWay(label); });
    player.Tap(label);
}

bool RandomPlay::CanTapOrMakeWay(const std::string& label) {
    if (player.CanTap(label))
        return true;
    AnswerWhatInsists();
    player.PressBack();
    StayInGame();
    return false;
}

bool RandomPlay::IsAnywhere() {
    return Scenes::GetActiveScene(
               {Scenes::HomeSceneItemName, Scenes::RealmSceneItemName, Scenes::MultiSiteSceneItemName})
        .has_value();
}

void RandomPlay::AnswerWhatInsists() {
    if (player.CanTap("Re-Login"))
        player.Tap("Re-Login");
    else if (!IsAnywhere() && player.CanTap("Play"))
        player.Tap("Play");
    else if (player.Sees("Conversation"))
        player.input.Tap(AnyControl());
}

void RandomPlay::Interrupt() {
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

void RandomPlay::Write() {
    player.input.Type(Format("w{0}", dice.Range(0, 1000)));
    player.input.PressKey(Key::Enter);
}

void RandomPlay::StayInGame() {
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

Vector2 RandomPlay::AnyPoint() {
    return {static_cast<float>(dice.Range(0, Screen::Width())), static_cast<float>(dice.Range(0, Screen::Height()))};
}

Vector2 RandomPlay::AnyControl() {
    std::vector<Handle<Selectable>> controls = SceneManager::FindComponents<Selectable>();
    while (!controls.empty()) {
        const auto drawn = controls.begin() + dice.Range(0, static_cast<int>(controls.size()));
        if (InputDriver::CanReach((*drawn)->Node()))
            return InputDriver::PointOf((*drawn)->Node());
        controls.erase(drawn);
    }
    return AnyPoint();
}

} // namespace Pellory

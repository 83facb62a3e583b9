#include "tests/client/random_play.h"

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

/// Of several floors.
constexpr RealmCoordinate arcade{29, 32};

/// Why a request fails in a storm. An error in the log that names none of these is one of the game's own.
constexpr const char* effectsOfStorm[] = {"What a storm!", "HTTP Error", "WebSocket", "timed out", "aborted",
                                          "transfer closed", "Empty reply", "connection error", "connection was lost",
                                          "Unable to parse remote response", "answer could not be read", "will retry",
                                          "Please log in again.", "NormalClosure", "Retrying /game/subscribe/",
                                          // An earlier one still waits for its answer.
                                          "still working on this", "ItemAlreadyOwned",
                                          // An order was told of again before its delivery was known.
                                          "PurchaseMissing",
                                          // It was delivered later.
                                          "You'll get your purchase as soon as it can.",
                                          // The player has deleted the game, and waits for the answer.
                                          "Removing user city",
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
    // The settings offer developers a crash, which ends the program.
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
    // Lost calls wait for the clock before they are sent again.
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
        // Somebody may have something to say first.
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
    // The chat's preview may have a button of that name, too.
    player.input.Tap(*player.Find("Tool Bar").Find(place));
    Await([] {
        const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
        return Scenes::IsRealmSceneRunning() && camera && !camera->IsAnimating();
    });
}

void RandomPlay::ExpectAWayBack() {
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

void RandomPlay::ExpectAWayHome() {
    ExpectAWayBack();
    if (const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController()) {
        Await([&] { return !camera->IsAnimating(); });
        // It may go along with a march until the next touch.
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
    // A login that the storm has held up may have ended the session that followed it.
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

#include "engine/controls/selectable.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "localserver/story/conversations.h"
#include "runtime/random.h"
#include "runtime/text.h"
#include "tests/client/room_fixture.h"
#include "tests/journeys/recording_browser.h"

namespace Pellory {
namespace {

constexpr int roundCount = 8;
constexpr int actionsPerRound = 65;
/// Of several floors.
constexpr RealmCoordinate arcade{29, 32};

enum class Place { Home, City, Minimap, Building };

/// Somebody who presses anything, often in the middle of a transition. The parameter is the seed.
class RandomPlay : public RoomLaunchTest, public testing::WithParamInterface<int> {
protected:
    void Act() {
        const int roll = dice.Range(0, 100);
        // The settings offer developers a crash, which ends the program.
        if (player.Sees("Leave Game?") || player.Sees("Crash") || roll < 8)
            player.input.PressKey(Key::Escape);
        else if (roll < 20)
            player.input.Fling(AnyPoint(), AnyPoint());
        else if (roll < 22)
            player.input.Scroll(AnyPoint(), dice.Range(-8.f, 8.f));
        else
            player.input.Tap(roll < 40 ? AnyPoint() : AnyControl());
        Play(dice.Range(0, 3) * 0.08);
    }

    /// From the home.
    void GoTo(Place place) {
        if (place == Place::Home)
            return;
        player.Tap("City");
        Await([] {
            const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
            return Scenes::IsRealmSceneRunning() && camera && !camera->IsAnimating();
        });
        if (place == Place::Minimap)
            player.Tap("Minimap");
        if (place != Place::Building)
            return;
        RealmService::OpenMenuForRealmLocation(arcade.x, arcade.y);
        player.WaitForView("Realm/BuildingPreview");
        player.Tap("Go Inside");
        Await([] { return Scenes::IsMultiSiteRunning(arcade); });
    }

    /// Once nothing is open, no camera is held, and the home is a tap away.
    void ExpectAWayHome() {
        ExpectAWayBack();
        if (const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController()) {
            Await([&] { return !camera->IsAnimating(); });
            EXPECT_FALSE(camera->focusTarget);
        }
        if (!IsInGame())
            player.Tap("Home");
        AwaitGame();
        Await([] { return !HomeCamera().IsAnimating(); });
        EXPECT_FALSE(HomeCamera().IsFocused());
    }

private:
    using Scenes = SceneTransitionController;

    /// The back key closes whatever is open, and the menu then answers a tap.
    void ExpectAWayBack() {
        Play(4);
        StayInGame();
        for (int presses = 0; !player.Sees("Leave Game?"); ++presses) {
            ASSERT_LT(presses, 30) << Join(player.ShownTexts(), " | ");
            // A conversation must be heard to its end.
            if (player.Sees("Conversation"))
                player.input.Tap(AnyControl());
            player.PressBack();
        }
        StayInGame();
        if (player.Sees("Back"))
            player.Tap("Back");
        // Inside a building there is nothing but its own controls.
        if (Scenes::IsMultiSiteSceneRunning()) {
            player.Tap("Step Outside");
            Await(&Scenes::IsRealmSceneRunning);
            player.Settle();
        }
        // A quest may have shown its next stage meanwhile.
        Await([&] {
            if (player.CanTap("Menu"))
                return true;
            player.PressBack();
            StayInGame();
            return false;
        });
        player.Tap("Menu");
        player.WaitForView("Hud/MainMenu");
        player.PressBack();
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
    Random dice{static_cast<uint64_t>(GetParam())};
    ScopedRandom gameDice{static_cast<uint64_t>(GetParam())};
};

TEST_P(RandomPlay, RaisesNoErrorAndNeverLeavesInputBlocked) {
    StartNewGame({.isNewcomer = GetParam() % 2 == 1, .hasDailyQuests = true});
    Focus("Living Room");
    TapSlot("Living Room", "living_room_seat");
    for (int round = 0; round < roundCount && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Halfway, most features have unfolded.
        if (round == roundCount / 2) {
            server.SetLivingRoom(4);
            server.JoinCrew(1);
            server.WithState([](LocalServer::State& state) { LocalServer::OfferConversation({state, 1}, 1); });
            server.ChangePlayer(R"({"resources": {"1": {"amount": 9000}}, "bank_account": {"points": 500}})");
            Play(2);
        }
        if (round >= roundCount / 2)
            GoTo(static_cast<Place>(round - roundCount / 2));
        for (int action = 0; action < actionsPerRound; ++action)
            Act();
        ExpectAWayHome();
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlay, testing::Range(0, 6));

} // namespace
} // namespace Pellory

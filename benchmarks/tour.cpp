#include "benchmarks/tour.h"

#include "benchmarks/running_game.h"
#include "engine/assets/load_pace.h"
#include "engine/camera/camera.h"
#include "engine/scene/scene_manager.h"
#include "engine/window/painter.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/main_room_populator.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "localserver/events/gauntlet.h"
#include "localserver/story/conversations.h"
#include "tests/journeys/journey_driver.h"
#include "ui/views/view_manager.h"

#include <sys/resource.h>

#include <ctime>
#include <iostream>
#include <thread>

namespace {

/// The time spent so far on creating textures and on drawing into render textures. It is subtracted from the time of
/// the frames, because a graphics card would do this work without burdening the main thread.
double renderingMilliseconds = 0;

/// Returns the processor time that the calling thread has used. The time in which the thread waits isn't included, so
/// other programs on a busy machine don't count.
double CpuMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

template <class... Parameters>
auto TimeRendering(auto (*call)(Parameters...), std::type_identity_t<Parameters>... arguments) {
    const double start = CpuMilliseconds();
    const auto result = call(arguments...);
    renderingMilliseconds += CpuMilliseconds() - start;
    return result;
}

} // namespace

// The linker replaces two functions of SDL with these wrappers, which measure how long the functions take.
// `SDL_SetRenderTarget` can take long, because it first draws everything that is still queued for the previous target.
extern "C" {
SDL_Texture* __real_SDL_CreateTexture(SDL_Renderer*, Uint32, int, int, int);
SDL_Texture* __wrap_SDL_CreateTexture(SDL_Renderer* renderer, Uint32 format, int access, int width, int height) {
    return TimeRendering(__real_SDL_CreateTexture, renderer, format, access, width, height);
}
int __real_SDL_SetRenderTarget(SDL_Renderer*, SDL_Texture*);
int __wrap_SDL_SetRenderTarget(SDL_Renderer* renderer, SDL_Texture* texture) {
    return TimeRendering(__real_SDL_SetRenderTarget, renderer, texture);
}
}

namespace Pellory {
namespace {

/// A part of the game that the tour visits, such as a dialog. `act` brings the player there from the previous stop.
struct Stop {
    const char* name;
    std::function<void(JourneyDriver& player, LocalServer::TestServer& server)> act;
};

auto Tap(const char* label) {
    return [=](JourneyDriver& player, auto&) { player.Tap(label); };
}

/// Closes all dialogs that are open in the home, and opens an entry of the menu.
auto Open(const char* entry) {
    return [=](JourneyDriver& player, auto&) {
        ViewManager::Instance().DismissAllNavigableViews();
        player.Advance(1);
        player.Tap("Menu");
        player.Tap(entry);
        player.Advance(1);
    };
}

void GoBack(JourneyDriver& player, LocalServer::TestServer&) {
    player.PressBack();
}

void LookAround(JourneyDriver& player, LocalServer::TestServer&) {
    ViewManager::Instance().DismissAllNavigableViews();
    player.Advance(1);
}

void AwaitHome(JourneyDriver& player, LocalServer::TestServer&) {
    player.WaitFor("Bedrooms");
    player.Advance(3);
}

void ZoomOutAndIn(JourneyDriver& player, LocalServer::TestServer&) {
    for (const float notches : {-1, 1}) {
        for (int i = 0; i < 10; ++i)
            player.input.Scroll({375, 400}, notches);
        player.Settle();
    }
}

/// Drags the home until the floor above becomes visible, and then lets go.
void PeekUpstairs(JourneyDriver& player, LocalServer::TestServer&) {
    player.input.Drag({375, 900}, {375, 800});
    player.Settle();
}

auto FocusRoom(const char* name) {
    return [=](JourneyDriver& player, auto&) {
        const SceneNode& room = *SceneManager::FindComponent<MainRoomPopulator>()->Node().Parent()->Find(name);
        const Camera& camera = *HomeSceneReferences::Instance().homeCamera->cameraComponent;
        player.input.Tap(camera.WorldToScreenPoint(room.Position()).XY());
        player.Advance(1.5);
    };
}

void HearConversation(JourneyDriver& player, LocalServer::TestServer& server) {
    server.WithState([](LocalServer::State& state) { LocalServer::OfferConversation({state, 1}, 1); });
    player.WaitFor("Conversation");
    player.Advance(1);
}

void EndConversation(JourneyDriver& player, LocalServer::TestServer&) {
    while (player.Sees("Conversation"))
        player.Tap("Conversation");
}

void OpenTray(JourneyDriver& player) {
    if (player.CanTap("What's On"))
        player.Tap("What's On");
}

void MeetCrisis(JourneyDriver& player, LocalServer::TestServer& server) {
    constexpr const char* screen = "Events/CrisisQuestTaskStageDialog";
    OpenTray(player);
    // The quest "Crisis" may still be running from the first round of the tour. Otherwise, this starts it.
    if (!player.CanTap("Crisis")) {
        server.ChangePlayer(R"({"story_quests": {"results": {"7": {"last_started_date": null}}}})");
        player.WaitFor("Crisis");
        player.Settle();
    }
    // The crisis screen opens by itself when the crisis starts. In the second round of the tour, a tap must open it.
    if (!player.SeesView(screen))
        player.Tap("Crisis");
    player.WaitForView(screen);
}

/// Makes the quest with the mini game available to the player, and opens the mini game.
void OpenStream(JourneyDriver& player, LocalServer::TestServer& server) {
    server.ChangePlayer(R"({"story_quests": {"results": {"1": {"completed_count": 1},
                                                         "6": {"last_started_date": null}}}})");
    OpenTray(player);
    player.WaitFor("Go Live");
    player.Tap("Go Live");
    player.WaitFor("Go Live!");
}

void Stream(JourneyDriver& player, LocalServer::TestServer&) {
    player.Tap("Go Live!");
    player.Advance(10);
}

void OpenGauntlet(JourneyDriver& player, LocalServer::TestServer& server) {
    server.WithState([](LocalServer::State& state) { LocalServer::BeginGauntlet({state, 1}); });
    OpenTray(player);
    player.WaitFor("Lane Games");
    player.Tap("Lane Games");
}

void OpenMinimap(JourneyDriver& player, LocalServer::TestServer&) {
    player.WaitFor("Minimap");
    player.Advance(3);
    player.Tap("Minimap");
    player.Advance(3);
}

void StepOutside(JourneyDriver& player, LocalServer::TestServer&) {
    player.WaitFor("Step Outside");
    player.Tap("Step Outside");
    player.WaitFor("Minimap");
    player.Advance(3);
}

void PreviewArcade(JourneyDriver& player, LocalServer::TestServer&) {
    constexpr RealmCoordinate arcade{29, 32};
    RealmService::GoToRealmLocation(arcade.x, arcade.y);
    player.Advance(3);
    const Camera& camera = *RealmSceneController::Current()->GetCameraController().cameraComponent;
    player.input.Tap(camera.WorldToScreenPoint(RealmUtility::GetTileCenterPosition(arcade)).XY());
    player.WaitForView("Realm/BuildingPreview");
}

const Stop stops[]{
    {"home", AwaitHome},
    {"zoom", ZoomOutAndIn},
    {"past the roof", PeekUpstairs},
    {"room", FocusRoom("Living Room")},
    {"room upgrade", Tap("Upgrade")},
    {"room upgrade left", GoBack},
    {"room left", GoBack},
    {"bedrooms", Tap("Bedrooms")},
    {"ground floor", Tap("Home")},
    {"conversation", HearConversation},
    {"conversation over", EndConversation},
    {"menu", Tap("Menu")},
    {"inventory", Tap("Inventory")},
    {"inventory, resources", Tap("Resources")},
    {"inventory, razezes", Tap("Razezes")},
    {"inventory, shop", Tap("Shop")},
    {"inventory, home", Tap("Home")},
    {"recycling", Tap("Recycle")},
    {"research", Open("Research")},
    {"research tree", Tap("Home Improvement")},
    {"research dialog", Tap("Study Habits")},
    {"razezes", Open("Razezes")},
    {"razeze", Tap("Mabel")},
    {"security", Open("Security")},
    {"reports", Open("Reports")},
    {"story", Open("Story")},
    {"errands", Open("Errands")},
    {"contests", Open("Contests")},
    {"daily reward", Open("Daily Reward")},
    {"crew", Open("Crew")},
    {"allies", Open("Allies")},
    {"friends", Open("Friends")},
    {"gifts", Open("Gifts")},
    {"mail", Open("Mail")},
    {"settings", Open("Settings")},
    {"account", Open("Account")},
    {"home again", LookAround},
    {"gauntlet", OpenGauntlet},
    {"gauntlet left", LookAround},
    {"crisis", MeetCrisis},
    {"crisis left", LookAround},
    {"mini game", OpenStream},
    {"mini game, live", Stream},
    {"mini game left", LookAround},
    {"leaderboard", Tap("Rank")},
    {"leaderboard left", LookAround},
    {"store", Tap("Store")},
    {"store left", LookAround},
    {"timers", Tap("Timers")},
    {"timers left", LookAround},
    {"profile", Tap("Profile")},
    {"profile left", LookAround},
    {"chat", Tap("Chat")},
    {"chat left", GoBack},
    {"city", Tap("City")},
    {"minimap", OpenMinimap},
    {"city again", GoBack},
    {"building", PreviewArcade},
    {"inside", Tap("Go Inside")},
    {"outside", StepOutside},
    {"home from the city", Tap("Home")},
};

double PeakMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

/// A window of only one pixel, so that SDL needs hardly any time to fill it.
struct TinyWindow {
    TinyWindow() {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        window = Own(SDL_CreateWindow("Tour", 0, 0, 1, 1, 0));
        painter.emplace(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE));
    }

    SdlOwned<SDL_Window> window;
    std::optional<Painter> painter;
};

class Tourist {
public:
    explicit Tourist(bool isPainted) {
        if (isPainted)
            window.emplace();
        LoadPace::limit = TimeSpan::FromMilliseconds(3);
        // Runs the first frames before anything is measured, because the painter of the new window has no textures yet.
        Play(1);
    }

    void Visit(const Stop& stop) {
        worstFrame = 0;
        stop.act(player, game.Server());
        const bool isHome = ViewManager::Instance().GetViewCountInLayer("dialog") == 0;
        std::cout << worstFrame << ' ' << drawCalls << ' ' << PeakMegabytes() << (isHome ? " home " : " screen ")
                  << stop.name << std::endl;
    }

private:
    void Play(double seconds) {
        if (!window)
            return game.Play(seconds);
        for (; seconds > 1e-6; seconds -= RunningGame::frameSeconds) {
            std::this_thread::sleep_until(nextFrame);
            nextFrame =
                std::chrono::steady_clock::now() + std::chrono::duration_cast<std::chrono::nanoseconds>(
                                                       std::chrono::duration<double>(RunningGame::frameSeconds));
            const double start = CpuMilliseconds() - renderingMilliseconds;
            game.RunFrame();
            window->painter->PaintWithAvailableTextures();
            worstFrame = std::max(worstFrame, CpuMilliseconds() - renderingMilliseconds - start);
            SDL_RenderPresent(window->painter->Renderer());
            window->painter->CreateTexturePageAhead();
            drawCalls = window->painter->DrawCallCount();
        }
    }

    RunningGame game{LocalServer::Beginning{.livingRoom = 4, .crew = 1}};
    std::optional<TinyWindow> window;
    JourneyDriver player{[this](double seconds) { Play(seconds); }};
    std::chrono::steady_clock::time_point nextFrame;
    double worstFrame = 0;
    int drawCalls = 0;
};

} // namespace

void RunTour(int rounds, bool isPainted) {
    Tourist tourist(isPainted);
    for (; rounds > 0; --rounds) {
        for (const Stop& stop : stops)
            tourist.Visit(stop);
    }
}

} // namespace Pellory

/*
 * Switches the realm scene to the minimap and measures a continuous drag across it. The setup
 * waits for the scene controller, then for the scene and the change of mode to settle.
 */
#include "benchmarks/running_game.h"
#include "engine/input/input.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "localserver/home/rooms.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Measures frames in which a finger drags the minimap back and forth. The minimap has markers for 20 bookmarks.
void MinimapFrame(benchmark::State& state) {
    RunningGame game([](const LocalServer::Player& player) {
        LocalServer::SetRoomLevel(player, 1, 2);
        for (int id = 1; id <= 20; ++id) {
            // The bookmarks form a diagonal, from (21, 49) for id 1 to (40, 30) for id 20.
            player.Rows("bookmarks")[std::to_string(id)] =
                DictionaryRef{{"bookmark_id", id}, {"x", 20 + id}, {"y", 50 - id}, {"name", "Café"}};
        }
    });
    SceneTransitionController::Instance().TransitionToRealm();
    while (!RealmSceneController::Current())
        game.Play(0.1);
    game.Play(3);
    RealmSceneController::Current()->SetRealmDisplayMode(RealmDisplayMode::MINIMAP, true);
    game.Play(5);

    const Vector2 start{375, 600};
    Input::FeedPress(start);
    float turn = 0;
    for (auto _ : state) {
        // The finger swings 120 units to either side, and one full swing takes about 126 frames.
        Input::FeedMove(start + Vector2{120 * std::sin(turn += 0.05f), 0});
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
    }
    // The drag must not have changed the mode, or other frames would have been measured.
    if (RealmSceneController::Current()->DisplayMode() != RealmDisplayMode::MINIMAP)
        state.SkipWithError("The minimap was left");
}

BENCHMARK(MinimapFrame)->Name("Realm/Minimap")->Iterations(3600)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory

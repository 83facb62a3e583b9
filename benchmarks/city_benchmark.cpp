/*
 * Drives the realm scene with generated sites and marches. CityGame enters the scene and hands
 * each "world_state" to the response hooks, and the fill methods then play three seconds, so that
 * the new objects have been taken in before measuring begins. Frame drags the view across a
 * crowded city, while the two push benchmarks send the same march again and again, with or without
 * the march overlay.
 */
#include "app/base_application.h"
#include "benchmarks/running_game.h"
#include "engine/input/input.h"
#include "game/common/pellory_view_constants.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_store.h"
#include "localserver/home/rooms.h"
#include "net/remote_client.h"
#include "runtime/random.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

// Measures how long frames and pushes take in the city, with far more marches than a player usually sees.

namespace Pellory {
namespace {

constexpr int marchesInView = 20;

// Adds the members that sites and marches have in common. The owner is derived from the id: object
// 10'001 belongs to user 10'003.
DictionaryRef MakeObject(int type, int id, DictionaryRef members) {
    members.Set("object_type", type);
    members.Set("object_id", id);
    members.Set("owner_user_id", 2 + id);
    members.Set("row_version", 1);
    return members;
}

/// Creates a march that is still on its way when the benchmark ends.
DictionaryRef MakeMarch(int id, RealmCoordinate from, RealmCoordinate to) {
    // This is more than 27 hours. The speed below is derived from it, so that the march covers its
    // distance in exactly this time: a distance of 20 gives a speed of 0.0002.
    constexpr int seconds = 100'000;
    const int now = static_cast<int>(TimeSyncStore::Instance().CurrentServerTimestamp());
    const float distance = Vector2::Distance(from.GetQuadTreePosition(), to.GetQuadTreePosition());
    return MakeObject(220, id,
                      {{"description", "Coffee Cart,,,,,,102,,6,"},
                       {"source_x", from.x},
                       {"source_y", from.y},
                       {"destination_x", to.x},
                       {"destination_y", to.y},
                       {"source_site_object_type", 102},
                       {"source_site_object_id", id},
                       {"destination_site_object_type", 102},
                       {"destination_site_object_id", 1'000'000 + id},
                       {"departure_time", now},
                       {"source_time", now},
                       {"destination_time", now + seconds},
                       {"arrival_time", now + seconds},
                       {"speed", distance / seconds}});
}

class CityGame : public RunningGame {
public:
    // The scene change takes several frames, so the constructor plays until the realm scene runs,
    // and then three more seconds. The player's own site must be in the store by then, because its
    // coordinate is read without a check.
    CityGame() : RunningGame([](const LocalServer::Player& player) { LocalServer::SetRoomLevel(player, 1, 2); }) {
        SceneTransitionController::Instance().TransitionToRealm();
        while (!SceneTransitionController::IsRealmSceneRunning())
            Play(frameSeconds);
        Play(3);
        home = RealmStore::Instance().UserCitySite()->Coordinate();
    }

    // Triggers the hooks without running a frame. The callers do that themselves, so they decide
    // how much time passes.
    void Receive(const DictionaryRef& worldState) {
        BaseApplication::Instance().GetRemoteClient().TriggerResponseHooks(DictionaryRef{{"world_state", worldState}});
    }

    /// Adds objects to the city. Half of them are jobs, and the other half are marches.
    void Fill(int objectCount) {
        // The fixed seed produces the same city in each run, which keeps the results comparable.
        Random random(1);
        const auto anywhere = [&] { return RealmCoordinate{random.Range(0, 64), random.Range(0, 64)}; };
        const DictionaryRef sites, marches;
        for (int id = 1; id <= objectCount / 2; ++id) {
            // Plots lie three units apart, at 20, 23, 26 and so on. There are at most 100 of them,
            // so with 1,000 sites many share a plot.
            const RealmCoordinate plot{20 + random.Range(0, 9) * 3, 20 + random.Range(0, 9) * 3};
            sites.Set(std::to_string(id), MakeObject(102, 10'000 + id, {{"x", plot.x}, {"y", plot.y}, {"level", 1}}));
            // A site and a march may have the same id, because their object types, 102 and 220,
            // differ.
            marches.Set(std::to_string(id), MakeMarch(10'000 + id, anywhere(), anywhere()));
        }
        Receive({{"sites", sites}, {"marches", marches}});
        Play(3);
    }

    /// Adds marches. The first `marchesInView` of them are in view. The others are at the far end of the city.
    void FillWithMarches(int count) {
        const DictionaryRef marches;
        for (int id = 1; id <= count; ++id) {
            // With 150 marches, the ids 1 to 20 start at the player's home and the other 130 stay
            // near the corner at (1, 1).
            const bool isInView = id <= marchesInView;
            marches.Set(std::to_string(id), isInView ? MakeMarch(10'000 + id, home, {home.x + 20, home.y})
                                                     : MakeMarch(10'000 + id, {1, 1}, {id % 20, 1}));
        }
        Receive({{"marches", marches}});
        Play(3);
    }

    RealmCoordinate home;
};

void Frame(benchmark::State& state) {
    CityGame game;
    game.Fill(static_cast<int>(state.range()));
    const Vector2 start{375, 700};
    // The press is not released, so each later move continues the same drag.
    Input::FeedPress(start);
    float turn = 0;
    for (auto _ : state) {
        // Braces evaluate from left to right, so the cosine already uses the increased turn. The
        // two factors differ, so the finger doesn't retrace one simple loop. The first move goes
        // to about 10 units right of the start and 300 units along the other axis.
        Input::FeedMove(start + Vector2{200 * std::sin(turn += 0.05f), 300 * std::cos(turn * 0.7f)});
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
    }
}

void PushMarches(benchmark::State& state, CityGame& game) {
    // The id is 10'021, which FillWithMarches gave to its first march out of view. The push
    // therefore concerns a march that was sent before, provided that more than 20 were filled in.
    const DictionaryRef push{{"marches", DictionaryRef{{"1", MakeMarch(10'000 + marchesInView + 1, {1, 1}, {2, 2})}}}};
    for (auto _ : state) {
        game.Receive(push);
        game.RunFrame();
    }
    // This is a lower bound, so additional marches in the store don't count as a failure.
    if (RealmStore::Instance().marches.Count() < state.range())
        state.SkipWithError("The store does not hold every march");
}

void LivePush(benchmark::State& state) {
    CityGame game;
    game.FillWithMarches(static_cast<int>(state.range()));
    PushMarches(state, game);
}

void MarchListPush(benchmark::State& state) {
    CityGame game;
    game.FillWithMarches(static_cast<int>(state.range()));
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewMarchOverlay);
    // Lets the overlay open before measuring, so that only the pushes are timed.
    game.Play(3);
    PushMarches(state, game);
}

BENCHMARK(Frame)->Name("Realm/Frame")->Arg(2000)->Iterations(3600)->Unit(benchmark::kMicrosecond);
// Both arguments have the same 20 marches in view, so a difference between the results comes from
// the marches that are out of view.
BENCHMARK(LivePush)->Name("Realm/LivePush")->Arg(150)->Arg(15000)->Iterations(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(MarchListPush)->Name("MarchList/Push")->Arg(2000)->Iterations(2000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory

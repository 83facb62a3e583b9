/*
 * Adds a crowded level to the streamer game, opens that level in a dialog and starts it through
 * its callback. Frames are measured only after the expected number of items has been found in the
 * scene.
 */
#include "benchmarks/running_game.h"
#include "engine/assets/assets.h"
#include "game/minigame/model/streamer_settings.h"
#include "game/minigame/ui/streamer/collectable_item.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Creates a level with this number of items. They stay in play for longer than the benchmark runs.
Ref<Streamer::Level> BusyLevel(int itemCount) {
    // A range with equal ends fixes its value, so each item gets the same target and a duration of
    // 10'000. The offsets and start positions have real ranges and may differ between the items.
    const Ref<Streamer::ScheduledItem> schedule = New<Streamer::ScheduledItem>();
    schedule->type = Streamer::ItemType::JOY;
    schedule->horizontalLoopDuration = 3;
    schedule->horizontalOffsetRange = {5, 20};
    schedule->horizontalStartPositionRange = {5, 80};
    schedule->verticalTargetRange = {100, 100};
    schedule->durationRange = {10'000, 10'000};
    schedule->totalItems = itemCount;
    const Ref<Streamer::Level> level = New<Streamer::Level>();
    // The level lasts as long as its items, so neither should run out during the measurement.
    level->durationInSeconds = 10'000;
    level->targetPoints = 1;
    level->scheduledItems.push_back(schedule);
    return level;
}

/// Measures a frame of the mini game, with its chat, its hero and many items.
void Frame(benchmark::State& state) {
    RunningGame game;
    const Ref<StreamerSettings> settings = Assets::Get<StreamerSettings>("Minigame/Streamer");
    settings->Initialize();
    settings->AddLevel(BusyLevel(static_cast<int>(state.range())));
    ViewManager& views = ViewManager::Instance();
    // The new level was added last, so its index is the count minus one, however many levels there
    // already are.
    const ViewHash hash = views.PresentView("Minigame/StreamerGame", "dialog", {settings->LevelsCount() - 1});
    Handle<StreamerPopulator> stream;
    views.PerformAction(hash,
                        [&](const Handle<ViewController>& view) { stream = view->GetComponent<StreamerPopulator>(); });
    game.Play(2);
    // The stream is used without a check, so the action must have run during the two seconds
    // before.
    stream->GetCallback("on_go_live")({});
    game.Play(4);
    // Counted before the loop, because a level without its items would give a result that is far
    // too good.
    if (static_cast<int64_t>(stream->Node().GetComponentsInChildren<StreamerCollectableItem>().size()) != state.range())
        return state.SkipWithError("The items are not in play");
    for (auto _ : state)
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
}

BENCHMARK(Frame)->Name("MiniGame/Frame")->Arg(100)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory

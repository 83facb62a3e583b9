/*
 * Opens the recycle dialog repeatedly for a player who owns many pieces of furniture, and runs
 * frames until the first cell of its grid is active. Checking and closing the dialog happen while
 * the timer is paused.
 */
#include "benchmarks/running_game.h"
#include "game/inventory/ui/choose_recycle_view_populator.h"
#include "localserver/equipment/furniture.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

constexpr int firstKind = 1001;
constexpr int kindCount = 8;

/// Measures the time from presenting a list of furniture until its first rows are arranged. The argument is the number
/// of pieces.
void OpenRecycleList(benchmark::State& state) {
    RunningGame game([&](const LocalServer::Player& player) {
        // The kinds repeat after eight pieces: piece 7 is of kind 1008, and piece 8 is of kind
        // 1001 again.
        for (int piece = 0; piece < state.range(); ++piece)
            LocalServer::AddFurniture(player, firstKind + piece % kindCount);
    });
    ViewManager& views = ViewManager::Instance();
    Handle<EnhancedGridWidget> grid;
    const auto findGrid = [&](const Handle<ViewController>& view) {
        grid = view->GetComponentInChildren<EnhancedGridWidget>();
    };
    for (auto _ : state) {
        const ViewHash view = views.PresentView({"Inventory/ChooseRecycleDialog", "sub_dialog"},
                                                ChooseRecycleViewPopulator::BuildArgs("land"));
        views.PerformAction(view, findGrid);
        // The grid is tested first, because the handle is empty until the action has found the
        // widget.
        while (!grid || !grid->Scroller().ActiveCell(0))
            game.RunFrame();

        state.PauseTiming();
        // A cell can hold several pieces, so this is only a lower bound: 200 pieces need at least
        // 66 cells.
        if (grid->Scroller().CellCount() < state.range() / 3)
            state.SkipWithError("The list was not filled");
        views.DismissView(view);
        // Gives the dialog time to close before the next iteration presents it again.
        game.Play(1);
        state.ResumeTiming();
    }
}

BENCHMARK(OpenRecycleList)
    ->Name("Furniture/RecycleList")
    ->Arg(200)
    ->Arg(2000)

    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory

/*
 * Builds a small leaderboard in code and scrolls through it. The populator publishes its rows in
 * the widget data, the grid reads them under the key "rows", and the text in each row reads its
 * own "name". Each measured step moves the scroller, runs a frame and composes the picture.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_mask.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/composer.h"
#include "engine/text/text.h"
#include "ui/ui_registration.h"
#include "ui/widgets/collections/enhanced_grid_row.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"
#include "ui/widgets/display/text_widget.h"
#include "ui/widgets/generic_widget_populator.h"

#include <benchmark/benchmark.h>

namespace Nuvo {
namespace {

struct LeaderboardPopulator : GenericWidgetPopulator {
    void Fill(int count) {
        const ListRef rows;
        // Starting at 100'000 gives each number six digits for both arguments, so the texts have a
        // similar length whatever the row count.
        for (int rank = 0; rank < count; ++rank)
            rows.Add(DictionaryRef{{"data_identifier", rank}, {"name", Format("Governor {0}", 100'000 + rank)}});
        widgetData["rows"] = rows;
        SetDirty();
    }
};

Handle<SceneNode> ShowLeaderboard() {
    // The tree is assembled as a template, with its keys and modes set, and only then added to the
    // scene.
    const Ref<SceneNode> root = SceneNode::CreateTemplate("Leaderboard");
    root->AddComponent<Canvas>();
    root->AddComponent<RectMask>();
    root->AddComponent<LeaderboardPopulator>();
    // This key must match the one that Fill writes.
    root->AddComponent<EnhancedGridWidget>()->collectionDataKey = "rows";

    const Handle<SceneNode> row = SceneNode::Create("Row", root);
    row->AddComponent<EnhancedGridRow>()->operatingMode = GridRowMode::SIMPLE;
    row->AddComponent<Image>();
    const Handle<SceneNode> name = SceneNode::Create("Name", row);
    name->AddComponent<Text>()->SetWraps(false);
    // This key must match the member that Fill puts into each row.
    name->AddComponent<PlainTextWidget>()->textDataKey = "name";
    return AddToScene(root, nullptr);
}

/// Measures a frame in which a grid scrolls by 40 units, without rasterising it. The argument is the number of rows.
void Scroll(benchmark::State& state) {
    // The types are registered before the template is built and added to the scene.
    RegisterUiTypes(TypeRegistry::Instance());
    const Handle<SceneNode> root = ShowLeaderboard();
    root->GetComponent<LeaderboardPopulator>()->Fill(static_cast<int>(state.range()));
    // Fill only marks the data as dirty, so a frame has to run before the cells can be counted.
    FrameLoop::RunFrame();
    RecyclingScroller& scroller = root->GetComponent<EnhancedGridWidget>()->Scroller();
    if (scroller.CellCount() != state.range())
        state.SkipWithError("The grid was not filled");
    for (auto _ : state) {
        // The remainder wraps the position round at the end: with a scroll size of 1,000, position
        // 980 is followed by 20. The benchmark can therefore run for any number of iterations.
        scroller.SetScrollPosition(std::fmod(scroller.ScrollPosition() + 40, scroller.ScrollSize()));
        FrameLoop::RunFrame();
        // Keeps the compiler from dropping the composition, whose result is not used otherwise.
        benchmark::DoNotOptimize(Composer::Compose().size());
    }
    root->DestroyImmediately();
}

BENCHMARK(Scroll)->Name("Grid/Scroll")->Arg(200)->Arg(20'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Nuvo

/*
 * Measures the cost of a frame while a list scrolls, for a short and a long list. Governors is the
 * source that tells the scroller the number of rows, their heights and their cells. Each iteration
 * moves the list, runs a frame and composes what would be drawn.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_mask.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/frame/frame_loop.h"
#include "engine/render/composer.h"
#include "engine/text/text.h"

#include <benchmark/benchmark.h>

namespace Engine {
namespace {

struct Governors : Object, IScrollerSource {
    explicit Governors(int count) : count(count) {
        row->AddComponent<ScrollerCell>();
        row->AddComponent<Image>();
        SceneNode::Create("Name", row)->AddComponent<Text>()->SetWraps(false);
    }

    int GetNumberOfCells(RecyclingScroller&) override { return count; }
    // The heights differ, so a row's position isn't a simple multiple of its index. Rows 0 to 3
    // have the heights 80, 50, 50 and 80.
    float GetCellViewSize(RecyclingScroller&, int index) override { return index % 3 == 0 ? 80 : 50; }
    Handle<ScrollerCell> GetCellView(RecyclingScroller& scroller, int index) override {
        const Handle<ScrollerCell> cell = scroller.TakeCell(*row->GetComponent<ScrollerCell>());
        // Starting at 100,000 gives all names six digits, whatever the row.
        cell->GetComponentInChildren<Text>()->SetText("Governor " + std::to_string(100'000 + index));
        return cell;
    }

    int count;
    Ref<SceneNode> row = SceneNode::CreateTemplate("Row");
};

/// Measures a frame in which a list scrolls by 40 units, without rasterising it. The argument is the number of rows.
void Scroll(benchmark::State& state) {
    const Handle<SceneNode> root = SceneNode::Create("List");
    root->AddComponent<Canvas>();
    root->AddComponent<RectMask>();
    const Handle<RecyclingScroller> scroller = root->AddComponent<RecyclingScroller>();
    const Ref<Governors> governors = New<Governors>(static_cast<int>(state.range()));
    scroller->SetSource(governors);
    scroller->Reload(0.5f);
    for (auto _ : state) {
        // Wraps around to the start. With a scroll size of 1000, the position 980 is followed by
        // 20.
        scroller->SetScrollPosition(std::fmod(scroller->ScrollPosition() + 40, scroller->ScrollSize()));
        FrameLoop::RunFrame();
        benchmark::DoNotOptimize(Composer::Compose().size());
    }
    root->DestroyImmediately();
}

BENCHMARK(Scroll)->Name("Scroller/Frame")->Arg(200)->Arg(20'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Engine

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_mask.h"
#include "engine/frame/frame_loop.h"
#include "engine/layout/content_size_fitter.h"
#include "engine/layout/layout_element.h"
#include "engine/layout/linear_layout_group.h"
#include "engine/render/composer.h"
#include "engine/text/text.h"

#include <benchmark/benchmark.h>

namespace Engine {
namespace {

constexpr int rowCount = 200;
/// The padding above and below each row. With this value, 23 rows are visible at once.
constexpr float rowPadding = 12;

Handle<Text> AddText(SceneNode& row, std::string content) {
    const Handle<Text> text = SceneNode::Create("Text", &row)->AddComponent<Text>();
    text->SetText(std::move(content));
    return text;
}

/// A list that is clipped by a mask. Each row contains three texts, and the layout determines the size of everything.
struct MaskedList {
    MaskedList() {
        root->AddComponent<Canvas>();
        root->AddComponent<CanvasScaler>();
        root->AddComponent<RectMask>();
        const Handle<RectTransform> list = RectTransform::Create("List", root);
        list->SetAnchors(AnchorPreset::StretchTop);
        list->Node().AddComponent<VerticalLayoutGroup>();
        list->Node().AddComponent<ContentSizeFitter>()->SetVerticalFit(SizeFit::Preferred);
        for (int i = 0; i < rowCount; ++i)
            AddRow(*SceneNode::Create("Row", &list->Node()), i);
    }
    ~MaskedList() { root->DestroyImmediately(); }

    void AddRow(SceneNode& row, int index) {
        row.AddComponent<Image>();
        row.AddComponent<HorizontalLayoutGroup>()->SetPadding({16, 16, rowPadding, rowPadding});
        AddText(row, "Governor " + std::to_string(index))->Node().AddComponent<LayoutElement>()->SetFlexibleWidth(1);
        AddText(row, "Level " + std::to_string(index % 40));
        scores.push_back(AddText(row, std::to_string(1'000'000 - index * 4'321)));
    }

    Handle<SceneNode> root = SceneNode::Create("Canvas");
    std::vector<Handle<Text>> scores;
};

/// Runs a frame without rasterising it. Returns the number of triangles that would be drawn.
size_t RunFrame() {
    FrameLoop::RunFrame();
    return Composer::Compose().back().Vertices().size() / 3;
}

/// Measures how long it takes to create the list and to run its first frame. After the first iteration, the atlas
/// already contains all glyphs.
void Build(benchmark::State& state) {
    for (auto _ : state) {
        std::optional<MaskedList> list(std::in_place);
        state.counters["triangles"] = static_cast<double>(RunFrame());
        state.PauseTiming();
        list.reset();
        state.ResumeTiming();
    }
}

template <class Change>
void MeasureFrames(benchmark::State& state, Change change) {
    const MaskedList list;
    size_t triangles = RunFrame();
    int frame = 0;
    for (auto _ : state) {
        change(list, ++frame);
        triangles = RunFrame();
    }
    state.counters["triangles"] = static_cast<double>(triangles);
}

void Idle(benchmark::State& state) {
    MeasureFrames(state, [](const MaskedList&, int) {});
}

void OneText(benchmark::State& state) {
    MeasureFrames(state,
                  [](const MaskedList& list, int frame) { list.scores[10]->SetText(std::to_string(frame * 37)); });
}

BENCHMARK(Build)->Name("Canvas/Build")->Unit(benchmark::kMicrosecond);
BENCHMARK(Idle)->Name("Canvas/Idle")->Unit(benchmark::kMicrosecond);
BENCHMARK(OneText)->Name("Canvas/OneText")->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Engine

#include "engine/controls/recycling_scroller.h"

#include "engine/canvas/canvas.h"
#include "engine/controls/scroll_view.h"
#include "engine/data/instantiate.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/console.h"
#include "runtime/fields.h"

namespace Engine {
namespace {

/// Measuring rows may bring others into view. What is left after this many rounds waits a frame.
constexpr int maxRefreshRounds = 8;
constexpr float sizeTolerance = 0.01f;

} // namespace

void RecyclingScroller::Reload(float normalizedPosition, bool reuseSizes) {
    Canvas::ForceUpdate();
    if (!reuseSizes)
        measuredSizes.Clear();
    ReadSource();
    SetNormalizedScrollPosition(normalizedPosition);
}

Handle<ScrollerCell> RecyclingScroller::TakeCell(const ScrollerCell& cellTemplate) {
    std::vector<Handle<ScrollerCell>>& spares = spareCells[cellTemplate.cellIdentifier];
    Handle<ScrollerCell> cell;
    for (; !cell && !spares.empty(); spares.pop_back())
        cell = spares.back();
    if (!cell)
        cell = Instantiate(cellTemplate, &View().Content()->Node());
    cell->Node().SetActive(true);
    return cell;
}

int RecyclingScroller::FirstVisibleIndex() const {
    return offsets.IndexAt(ScrollPosition() - LeadingPadding());
}

Handle<ScrollerCell> RecyclingScroller::ActiveCell(int index) const {
    const auto found = activeCells.find(index);
    return found == activeCells.end() ? nullptr : found->second;
}

void RecyclingScroller::SetPadding(RectOffset value) {
    padding = value;
    ResizeContent();
    Refresh();
}

ScrollView& RecyclingScroller::View() const {
    // Found on first use, since a source on a node above may reload before this is created.
    if (!view) {
        view = Node().GetOrAddComponent<ScrollView>();
        view->horizontal = Axis() == 0;
        view->vertical = Axis() == 1;
        if (!view->Content())
            view->SetContent(RectTransform::Create("Content", &Node()));
    }
    return *view;
}

RectTransform& RecyclingScroller::Underlay() {
    if (!underlay) {
        underlay = RectTransform::Create("Underlay", &View().Content()->Node());
        underlay->SetAnchors(AnchorPreset::Stretch);
        underlay->Node().SetAsFirstSibling();
    }
    return *underlay;
}

void RecyclingScroller::OnCreate() {
    ResizeContent();
    View().onValueChanged.Add({this, [this](Vector2 normalized) {
                                   Refresh();
                                   onScrolled.Invoke(normalized, ScrollPosition());
                               }});
    View().onGrab.Add({this, [this] {
                           grabbedAt = ScrollPosition();
                           StopJump().RunOnce();
                       }});
    View().onLetGo.Add({this, &RecyclingScroller::SettleOnPage});
}

void RecyclingScroller::OnLateUpdate() {
    if (fullScreenCells && CellCount() > 0 && pageSize != ViewSize()) {
        const float share = NormalizedScrollPosition();
        ReadSource();
        SetNormalizedScrollPosition(share);
    }
    Refresh();
}

float RecyclingScroller::ViewSize() const {
    return View().Viewport().Size()[Axis()];
}

float RecyclingScroller::LeadingPadding() const {
    return reverse ? padding.Along(Axis()) - padding.Leading(Axis()) : padding.Leading(Axis());
}

float RecyclingScroller::LeadingEdge() const {
    return (Axis() == 1) != reverse ? 1 : 0;
}

void RecyclingScroller::AnchorAtLeadingEdge(RectTransform& rect) const {
    Vector2 min = Vector2::Zero();
    Vector2 max = Vector2::One();
    Vector2 pivot{0.5f, 0.5f};
    min[Axis()] = max[Axis()] = pivot[Axis()] = LeadingEdge();
    rect.SetAnchors(min, max);
    rect.SetPivot(pivot);
}

void RecyclingScroller::ReadSource() {
    ++revision;
    RecycleOutside(0, -1);
    const int count = source ? std::max(source->GetNumberOfCells(*this), 0) : 0;
    std::vector<float> sizes;
    std::vector<std::optional<std::string>> newKeys;
    Dictionary<std::string, float> stillMeasured;
    for (int index = 0; index < count; ++index) {
        const std::optional<std::string>& key = newKeys.emplace_back(source->GetCellDataKey(*this, index));
        const float measured = dynamicSizing && key ? measuredSizes.Get(*key) : 0;
        sizes.push_back(measured > 0 ? measured : std::fmax(source->GetCellViewSize(*this, index), 0.0f));
        if (measured > 0)
            stillMeasured.Set(*key, measured);
    }
    offsets = CellOffsets(std::move(sizes), spacing);
    keys = std::move(newKeys);
    measuredSizes = std::move(stillMeasured);
    pageSize = ViewSize();
    ResizeContent();
}

void RecyclingScroller::ResizeContent() {
    RectTransform& content = *View().Content();
    AnchorAtLeadingEdge(content);
    Vector2 sizeDelta;
    sizeDelta[Axis()] = offsets.Total() + padding.Along(Axis());
    content.SetSizeDelta(sizeDelta);
    for (const auto& [index, cell] : activeCells) {
        if (cell)
            Place(index, *cell);
    }
}

void RecyclingScroller::Refresh() {
    if (!IsActiveAndEnabled() || !source || std::exchange(isRefreshing, true))
        return;
    bool isSettled = false;
    for (int round = 0; !isSettled && round < maxRefreshRounds; ++round) {
        const uint32_t startedAt = revision;
        const int first = std::max(FirstVisibleIndex(), 0);
        const int last = offsets.IndexAt(ScrollPosition() - LeadingPadding() + ViewSize() - 1);
        RecycleOutside(first, last);
        const int steadyIndex = activeCells.empty() ? first : activeCells.begin()->first;
        for (int index = first; index <= last && revision == startedAt; ++index) {
            if (!activeCells.contains(index))
                Bind(index);
        }
        isSettled = revision == startedAt && !(dynamicSizing && MeasureCells(steadyIndex));
    }
    isRefreshing = false;
}

/// Returns whether a size changed. The row at `steadyIndex` stays where it is on the screen.
bool RecyclingScroller::MeasureCells(int steadyIndex) {
    bool hasChanged = false;
    float shift = 0;
    for (const auto& [index, cell] : activeCells) {
        const float size = cell ? LayoutRebuilder::CachedSizesOf(cell->GetRectTransform(), Axis()).preferred : 0;
        if (size <= 0 || std::abs(size - CellSize(index)) < sizeTolerance)
            continue;
        shift += index < steadyIndex ? size - CellSize(index) : 0;
        offsets.Resize(index, size);
        if (keys[index])
            measuredSizes.Set(*keys[index], size);
        hasChanged = true;
    }
    if (hasChanged) {
        ResizeContent();
        MoveTo(ScrollPosition() + shift);
    }
    return hasChanged;
}

void RecyclingScroller::Bind(int index) {
    const uint32_t startedAt = revision;
    Handle<ScrollerCell> cell;
    RunLogged(this, [&] { cell = source->GetCellView(*this, index); });
    // A row that failed is entered too, or it would be asked for again in every frame.
    activeCells[index] = cell;
    if (revision != startedAt) {
        RecycleOutside(0, -1);
    } else if (cell) {
        Place(index, *cell);
        if (dynamicSizing)
            LayoutRebuilder::ForceRebuild(cell->GetRectTransform());
    }
}

void RecyclingScroller::Place(int index, const ScrollerCell& cell) const {
    Vector2 sizeDelta{-padding.Horizontal(), -padding.Vertical()};
    Vector2 position = Vector2{padding.left - padding.right, padding.bottom - padding.top} / 2;
    sizeDelta[Axis()] = CellSize(index);
    position[Axis()] = (LeadingPadding() + CellPosition(index)) * (1 - 2 * LeadingEdge());

    RectTransform& rect = cell.GetRectTransform();
    AnchorAtLeadingEdge(rect);
    rect.SetSizeDelta(sizeDelta);
    rect.SetAnchoredPosition(position);
}

void RecyclingScroller::RecycleOutside(int first, int last) {
    // From the end, so that after a reload each row gets the object it had, and a press on it survives.
    while (!activeCells.empty()) {
        auto entry = std::prev(activeCells.end());
        if (entry->first <= last)
            entry = activeCells.begin();
        if (entry->first >= first && entry->first <= last)
            return;
        if (const Ref<ScrollerCell> cell = activeCells.extract(entry).mapped().Lock()) {
            spareCells[cell->cellIdentifier].emplace_back(cell);
            if (source)
                RunLogged(this, [&] { source->OnCellViewWillRecycle(*cell); });
            cell->Node().SetActive(false);
        }
    }
}

void RecyclingScroller::Describe(Fields<RecyclingScroller>& fields) {
    fields.Add("direction", &RecyclingScroller::direction)
        .Add("spacing", &RecyclingScroller::spacing)
        .Add("padding", &RecyclingScroller::padding)
        .Add("fullScreenCells", &RecyclingScroller::fullScreenCells)
        .Add("reverse", &RecyclingScroller::reverse)
        .Add("dynamicSizing", &RecyclingScroller::dynamicSizing)
        .Add("onScrolled", &RecyclingScroller::onScrolled);
}

} // namespace Engine

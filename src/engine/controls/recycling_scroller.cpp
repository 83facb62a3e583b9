#include "engine/controls/recycling_scroller.h"

#include "engine/assets/load_pace.h"
#include "engine/canvas/canvas.h"
#include "engine/controls/scroll_view.h"
#include "engine/data/instantiate.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

/// The greatest number of rounds in one `Refresh`. With `dynamicSizing`, each round measures the rows in view, which
/// can bring further rows into view.
constexpr int maxRefreshRounds = 8;
constexpr float sizeTolerance = 0.01f;

/// Returns the key under which the measured size of a row is remembered.
std::string SizeKey(const std::optional<std::string>& dataKey, int index) {
    return dataKey ? *dataKey : "row " + std::to_string(index);
}

} // namespace

void RecyclingScroller::Reload(float normalizedPosition, bool reuseSizes) {
    Canvas::UpdateLayouts();
    if (!reuseSizes)
        measuredSizes.Clear();
    ReadRows();
    SetNormalizedScrollPosition(normalizedPosition);
}

void RecyclingScroller::ReloadInPlace(const ScrollPlace& place) {
    Canvas::UpdateLayouts();
    // The list may be pulled past its end at this moment. Its new position is moved by the same distance.
    const float pulledDistance = ScrollPosition() - RestingPosition();
    ReadRows();
    if (!place.index) {
        MoveTo(Clamp01(place.normalizedPosition) * ScrollSize() + pulledDistance);
        return Refresh();
    }
    // The first round measures the rows at the new position, which can move them. The second round corrects the
    // position.
    for (int round = 0; round < (dynamicSizing ? 2 : 1); ++round) {
        MoveTo(PositionFor(*place.index, {.cellOffset = place.cellOffset}) + pulledDistance);
        Refresh();
    }
}

Handle<ScrollerCell> RecyclingScroller::TakeCell(const ScrollerCell& cellTemplate) {
    // If possible, a row that was in view before the reload keeps its cell.
    if (oldCellOfRow && oldCellOfRow->cellIdentifier == cellTemplate.cellIdentifier)
        return std::exchange(oldCellOfRow, nullptr);
    std::vector<Handle<ScrollerCell>>& spares = spareCells[cellTemplate.cellIdentifier];
    Handle<ScrollerCell> cell;
    // Skips spare cells that were destroyed.
    while (!cell && !spares.empty()) {
        cell = spares.back();
        spares.pop_back();
    }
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
    // The view is created here and not in `OnCreate`, because the code that fills the list may need it before
    // `OnCreate` runs.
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
                           positionAtGrab = ScrollPosition();
                           // When the player begins to scroll, all rows in view must appear at once.
                           isSpreadingFirstRows = false;
                           Completion<> onInterruptedJumpComplete = StopJump();
                           onInterruptedJumpComplete.RunOnce();
                       }});
    View().onLetGo.Add({this, &RecyclingScroller::SettleOnPage});
}

void RecyclingScroller::OnLateUpdate() {
    if (fullScreenCells && CellCount() > 0 && viewSizeAtReload != ViewSize()) {
        const float scrolledShare = NormalizedScrollPosition();
        ReadRows();
        SetNormalizedScrollPosition(scrolledShare);
    }
    Refresh();
}

float RecyclingScroller::ViewSize() const {
    return View().Viewport().Size()[Axis()];
}

float RecyclingScroller::LeadingPadding() const {
    return reverse ? padding.Along(Axis()) - padding.Leading(Axis()) : padding.Leading(Axis());
}

float RecyclingScroller::LeadingAnchor() const {
    return (Axis() == 1) != reverse ? 1 : 0;
}

void RecyclingScroller::AnchorAtLeadingEdge(RectTransform& rect) const {
    Vector2 min = Vector2::Zero();
    Vector2 max = Vector2::One();
    Vector2 pivot{0.5f, 0.5f};
    min[Axis()] = max[Axis()] = pivot[Axis()] = LeadingAnchor();
    rect.SetAnchors(min, max);
    rect.SetPivot(pivot);
}

void RecyclingScroller::ReadRows() {
    ++revision; // Lets `Refresh` and `Bind` notice that the list was reloaded.
    SetCellsAside();
    const int count = source ? std::max(source->GetNumberOfCells(*this), 0) : 0;
    std::vector<float> sizes;
    std::vector<std::optional<std::string>> newKeys;
    Dictionary<std::string, float> stillMeasured;
    for (int index = 0; index < count; ++index) {
        const std::optional<std::string>& key = newKeys.emplace_back(source->GetCellDataKey(*this, index));
        const float measured = dynamicSizing ? measuredSizes.Get(SizeKey(key, index)) : 0;
        sizes.push_back(measured > 0 ? measured : std::fmax(source->GetCellViewSize(*this, index), 0.0f));
        if (measured > 0)
            stillMeasured.Set(SizeKey(key, index), measured);
    }
    offsets = CellOffsets(std::move(sizes), spacing);
    keys = std::move(newKeys);
    measuredSizes = std::move(stillMeasured);
    viewSizeAtReload = ViewSize();
    // If cells were set aside, the list isn't filled gradually. With `dynamicSizing`, all rows in view must be measured
    // at once.
    const bool wasEmpty = cellsSetAside.empty();
    isSpreadingFirstRows = wasEmpty && !dynamicSizing;
    ResizeContent();
}

/// Keeps the cells that are shown, because their rows may stay in view after the reload. These cells remain active, so
/// that a press, an edit or an animation in them continues. If the list can't be refreshed now, makes them spare cells
/// instead.
void RecyclingScroller::SetCellsAside() {
    if (IsActiveAndEnabled() && source && !isRefreshing) {
        for (const auto& [index, cell] : std::exchange(activeCells, {}))
            cellsSetAside.push_back({index, keys[index], cell});
        return;
    }
    RecycleAll();
    // These cells are still reserved for rows that a refresh hasn't filled yet.
    for (const auto& [index, cell] : std::exchange(oldCellsByNewIndex, {}))
        MakeSpare(cell);
}

void RecyclingScroller::AssignOldCellsToRows(int first, int last) {
    // Returns the new index of a row that is still in view. Rows are found by their keys, and a row without a key is
    // expected at its old index.
    const auto findRow = [&](const OldCell& oldCell) -> std::optional<int> {
        for (int index = first; index <= last; ++index) {
            if (keys[index] == oldCell.key && (oldCell.key || index == oldCell.index))
                return index;
        }
        return std::nullopt;
    };
    std::vector<Handle<ScrollerCell>> cellsOutOfView;
    for (const OldCell& oldCell : std::exchange(cellsSetAside, {})) {
        const std::optional<int> index = findRow(oldCell);
        const bool isAssigned = index && oldCellsByNewIndex.try_emplace(*index, oldCell.cell).second;
        if (!isAssigned)
            cellsOutOfView.push_back(oldCell.cell);
    }
    // Puts the cells away in reverse order. `TakeCell` takes the last spare cell first, so the cells are then taken in
    // their old order.
    while (!cellsOutOfView.empty()) {
        MakeSpare(cellsOutOfView.back());
        cellsOutOfView.pop_back();
    }
}

void RecyclingScroller::ResizeContent() {
    RectTransform& content = *View().Content();
    AnchorAtLeadingEdge(content);
    // Across the scrolling direction, the anchors stretch the content, so its size delta is 0 there.
    Vector2 sizeDelta;
    sizeDelta[Axis()] = offsets.TotalLength() + padding.Along(Axis());
    content.SetSizeDelta(sizeDelta);
    for (const auto& [index, cell] : activeCells) {
        if (cell)
            Place(index, *cell);
    }
}

void RecyclingScroller::Refresh() {
    if (!IsActiveAndEnabled() || !source || isRefreshing)
        return;
    isRefreshing = true;
    bool isSettled = false;
    for (int round = 0; !isSettled && round < maxRefreshRounds; ++round) {
        const uint32_t revisionAtStart = revision;
        const int first = std::max(FirstVisibleIndex(), 0);
        const float lastVisiblePoint = ScrollPosition() - LeadingPadding() + ViewSize() - 1;
        const int last = offsets.IndexAt(lastVisiblePoint);
        AssignOldCellsToRows(first, last);
        RecycleOutside(first, last);
        // The player may already see the active cells. They must not jump when new rows before them are measured.
        const int indexToKeepInPlace = activeCells.empty() ? first : activeCells.begin()->first;
        // If the source reloads the list meanwhile, the next round begins again. `TryBind` returns false if the loading
        // time of this frame is used up. A later frame then continues.
        bool hasAllCells = true;
        for (int index = first; index <= last && revision == revisionAtStart && hasAllCells; ++index)
            hasAllCells = activeCells.contains(index) || TryBind(index);
        const bool haveFirstRowsAppeared = hasAllCells && !activeCells.empty();
        if (haveFirstRowsAppeared)
            isSpreadingFirstRows = false;
        const bool wasReloaded = revision != revisionAtStart;
        const bool haveSizesChanged = !wasReloaded && dynamicSizing && MeasureCells(indexToKeepInPlace);
        isSettled = !wasReloaded && !haveSizesChanged;
    }
    isRefreshing = false;
}

/// Measures the rows in view, and updates their sizes. Keeps the row at `indexToKeepInPlace` where it is on the screen.
/// Returns whether a size has changed.
bool RecyclingScroller::MeasureCells(int indexToKeepInPlace) {
    bool hasChanged = false;
    float shift = 0;
    for (const auto& [index, cell] : activeCells) {
        const float size = cell ? LayoutRebuilder::CachedSizesOf(cell->GetRectTransform(), Axis()).preferred : 0;
        if (size <= 0 || std::abs(size - CellSize(index)) < sizeTolerance)
            continue;
        shift += index < indexToKeepInPlace ? size - CellSize(index) : 0;
        offsets.SetSize(index, size);
        // At the next reload, `ReadRows` can find the size by this key.
        measuredSizes.Set(SizeKey(keys[index], index), size);
        hasChanged = true;
    }
    if (hasChanged) {
        ResizeContent();
        MoveTo(ScrollPosition() + shift);
    }
    return hasChanged;
}

/// Fills a cell for the row. Returns false if this has to wait for a later frame, which can only happen while the first
/// rows of the list appear.
bool RecyclingScroller::TryBind(int index) {
    if (isSpreadingFirstRows)
        return LoadPace::TryRun([&] { Bind(index); });
    Bind(index);
    return true;
}

void RecyclingScroller::Bind(int index) {
    const uint32_t revisionAtStart = revision;
    // `TakeCell` can return the cell that showed this row before a reload.
    if (const auto entry = oldCellsByNewIndex.extract(index))
        oldCellOfRow = entry.mapped();
    Handle<ScrollerCell> cell;
    RunAndLogErrors(this, [&] { cell = source->GetCellView(*this, index); });
    MakeSpare(std::exchange(oldCellOfRow, nullptr));
    // Adds null for the row if the source has failed to return a cell. Otherwise, the source would be asked for the row
    // again in each frame.
    activeCells[index] = cell;
    const bool wasReloaded = revision != revisionAtStart;
    if (wasReloaded) {
        RecycleAll();
    } else if (cell) {
        Place(index, *cell);
        if (dynamicSizing)
            LayoutRebuilder::ForceRebuild(cell->GetRectTransform());
    }
}

void RecyclingScroller::Place(int index, const ScrollerCell& cell) const {
    // Across the list, the cell fills the content except for the padding.
    Vector2 sizeDelta{-padding.Horizontal(), -padding.Vertical()};
    Vector2 position = Vector2{padding.left - padding.right, padding.bottom - padding.top} / 2;
    sizeDelta[Axis()] = CellSize(index);
    // If the list begins at the top or at the right, it goes in the negative direction.
    const float direction = LeadingAnchor() == 0 ? 1 : -1;
    position[Axis()] = (LeadingPadding() + CellPosition(index)) * direction;

    RectTransform& rect = cell.GetRectTransform();
    AnchorAtLeadingEdge(rect);
    rect.SetSizeDelta(sizeDelta);
    rect.SetAnchoredPosition(position);
}

void RecyclingScroller::RecycleOutside(int firstIndex, int lastIndex) {
    // `MakeSpare` can run code that changes `activeCells`, so each round looks at its ends again. If the last cell
    // isn't behind the range, only the first ones can be outside.
    while (!activeCells.empty()) {
        auto entry = std::prev(activeCells.end());
        if (entry->first <= lastIndex)
            entry = activeCells.begin();
        const int index = entry->first;
        if (index >= firstIndex && index <= lastIndex)
            return;
        MakeSpare(activeCells.extract(entry).mapped());
    }
}

void RecyclingScroller::MakeSpare(const Handle<ScrollerCell>& handle) {
    const Ref<ScrollerCell> cell = handle.Lock();
    if (!cell)
        return;
    // Deactivating the cell can end an edit in it. This must happen while the cell still belongs to its row.
    cell->Node().SetActive(false);
    if (source)
        RunAndLogErrors(this, [&] { source->OnCellViewWillRecycle(*cell); });
    spareCells[cell->cellIdentifier].emplace_back(cell);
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

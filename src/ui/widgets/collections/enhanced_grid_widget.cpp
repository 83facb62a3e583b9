#include "ui/widgets/collections/enhanced_grid_widget.h"

#include "engine/data/instantiate.h"
#include "engine/layout/layout_element.h"
#include "foundation/pools/object_pool.h"
#include "runtime/fields.h"
#include "ui/widgets/collections/enhanced_grid_row.h"
#include "ui/widgets/collections/grid_widget_event_type.h"

#include <algorithm>

namespace Nuvo {

void EnhancedGridWidget::Setup(const ListRef& arguments) {
    if (cellPoolOrTemplate && !cellPool) {
        // A pool without a parent node is only a template.
        const bool isInView = cellPoolOrTemplate->Node().Parent() != nullptr;
        cellPool = isInView ? Handle<ObjectPool>(cellPoolOrTemplate) : Instantiate(*cellPoolOrTemplate, &Node());
    }
    for (const Ref<EnhancedGridRow>& prefab : rowPrefabs) {
        rowPrefabsByIdentifier.Set(prefab->cellIdentifier, prefab);
        for (const std::string& identifier : prefab->alsoFor)
            rowPrefabsByIdentifier.Set(identifier, prefab);
    }
    rowPrefabsByIdentifier.Set(defaultRowPrefab->cellIdentifier, defaultRowPrefab);
    scroller->SetSource(this);
    scroller->reverse = reverseScrollerMode;
    scroller->dynamicSizing = useDynamicCellSizing;
    // This must come last, because it immediately shows the entries if the data already exists.
    CollectionWidget::Setup(arguments);
}

void EnhancedGridWidget::UpdateFromCollection() {
    CallReloadMethod(onBeforeReloadMethodKey);
    if (!resetScrollPositionOnReload)
        SaveScrollPosition();
    CollectionWidget::UpdateFromCollection();
    GroupIntoRows();
    if (resetScrollPositionOnReload)
        scroller->Reload();
    else
        scroller->ReloadInPlace(SavedPlace());
    CallReloadMethod(onAfterReloadMethodKey);
}

int EnhancedGridWidget::GetCellIndexAtDataIndex(int dataIndex) const {
    if (dataIndex < 0 || dataIndex >= ssize(dataIndexToRowIndex))
        throw ArgumentOutOfRangeError(Format("Index {0} is outside the grid's entries", dataIndex));
    return dataIndexToRowIndex[dataIndex];
}

void EnhancedGridWidget::JumpToDataIndex(int dataIndex, ScrollJump jump) {
    scroller->JumpTo(GetCellIndexAtDataIndex(dataIndex), std::move(jump));
}

Handle<EnhancedGridCellWidget> EnhancedGridWidget::GetCellViewAtDataIndex(int dataIndex) const {
    const int rowIndex = GetCellIndexAtDataIndex(dataIndex);
    const int slot = dataIndex - rows[rowIndex].firstDataIndex;
    return scroller->ActiveCell(rowIndex).As<EnhancedGridRow>()->rowCellViews.at(slot);
}

std::optional<std::string> EnhancedGridWidget::GetSubCellIdentifier(int dataIndex) const {
    return dataList.Get(dataIndex).Get(subCellIdentifierKey).TryAs<std::string>();
}

int EnhancedGridWidget::GetNumberOfCells(RecyclingScroller&) {
    return static_cast<int>(rows.size());
}

// For the scroller, each row of the grid is one cell.
float EnhancedGridWidget::GetCellViewSize(RecyclingScroller&, int rowIndex) {
    const EnhancedGridRow& prefab = *rows.at(rowIndex).prefab;
    const int axis = scroller->Direction() == ScrollDirection::Horizontal ? 0 : 1;
    const Handle<LayoutElement> element = prefab.GetComponent<LayoutElement>();
    // Without a `LayoutElement`, the row has the size of its template or of another rectangle, even if the
    // scroller has full-screen cells.
    if (!element) {
        const RectTransform& sizeSource = prefab.sizedLike ? *prefab.sizedLike : prefab.GetRectTransform();
        return sizeSource.SizeDelta()[axis];
    }
    if (scroller->HasFullScreenCells())
        return GetComponent<RectTransform>()->Size()[axis];
    return axis == 0 ? element->MinWidth() : element->MinHeight();
}

Handle<ScrollerCell> EnhancedGridWidget::GetCellView(RecyclingScroller&, int rowIndex) {
    const auto [prefab, firstDataIndex, endDataIndex] = rows.at(rowIndex);
    const Handle<ScrollerCell> cell = scroller->TakeCell(*prefab);
    if (const Handle<EnhancedGridRow> row = cell.As<EnhancedGridRow>()) {
        row->Node().SetName(Format("Cell {0} to {1}", firstDataIndex, endDataIndex - 1));
        // Logs an error instead of throwing it, because the scroller must receive the row in any case. Otherwise the
        // row would never be removed.
        RunAndLogErrors(row.Get(), [&] { row->SetData(*this, firstDataIndex, endDataIndex); });
    } else {
        Console::LogError(Format("EnhancedGridWidget: Cell was not created for cell {0} prefab {1}", rowIndex,
                                 prefab->cellIdentifier),
                          this);
    }
    return cell;
}

std::optional<std::string> EnhancedGridWidget::GetCellDataKey(RecyclingScroller&, int rowIndex) {
    // By this key, the scroller recognises a row of the grid after a reload.
    const Row& row = rows.at(rowIndex);
    const std::string first = GetDataIdentifierAtDataIndex(row.firstDataIndex);
    const std::string last = GetDataIdentifierAtDataIndex(row.endDataIndex - 1);
    if (first.empty() || last.empty())
        return std::nullopt;
    return row.endDataIndex - row.firstDataIndex == 1 ? first : first + "-" + last;
}

void EnhancedGridWidget::OnCellViewWillRecycle(ScrollerCell& cell) {
    if (auto* row = dynamic_cast<EnhancedGridRow*>(&cell))
        row->PrepareForRecycle();
}

void EnhancedGridWidget::Describe(Fields<EnhancedGridWidget>& fields) {
    fields.Inherit<CollectionWidget>()
        .Add("scroller", &EnhancedGridWidget::scroller)
        .Add("defaultRow", &EnhancedGridWidget::defaultRowPrefab)
        .Add("rows", &EnhancedGridWidget::rowPrefabs)
        .Add("pool", &EnhancedGridWidget::cellPoolOrTemplate)
        .Add("reverse", &EnhancedGridWidget::reverseScrollerMode)
        .Add("dynamicSizing", &EnhancedGridWidget::useDynamicCellSizing)
        .Add("resetScrollPositionOnReload", &EnhancedGridWidget::resetScrollPositionOnReload)
        .Add("cellIdentifierKey", &EnhancedGridWidget::cellIdentifierKey)
        .Add("subCellIdentifierKey", &EnhancedGridWidget::subCellIdentifierKey)
        .Add("dataIdentifierKey", &EnhancedGridWidget::dataIdentifierKey)
        .Add("beforeReloadCall", &EnhancedGridWidget::onBeforeReloadMethodKey)
        .Add("afterReloadCall", &EnhancedGridWidget::onAfterReloadMethodKey);
}

void EnhancedGridWidget::Wire(EnhancedGridWidget& grid) {
    if (!grid.scroller)
        grid.scroller = grid.Node().GetOrAddComponent<RecyclingScroller>();
    if (!grid.cellPoolOrTemplate) {
        const std::vector<Handle<ObjectPool>> pools = ComponentsOfChildren<ObjectPool>(grid.Node());
        if (!pools.empty())
            grid.cellPoolOrTemplate = pools.back();
    }
    std::vector<Ref<EnhancedGridRow>>& prefabs = grid.rowPrefabs;
    if (prefabs.empty())
        std::ranges::copy(ComponentsOfChildren<EnhancedGridRow>(grid.Node()), std::back_inserter(prefabs));
    if (!grid.defaultRowPrefab && !prefabs.empty())
        grid.defaultRowPrefab = prefabs.front();

    // Prepares a template from which the grid creates its rows. If the template is a node of the view itself, it is
    // hidden, so that only its copies are visible.
    const auto prepareTemplate = [](const Ref<EnhancedGridRow>& prefab) {
        EnhancedGridRow::Wire(*prefab);
        if (prefab->Node().Parent())
            prefab->Node().SetActive(false);
    };
    std::ranges::for_each(prefabs, prepareTemplate);
    // The XML can name a default template that isn't in the list.
    prepareTemplate(grid.defaultRowPrefab);
}

void EnhancedGridWidget::OnEnable() {
    // `POST` means that the grid receives the new data first. So the populator can add an entry and scroll to it.
    const auto listen = [this](WidgetEventType type, void (EnhancedGridWidget::*handler)(const ListRef&)) {
        eventListeners.push_back(
            New<WidgetEventListener>(WidgetEventExecutionType::POST, type, ViewCallback{this, handler}));
        widgetModel->AddWidgetEventListener(eventListeners.back());
    };
    listen(GridWidgetEventType::SCROLL_TO_TOP, &EnhancedGridWidget::ScrollToTop);
    listen(GridWidgetEventType::SCROLL_TO_INDEX, &EnhancedGridWidget::ScrollToIndex);
}

void EnhancedGridWidget::OnDisable() {
    for (const Ref<WidgetEventListener>& listener : std::exchange(eventListeners, {})) {
        if (widgetModel)
            widgetModel->RemoveWidgetEventListener(listener);
    }
}

void EnhancedGridWidget::CallReloadMethod(const std::string& methodKey) {
    if (!methodKey.empty() && widgetModel->GetPopulator())
        CallMethod(methodKey, /*argsKey=*/{}, {this});
}

void EnhancedGridWidget::GroupIntoRows() {
    rows.clear();
    dataIndexToRowIndex.clear();
    for (int index = 0; index < dataList.Count(); ++index) {
        const EnhancedGridRow& prefab = RowPrefabFor(dataList[index]);
        const bool fitsIntoLastRow =
            !rows.empty() && rows.back().prefab == &prefab && index - rows.back().firstDataIndex < prefab.Capacity();
        const bool mustStartRow = dataList[index].Get("starts_row").AsOr(false);
        if (!fitsIntoLastRow || mustStartRow)
            rows.push_back({.prefab = &prefab, .firstDataIndex = index, .endDataIndex = index});
        ++rows.back().endDataIndex;
        dataIndexToRowIndex.push_back(static_cast<int>(rows.size()) - 1);
    }
}

const EnhancedGridRow& EnhancedGridWidget::RowPrefabFor(const Value& entry) const {
    if (const Value& identifier = entry.Get(cellIdentifierKey); identifier.IsText()) {
        if (const Ref<EnhancedGridRow>* prefab = rowPrefabsByIdentifier.Find(identifier.AsText()))
            return **prefab;
        Console::LogError("There is no row prefab with cell identifier " + identifier.AsText(), this);
    }
    return *defaultRowPrefab;
}

std::string EnhancedGridWidget::GetDataIdentifierAtDataIndex(int dataIndex) const {
    return dataList.Get(dataIndex).Get(dataIdentifierKey).ToString();
}

void EnhancedGridWidget::SaveScrollPosition() {
    if (scroller->CellCount() == 0)
        return;
    const float positionWithoutOverscroll = scroller->RestingPosition();
    // Saves no position for a list that begins at the bottom, such as a chat, while it shows its newest entry. So it
    // still shows the newest entry after the update.
    if (reverseScrollerMode && positionWithoutOverscroll <= 0) {
        savedPosition = {};
        return;
    }
    const int firstVisibleRow = scroller->FirstVisibleIndex();
    const float rowSize = scroller->CellSize(firstVisibleRow);
    // `SavedPlace` looks for the entry with this identifier. If there is none, the list scrolls to
    // `normalizedScrollPosition`. The identifier comes from the key of the first visible row, because `dataList` may
    // already contain the new entries, while `rows` still describes the old ones. If the row has several entries, its
    // key is "first-last".
    const std::optional<std::string>& key = scroller->CellDataKey(firstVisibleRow);
    savedPosition.dataIdentifier = key ? std::optional(key->substr(0, key->find('-'))) : std::nullopt;
    savedPosition.dataIndex = rows.at(firstVisibleRow).firstDataIndex;
    savedPosition.cellOffset =
        rowSize > 0 ? (positionWithoutOverscroll - scroller->CellPosition(firstVisibleRow)) / rowSize : 0;
    savedPosition.normalizedScrollPosition = scroller->NormalizedScrollPosition();
}

ScrollPlace EnhancedGridWidget::SavedPlace() const {
    ScrollPlace place{.cellOffset = savedPosition.cellOffset,
                      .normalizedPosition = savedPosition.normalizedScrollPosition};
    if (savedPosition.dataIdentifier.value_or("").empty())
        return place;
    // Finds the entry with this identifier that is nearest to the old index. A list may contain an identifier twice.
    // For example, a ranking may repeat the player's own row at the top.
    int shortestDistance = std::numeric_limits<int>::max();
    for (int index = 0; index < ssize(dataIndexToRowIndex); ++index) {
        const int distance = std::abs(index - savedPosition.dataIndex);
        if (distance < shortestDistance && GetDataIdentifierAtDataIndex(index) == savedPosition.dataIdentifier) {
            shortestDistance = distance;
            place.index = dataIndexToRowIndex[index];
        }
    }
    return place;
}

void EnhancedGridWidget::ScrollToTop(const ListRef&) {
    scroller->JumpTo(0);
}

void EnhancedGridWidget::ScrollToIndex(const ListRef& arguments) {
    JumpToDataIndex(arguments[0].As<int>(), {.useSpacing = true});
}

} // namespace Nuvo

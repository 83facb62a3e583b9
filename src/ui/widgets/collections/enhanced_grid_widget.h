#pragma once

#include "engine/controls/recycling_scroller.h"
#include "ui/widgets/collections/collection_widget.h"

namespace Nuvo {

class EnhancedGridCellWidget;
class EnhancedGridRow;
class ObjectPool;

/// Shows a list of any length. Its scroller creates only as many rows as are visible, and reuses them.
///
/// Each entry can name a row template, and otherwise uses the default template. Consecutive entries with the same
/// template share a row until it is full. An entry with "starts_row" always begins a new row. If the XML lists no
/// templates, the child nodes are the templates.
///
/// In the functions below, a data index is the index of an entry, and a cell index is the index of a row.
class EnhancedGridWidget : public CollectionWidget, public IScrollerSource {
public:
    void Setup(const ListRef& arguments = {}) override;
    void UpdateFromCollection() override;

    /// This and the next two functions throw `ArgumentOutOfRangeError` if there is no entry with this index.
    int GetCellIndexAtDataIndex(int dataIndex) const;
    void JumpToDataIndex(int dataIndex, ScrollJump jump = {});
    /// Returns the cell that shows an entry. Throws if the entry's row does not exist at the moment because it is not
    /// visible, or if the row has no cells.
    Handle<EnhancedGridCellWidget> GetCellViewAtDataIndex(int dataIndex) const;

    RecyclingScroller& Scroller() const { return *scroller; }
    Handle<ObjectPool> SubCellObjectPool() const { return cellPool; }
    /// Returns the type of pooled cell that an entry needs, or null if the entry does not name one.
    std::optional<std::string> GetSubCellIdentifier(int dataIndex) const;

    int GetNumberOfCells(RecyclingScroller&) override;
    float GetCellViewSize(RecyclingScroller&, int rowIndex) override;
    Handle<ScrollerCell> GetCellView(RecyclingScroller&, int rowIndex) override;
    std::optional<std::string> GetCellDataKey(RecyclingScroller&, int rowIndex) override;
    void OnCellViewWillRecycle(ScrollerCell& cell) override;

    static void Describe(Fields<EnhancedGridWidget>& fields);
    static void Wire(EnhancedGridWidget& grid);

    bool reverseScrollerMode = false;
    bool useDynamicCellSizing = false;
    /// Whether the grid scrolls to its start whenever the list is updated. If false, it stays where the player has
    /// scrolled to.
    bool resetScrollPositionOnReload = false;
    /// This and the next two members are keys in the data of an entry. Under these keys, an entry can name the template
    /// of its row, the template of its cell, and itself.
    std::string cellIdentifierKey = "cell_identifier";
    std::string subCellIdentifierKey = "sub_cell_identifier";
    std::string dataIdentifierKey = "data_identifier";
    /// The names of the populator's callbacks that run before and after each update of the list. Their argument is this
    /// widget.
    std::string onBeforeReloadMethodKey;
    std::string onAfterReloadMethodKey;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// One row, with the entries from `firstDataIndex` up to, but without, `endDataIndex`.
    struct Row {
        const EnhancedGridRow* prefab;
        int firstDataIndex;
        int endDataIndex;
    };

    struct SavedPosition {
        std::optional<std::string> dataIdentifier;
        int dataIndex = 0;
        float cellOffset = 0;
        float normalizedScrollPosition = 0;
    };

    void CallReloadMethod(const std::string& methodKey);
    void GroupIntoRows();
    const EnhancedGridRow& RowPrefabFor(const Value& entry) const;
    std::string GetDataIdentifierAtDataIndex(int dataIndex) const;
    void SaveScrollPosition();
    /// Returns the place to which the grid must scroll after an update, so that the player still sees the same entry.
    /// If this entry is gone, the place is as far down the list as before, relative to the list's length.
    ScrollPlace SavedPlace() const;
    void ScrollToTop(const ListRef& arguments);
    void ScrollToIndex(const ListRef& arguments);

    Handle<RecyclingScroller> scroller;
    Ref<EnhancedGridRow> defaultRowPrefab;
    std::vector<Ref<EnhancedGridRow>> rowPrefabs;
    /// The pool from the XML. If it isn't a part of the view, it is the template of `cellPool`.
    Ref<ObjectPool> cellPoolOrTemplate;

    Handle<ObjectPool> cellPool;
    Dictionary<std::string, Ref<EnhancedGridRow>> rowPrefabsByIdentifier;
    std::vector<Row> rows;
    std::vector<int> dataIndexToRowIndex;
    SavedPosition savedPosition;
    std::vector<Ref<WidgetEventListener>> eventListeners;
};

} // namespace Nuvo

#pragma once

#include "engine/controls/recycling_scroller.h"
#include "ui/widgets/collections/collection_widget.h"

namespace Nuvo {

class EnhancedGridCellWidget;
class EnhancedGridRow;
class ObjectPool;

/// Shows a list of any length in the recycling scroller of its node. Each entry names its row
/// template, and neighbours with the same one share rows, unless one says that it starts a new row. Unless data lists
/// the templates, they are its children, of which the first is the default.
///
/// A data index counts entries, a cell index rows.
class EnhancedGridWidget : public CollectionWidget, public IScrollerSource {
public:
    void Setup(const ValueList& arguments = {}) override;
    void UpdateFromCollection() override;

    /// These throw `ArgumentOutOfRangeError` outside the entries.
    int GetCellIndexAtDataIndex(int dataIndex) const;
    void JumpToDataIndex(int dataIndex, ScrollJump jump = {});
    /// Throws unless its row is in view and has cells.
    Handle<EnhancedGridCellWidget> GetCellViewAtDataIndex(int dataIndex) const;

    RecyclingScroller& Scroller() const { return *scroller; }
    Handle<ObjectPool> SubCellObjectPool() const { return usedPool; }
    /// The type of pooled cell that an entry asks for.
    std::optional<std::string> GetSubCellIdentifier(int dataIndex) const;

    int GetNumberOfCells(RecyclingScroller&) override;
    float GetCellViewSize(RecyclingScroller&, int cellIndex) override;
    Handle<ScrollerCell> GetCellView(RecyclingScroller&, int cellIndex) override;
    std::optional<std::string> GetCellDataKey(RecyclingScroller&, int cellIndex) override;
    void OnCellViewWillRecycle(ScrollerCell& cell) override;

    static void Describe(Fields<EnhancedGridWidget>& fields);
    static void Wire(EnhancedGridWidget& grid);

    bool reverseScrollerMode = false;
    bool useDynamicCellSizing = false;
    /// Without it, a reload keeps the first entry in view where it is, by its data identifier. A reversed grid that
    /// shows its first entry goes on showing that.
    bool resetScrollPositionOnReload = false;
    std::string cellIdentifierKey = "cell_identifier";
    std::string subCellIdentifierKey = "sub_cell_identifier";
    std::string dataIdentifierKey = "data_identifier";
    /// These callbacks get the grid.
    std::string onBeforeReloadMethodKey;
    std::string onAfterReloadMethodKey;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The entries from `first` up to, but without, `end`.
    struct Row {
        const EnhancedGridRow* prefab;
        int first;
        int end;
    };

    struct SavedPosition {
        std::optional<std::string> dataIdentifier;
        int dataIndex = 0;
        float cellOffset = 0;
        float normalizedScrollPosition = 0;
    };

    void CallReloadMethod(const std::string& methodKey);
    void GroupIntoRows();
    const EnhancedGridRow& GetCellPrefabFromData(const Value& entry) const;
    std::string GetDataIdentifierAtDataIndex(int dataIndex) const;
    void SaveScrollPosition();
    /// Where the entry saved last is now, or else the same share of the list.
    ScrollPlace SavedPlace() const;
    void ScrollToTop(const ValueList& arguments);
    void ScrollToIndex(const ValueList& arguments);

    Handle<RecyclingScroller> scroller;
    Ref<EnhancedGridRow> defaultCellViewPrefab;
    std::vector<Ref<EnhancedGridRow>> cellViewPrefabs;
    Ref<ObjectPool> subCellObjectPool;

    Handle<ObjectPool> usedPool;
    Dictionary<std::string, Ref<EnhancedGridRow>> cellViewPrefabMap;
    std::vector<Row> rows;
    std::vector<int> dataIndexToCellIndex;
    SavedPosition saved;
    std::vector<Ref<WidgetEventListener>> eventListeners;
};

} // namespace Nuvo

#pragma once

#include "engine/controls/cell_offsets.h"
#include "engine/controls/scroller_cell.h"
#include "engine/scene/scene_event.h"
#include "engine/tween/tween.h"
#include "runtime/dictionary.h"

#include <map>

namespace Engine {

class ScrollView;

NAMED_ENUM(ScrollDirection, Vertical, Horizontal);

/// The options of `JumpTo`. They say where in the viewport the row ends up, and how the list moves there.
struct ScrollJump {
    /// Where in the viewport `JumpTo` places the row: 0 is the beginning of the viewport, and 1 its end, both without
    /// the padding.
    float scrollerOffset = 0;
    /// Which point of the row `JumpTo` places at `scrollerOffset`: 0 is the beginning of the row, and 1 its end.
    float cellOffset = 0;
    /// Whether `cellOffset` treats the spacing before and after the row as a part of the row.
    bool useSpacing = false;
    /// The easing of the movement. Without an easing or a duration, the list moves to the row immediately.
    std::optional<Ease> ease = {};
    float seconds = 0;
    /// Runs once, when the jump ends. This is also the case if the player or another jump interrupts it.
    Completion<> onComplete = {};
};

/// A scroll position. If `index` is set, a point of this row is at the beginning of the viewport. Otherwise,
/// `normalizedPosition` says how far the list is scrolled, from 0 to 1.
struct ScrollPlace {
    std::optional<int> index = {};
    /// How much of the row `index` is scrolled out of view, from 0 for nothing to 1 for the whole row.
    float cellOffset = 0;
    float normalizedPosition = 0;
};

/// A list with any number of rows. Only the rows in view have a node, which is called a cell. Cells are reused for
/// other rows.
///
/// The cells are in the content of the `ScrollView` on the same node. If there is no view or no content, the scroller
/// adds it. A scroll position is the distance that the list has moved from its beginning.
class RecyclingScroller : public UIComponent {
public:
    /// Sets the object that provides the rows. After this, `Reload` must be called.
    void SetSource(Handle<IScrollerSource> value) { source = std::move(value); }
    /// Reads all rows from the source again, and scrolls to `normalizedPosition`, from 0 to 1. If `reuseSizes` is
    /// false, this forgets the sizes that `dynamicSizing` has measured.
    void Reload(float normalizedPosition = 0, bool reuseSizes = true);
    /// Reads all rows from the source again, and scrolls to `place` without interrupting a drag or another movement. If
    /// a row stays in view, its cell remains active and is filled again.
    void ReloadInPlace(const ScrollPlace& place);
    /// Returns a cell for the source to fill. This is a spare cell with the same identifier as the template, or else a
    /// new copy of the template.
    Handle<ScrollerCell> TakeCell(const ScrollerCell& cellTemplate);

    /// Returns how many rows there were at the last reload. The next three functions describe these rows.
    int CellCount() const { return offsets.Count(); }
    float CellPosition(int index) const { return offsets.StartOf(index); }
    float CellSize(int index) const { return offsets.SizeOf(index); }
    const std::optional<std::string>& CellDataKey(int index) const { return keys.at(index); }
    /// Returns the index of the first row in view, or -1 if there are no rows.
    int FirstVisibleIndex() const;
    /// Returns the cell that shows a row, or null if there is none.
    Handle<ScrollerCell> ActiveCell(int index) const;

    float ScrollPosition() const;
    /// Returns the current scroll position. If the list is pulled past its end, returns the position to which it will
    /// spring back.
    float RestingPosition() const;
    /// Scrolls to a position, which is limited to the valid range. If the list is still moving after a drag, this stops
    /// it. It doesn't stop a movement that `JumpTo` has started.
    void SetScrollPosition(float position);
    /// Returns the greatest scroll position.
    float ScrollSize() const;
    float NormalizedScrollPosition() const;
    void SetNormalizedScrollPosition(float share) { SetScrollPosition(share * ScrollSize()); }

    /// Scrolls to a row. If there is no row with this index, scrolls to the nearest one.
    void JumpTo(int index, ScrollJump jump = {});
    bool IsTweening() const { return static_cast<bool>(jumpTween); }

    ScrollDirection Direction() const { return direction; }
    /// Whether each row is a page that fills the viewport. When the player lets go of the list, it comes to rest on a
    /// page.
    bool HasFullScreenCells() const { return fullScreenCells; }
    const RectOffset& Padding() const { return padding; }
    void SetPadding(RectOffset value);

    ScrollView& View() const;
    /// Returns a rectangle that covers the whole content and is drawn behind the rows.
    RectTransform& Underlay();

    static void Describe(Fields<RecyclingScroller>& fields);

    // After a change to the next two fields, the list must be reloaded.

    /// Whether the first row is at the bottom or at the right, instead of at the top or at the left.
    bool reverse = false;
    /// Whether a row in view gets the size that its layout prefers, instead of the size that the source returns.
    bool dynamicSizing = false;

    /// Invoked when the list has moved or its length has changed. The arguments are the results of
    /// `ScrollView::NormalizedPosition` and `ScrollPosition`.
    SceneEvent<Vector2, float> onScrolled{this};

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void DropReferences() override { onJumpComplete = {}; }

private:
    struct OldCell {
        int index;
        std::optional<std::string> key;
        Handle<ScrollerCell> cell;
    };

    int Axis() const { return direction == ScrollDirection::Horizontal ? 0 : 1; }
    float ViewSize() const;
    float LeadingPadding() const;
    /// Returns the anchor of the side where the first row is: 0 for the left or the bottom of the content, and 1 for
    /// the right or the top.
    float LeadingAnchor() const;
    void AnchorAtLeadingEdge(RectTransform& rect) const;

    void ReadRows();
    void SetCellsAside();
    void AssignOldCellsToRows(int first, int last);
    void MakeSpare(const Handle<ScrollerCell>& cell);
    void ResizeContent();
    void MoveTo(float position);

    void Refresh();
    bool MeasureCells(int indexToKeepInPlace);
    bool TryBind(int index);
    void Bind(int index);
    void Place(int index, const ScrollerCell& cell) const;
    void RecycleOutside(int firstIndex, int lastIndex);
    void RecycleAll() { RecycleOutside(0, -1); }

    float PositionFor(int index, const ScrollJump& jump) const;
    Completion<> StopJump();
    void SettleOnPage();

    ScrollDirection direction = ScrollDirection::Vertical;
    float spacing = 0;
    RectOffset padding;
    bool fullScreenCells = false;

    Handle<IScrollerSource> source;
    CellOffsets offsets;
    std::vector<std::optional<std::string>> keys;
    Dictionary<std::string, float> measuredSizes;
    std::map<int, Handle<ScrollerCell>> activeCells;
    std::map<std::string, std::vector<Handle<ScrollerCell>>> spareCells;
    /// The cells that were shown before a reload. They are kept here until it is known which rows are in view
    /// afterwards.
    std::vector<OldCell> cellsSetAside;
    /// Maps the new indices of rows that stay in view to their cells from `cellsSetAside`.
    std::map<int, Handle<ScrollerCell>> oldCellsByNewIndex;
    /// The cell that showed a row before a reload. It is only set while this row is filled again, so that `TakeCell`
    /// can return the same cell for it.
    Handle<ScrollerCell> oldCellOfRow;
    /// Increases with each reload. So the scroller notices if the source reloads the list while a row is being filled.
    uint32_t revision = 0;
    bool isRefreshing = false;
    /// Whether rows may still appear one after the other over several frames, for example in a list that was empty.
    bool isSpreadingFirstRows = false;
    float viewSizeAtReload = 0;

    mutable Handle<ScrollView> view;
    Handle<RectTransform> underlay;
    Tween jumpTween;
    Completion<> onJumpComplete;
    float positionAtGrab = 0;
};

} // namespace Engine

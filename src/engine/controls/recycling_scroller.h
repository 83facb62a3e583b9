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

/// Where a jump leaves its row, and how it gets there.
struct ScrollJump {
    /// This fraction of the way through the viewport, inside the padding...
    float scrollerOffset = 0;
    /// ...meets this fraction of the way through the row.
    float cellOffset = 0;
    /// Counts the spacing on both sides as part of the row.
    bool useSpacing = false;
    /// Without one, or without time, it is there before the call returns.
    std::optional<Ease> ease = {};
    float seconds = 0;
    /// Runs once, also when the player or another jump cuts this one short.
    Completion<> onComplete = {};
};

/// A place in the list: a point of a row, or without one a share of the scroll size.
struct ScrollPlace {
    std::optional<int> index = {};
    /// As a fraction of the row.
    float cellOffset = 0;
    float normalizedPosition = 0;
};

/// A list of any length that has objects only for the rows in view. It fills the content of the
/// `ScrollView` on its node, and adds the view or the content when there is none. A position is a
/// distance from where the first row rests.
class RecyclingScroller : public UIComponent {
public:
    /// Shown from the next `Reload`.
    void SetSource(Handle<IScrollerSource> value) { source = std::move(value); }
    /// Asks the source for everything again, and moves to that share of the scroll size. Sizes that
    /// were measured are remembered by data key, unless `reuseSizes` is false.
    void Reload(float normalizedPosition = 0, bool reuseSizes = true);
    /// The same for a list that the player may be using: it comes back at `place`, and whatever moves it
    /// goes on. A row that stays in view, by its data key if it has one, is filled again while active.
    void ReloadInPlace(const ScrollPlace& place);
    /// For the source: a recycled row with the template's identifier, or else a new copy.
    Handle<ScrollerCell> TakeCell(const ScrollerCell& cellTemplate);

    /// These are as of the last reload.
    int CellCount() const { return offsets.Count(); }
    float CellPosition(int index) const { return offsets.StartOf(index); }
    float CellSize(int index) const { return offsets.SizeOf(index); }
    const std::optional<std::string>& CellDataKey(int index) const { return keys.at(index); }
    /// -1 without rows.
    int FirstVisibleIndex() const;
    /// Null when the row is not in view.
    Handle<ScrollerCell> ActiveCell(int index) const;

    float ScrollPosition() const;
    /// Where it would be if the player let go of a list pulled past its end.
    float RestingPosition() const;
    /// Clamps and stops.
    void SetScrollPosition(float position);
    /// The greatest position.
    float ScrollSize() const;
    float NormalizedScrollPosition() const;
    void SetNormalizedScrollPosition(float share) { SetScrollPosition(share * ScrollSize()); }

    /// The index is clamped to the rows.
    void JumpTo(int index, ScrollJump jump = {});
    bool IsTweening() const { return static_cast<bool>(jumpTween); }

    ScrollDirection Direction() const { return direction; }
    /// Whether each row is a page the size of the scroller. It then comes to rest on a page.
    bool HasFullScreenCells() const { return fullScreenCells; }
    const RectOffset& Padding() const { return padding; }
    void SetPadding(RectOffset value);

    ScrollView& View() const;
    /// Covers the content, behind the rows.
    RectTransform& Underlay();

    static void Describe(Fields<RecyclingScroller>& fields);

    // These two count from the next reload.

    /// The first row is at the bottom, or at the right.
    bool reverse = false;
    /// A row in view takes the size that its layout prefers.
    bool dynamicSizing = false;

    /// With the view's normalized position, and the scroll position.
    SceneEvent<Vector2, float> onScrolled{this};

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void DropReferences() override { onJumpComplete = {}; }

private:
    struct HeldCell {
        int index;
        std::optional<std::string> key;
        Handle<ScrollerCell> cell;
    };

    int Axis() const { return direction == ScrollDirection::Horizontal ? 0 : 1; }
    float ViewSize() const;
    float LeadingPadding() const;
    /// As a fraction of a rectangle.
    float LeadingEdge() const;
    void AnchorAtLeadingEdge(RectTransform& rect) const;

    void ReadSource();
    void HoldCells();
    void ReturnHeldCells(int first, int last);
    void PutAway(const Handle<ScrollerCell>& cell);
    void ResizeContent();
    void MoveTo(float position);

    void Refresh();
    bool MeasureCells(int steadyIndex);
    bool TryBind(int index);
    void Bind(int index);
    void Place(int index, const ScrollerCell& cell) const;
    void RecycleOutside(int first, int last);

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
    /// What showed before a reload, until the rows then in view are known.
    std::vector<HeldCell> heldCells;
    /// Those of them that stay, by their new index.
    std::map<int, Handle<ScrollerCell>> returningCells;
    /// What the row being filled showed with before.
    Handle<ScrollerCell> ownCell;
    /// Rises with each reload, which a row may cause while it is being filled.
    uint32_t revision = 0;
    bool isRefreshing = false;
    /// Nothing shows yet, and the rows may come over a few frames.
    bool isOpening = false;
    float pageSize = 0;

    mutable Handle<ScrollView> view;
    Handle<RectTransform> underlay;
    Tween jumpTween;
    Completion<> onJumpComplete;
    float grabbedAt = 0;
};

} // namespace Engine

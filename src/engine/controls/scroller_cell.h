#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

class RecyclingScroller;

/// The root of a row of a `RecyclingScroller`, and of a row's template.
class ScrollerCell : public UIComponent {
public:
    static void Describe(Fields<ScrollerCell>& fields);

    /// Rows with the same one can take each other's place.
    std::string cellIdentifier;
};

/// Tells a `RecyclingScroller` what it shows. Sizes are along the scrolling axis.
class IScrollerSource {
public:
    virtual ~IScrollerSource() = default;

    virtual int GetNumberOfCells(RecyclingScroller& scroller) = 0;
    /// With dynamic sizing, a guess that serves until the row has been seen.
    virtual float GetCellViewSize(RecyclingScroller& scroller, int cellIndex) = 0;
    /// Fills and returns a row from `RecyclingScroller::TakeCell`.
    virtual Handle<ScrollerCell> GetCellView(RecyclingScroller& scroller, int cellIndex) = 0;
    /// What identifies a row from one reload to the next.
    virtual std::optional<std::string> GetCellDataKey(RecyclingScroller&, int /*cellIndex*/) { return std::nullopt; }
    virtual void OnCellViewWillRecycle(ScrollerCell&) {}
};

} // namespace Engine

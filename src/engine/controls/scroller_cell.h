#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

class RecyclingScroller;

/// Marks the root node of a cell, which is the object that shows a row of a `RecyclingScroller`. The template of a cell
/// has this component, too.
class ScrollerCell : public UIComponent {
public:
    static void Describe(Fields<ScrollerCell>& fields);

    /// Cells with the same identifier have the same structure, so each of them can show the rows of the others.
    std::string cellIdentifier;
};

/// Provides the rows of a `RecyclingScroller`. Sizes are measured along the scrolling axis.
class IScrollerSource {
public:
    virtual ~IScrollerSource() = default;

    virtual int GetNumberOfCells(RecyclingScroller& scroller) = 0;
    /// Returns the size of a row. With `dynamicSizing`, this is an estimate that is used until the row has been in
    /// view.
    virtual float GetCellViewSize(RecyclingScroller& scroller, int cellIndex) = 0;
    /// Returns the cell for a row. The source must get it from `RecyclingScroller::TakeCell`, and fill it.
    virtual Handle<ScrollerCell> GetCellView(RecyclingScroller& scroller, int cellIndex) = 0;
    /// Returns a key by which the row can be recognised after a reload, or null.
    virtual std::optional<std::string> GetCellDataKey(RecyclingScroller&, int /*cellIndex*/) { return std::nullopt; }
    virtual void OnCellViewWillRecycle(ScrollerCell&) {}
};

} // namespace Engine

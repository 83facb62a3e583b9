#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class Scrollbar;
}

namespace Pellory {

/// Base class of bubbles with an arrow that points at a position in world space. Present the bubble as a child view, at
/// the position that `GetPositionAsChildView` returns. The view's arguments must begin with those of `BuildArgs`.
class BubblePopoverWidgetPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(Vector3 worldPosition) { return {worldPosition}; }

    /// Converts `worldPosition` to the space of the parent view. A position outside `bounds` is moved to the nearest
    /// edge.
    static Vector2 GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition,
                                          const RectTransform& bounds);
    static Vector2 GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition, Vector2 min,
                                          Vector2 max);

    static void Describe(Fields<BubblePopoverWidgetPopulator>& fields);

protected:
    // Overrides of this and the next function must call the base implementation.
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

    Vector3 targetWorldPosition;

private:
    void PlaceArrow(TransitionType transition);

    /// A scroll bar whose handle is the bubble's arrow. By default, this is the first scroll bar in the view.
    Handle<Scrollbar> arrowTrack;
    bool isLayoutBuilt = false;
};

} // namespace Pellory

#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class Scrollbar;
}

namespace Pellory {

/// The base of a bubble whose arrow points at a place in the world. Present it as a child view at
/// `GetPositionAsChildView`; a subclass's arguments follow that of `BuildArgs`.
class BubblePopoverWidgetPopulator : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(Vector3 worldPosition) { return {worldPosition}; }

    /// The point in the parent view's space, kept within the bounds.
    static Vector2 GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition,
                                          const RectTransform& bounds);
    static Vector2 GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition, Vector2 min,
                                          Vector2 max);

    static void Describe(Fields<BubblePopoverWidgetPopulator>& fields);

protected:
    // An override of these two calls the one here.
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

    Vector3 targetWorldPosition;

private:
    void PlaceArrow(TransitionType transition);

    /// Its handle is the arrow. Unless data names one, the first scroll bar in the view.
    Handle<Scrollbar> arrowTrack;
    bool isLayoutBuilt = false;
};

} // namespace Pellory

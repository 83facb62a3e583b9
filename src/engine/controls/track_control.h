#pragma once

#include "engine/controls/selectable.h"

namespace Engine {

/// The way in which a value rises.
NAMED_ENUM(TrackDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom);

/// What sliders and scrollbars share: a handle that the pointer moves along the handle's parent.
class TrackControl : public Selectable, public IDragHandler {
public:
    bool UsesDragThreshold() const override { return false; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

    static void Describe(Fields<TrackControl>& fields);

protected:
    // A fraction runs from 0 to 1 along the track, in its direction.

    /// Where the middle of the handle is.
    virtual float HandleFraction() const = 0;
    /// The pointer wants the middle of the handle there, which may be beyond the track.
    virtual void MoveHandleTo(float fraction) = 0;

    /// Anchors a part between two fractions of its parent. Null is allowed.
    void Span(const Handle<RectTransform>& part, float from, float to) const;

    Handle<RectTransform> handle;

private:
    int Axis() const { return direction >= TrackDirection::BottomToTop ? 1 : 0; }
    /// Between a fraction of the track and one of its rectangle, either way.
    float Orient(float fraction) const;
    std::optional<float> FractionAt(const PointerEvent& event) const;

    TrackDirection direction = TrackDirection::LeftToRight;
    /// From the middle of the handle to where it is held.
    float grip = 0;
};

} // namespace Engine

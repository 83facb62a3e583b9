#pragma once

#include "engine/controls/selectable.h"

namespace Engine {

/// The direction in which the value increases along the track.
NAMED_ENUM(TrackDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom);

/// The base of sliders and scrollbars. The player drags a handle along its track, which is the handle's parent.
class TrackControl : public Selectable, public IDragHandler {
public:
    bool UsesDragThreshold() const override { return false; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

    static void Describe(Fields<TrackControl>& fields);

protected:
    // In this class, a fraction is a position on the track: 0 is the end with the lowest value, and 1 the end with the
    // highest.

    /// Returns the position of the handle's middle, as a fraction of the track.
    virtual float HandleFraction() const = 0;
    /// Called when the player drags the handle's middle to this fraction of the track, or presses the track there. The
    /// fraction can be less than 0 or more than 1.
    virtual void MoveHandleTo(float fraction) = 0;

    /// Sets the anchors of `part`, so that it covers its parent between the fractions `from` and `to`. `part` can be
    /// null.
    void SpanBetween(const Handle<RectTransform>& part, float from, float to) const;

    Handle<RectTransform> handle;

private:
    int Axis() const { return direction >= TrackDirection::BottomToTop ? 1 : 0; }
    /// Converts a fraction of the track, which is measured from the lowest value, into one that is measured from the
    /// left or from the bottom. The same function also converts back.
    float FlipIfReversed(float fraction) const;
    std::optional<float> FractionAt(const PointerEvent& event) const;

    TrackDirection direction = TrackDirection::LeftToRight;
    /// The distance from the handle's middle to the point where the pointer holds it, as a fraction of the track.
    float gripOffset = 0;
};

} // namespace Engine

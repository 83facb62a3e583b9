#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

/// An object that isn't a graphic, but that a mask can clip.
class IClippable {
public:
    virtual ~IClippable() = default;

    /// Receives the area that remains visible, in the space of the root canvas. `isValid` is false if nothing remains
    /// visible, or if the object has been removed from the mask.
    virtual void SetClipRect(const Rect& clipRect, bool isValid) = 0;
    /// Called when the mask is disabled. The object must then find out whether another mask clips it.
    virtual void RecalculateClipping() {}
};

/// Hides those parts of the graphics below its node that are outside of its rectangle. Pointers can't hit the hidden
/// parts, either. A canvas that overrides sorting isn't clipped by masks above it.
class RectMask final : public UIComponent {
public:
    /// Returns the nearest enabled mask that clips `node`, or null.
    static Handle<RectMask> Above(const SceneNode& node);

    const RectOffset& Padding() const { return padding; }

    /// Adds an object to be clipped. Its `SetClipRect` is called before the next drawing, and whenever the visible area
    /// changes.
    void AddClippable(Handle<IClippable> clippable);
    void RemoveClippable(const Handle<IClippable>& clippable);

    static void Describe(Fields<RectMask>& fields);

protected:
    void OnDisable() override;

private:
    friend class CanvasContent;

    void UpdateClippables(const Rect& clipRect);

    RectOffset padding;
    std::vector<Handle<IClippable>> clippables;
    std::optional<Rect> reportedRect;
};

} // namespace Engine

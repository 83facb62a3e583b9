#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

/// Something other than a graphic that a mask clips.
class IClippable {
public:
    virtual ~IClippable() = default;

    /// In the root canvas's space. It is not valid when nothing is left of it, or the mask has gone.
    virtual void SetClipRect(const Rect& clipRect, bool isValid) = 0;
    /// The mask was switched off, so another may apply.
    virtual void RecalculateClipping() {}
};

/// Hides whatever lies beneath its node and outside its rectangle, from sight and from pointers.
/// A canvas that overrides sorting escapes the masks above it.
class RectMask final : public UIComponent {
public:
    /// The nearest enabled mask that clips `node`, or null.
    static Handle<RectMask> Above(const SceneNode& node);

    const RectOffset& Padding() const { return padding; }

    /// It is told its rectangle before the next drawing, and whenever that changes.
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
    std::optional<Rect> toldRect;
};

} // namespace Engine

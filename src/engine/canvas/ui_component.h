#pragma once

#include "engine/canvas/rect_transform.h"

namespace Engine {

/// A component of an interface node. It gives its node a rectangle if there is none.
class UIComponent : public Component {
public:
    RectTransform& GetRectTransform() const { return *rectTransform; }
    /// The nearest enabled canvas at or above it, or null.
    Handle<Canvas> GetCanvas() const;

protected:
    void OnAttached() override;

    // Heard while it is active and enabled.

    /// The size or the pivot changed.
    virtual void OnRectChanged() {}
    /// A canvas group at or above it changed in something other than its alpha.
    virtual void OnCanvasGroupChanged() {}
    /// A canvas above it was switched, or changed its scale.
    virtual void OnCanvasChanged() {}

    /// Asks for a new layout. Does nothing before it is on a node.
    void SetLayoutDirty();

    /// Stores a value that the layout depends on.
    template <class T>
    void ChangeLayout(T& field, std::type_identity_t<T> value) {
        if (std::exchange(field, value) != value)
            SetLayoutDirty();
    }

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class RectTransform;

    static void Announce(RectTransform& rect, void (UIComponent::*hook)());
    static void AnnounceBeneath(SceneNode& top, void (UIComponent::*hook)());

    Handle<RectTransform> rectTransform;
};

} // namespace Engine

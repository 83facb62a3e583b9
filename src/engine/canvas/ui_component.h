#pragma once

#include "engine/canvas/rect_transform.h"

namespace Engine {

/// A base for components that need a rectangle. It adds a `RectTransform` to its node if there is none.
class UIComponent : public Component {
public:
    RectTransform& GetRectTransform() const { return *rectTransform; }
    /// Returns the nearest enabled canvas on its node or above it, or null.
    Handle<Canvas> GetCanvas() const;

protected:
    void OnAttached() override;

    // The next three functions are only called while the component is active and enabled.

    /// Called when the size or the pivot of the rectangle has changed.
    virtual void OnRectChanged() {}
    /// Called when a canvas group on its node or above it has changed. A change of the group's alpha doesn't count.
    virtual void OnCanvasGroupChanged() {}
    /// Called when a canvas on its node or above it has been enabled or disabled, or has changed its scale.
    virtual void OnCanvasChanged() {}

    /// Requests a new layout. This does nothing before the component has been added to a node.
    void SetLayoutDirty();

    /// Sets a field on which the layout depends. If the value differs from the old one, this requests a new layout.
    template <class T>
    void ChangeLayout(T& field, std::type_identity_t<T> value) {
        if (std::exchange(field, value) != value)
            SetLayoutDirty();
    }

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class RectTransform;

    static void Announce(RectTransform& rect, void (UIComponent::*function)());
    static void AnnounceInSubtree(SceneNode& top, void (UIComponent::*function)());

    Handle<RectTransform> rectTransform;
};

} // namespace Engine

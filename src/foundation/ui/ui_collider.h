#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {
class BoxCollider2D;
} // namespace Engine

namespace Nuvo {

/// Gives its node a box collider that covers the node's rectangle, and extends beyond it by `margin`. The collider is
/// enabled while `Interactable` is true.
class UICollider : public UIComponent {
public:
    /// Whether the player can use the element. `SetInteractable` and canvas groups can prevent this.
    bool Interactable() const { return interactable && groupsAllowInteraction; }
    void SetInteractable(bool value);

    /// Adapts the collider to the rectangle. If there is no collider, creates it first.
    void RefreshCollider();
    void DelayedRefresh() { StartRoutine(RefreshNextFrame()); }
    void RefreshColliderOnNextFrame() { DelayedRefresh(); }

    static void Describe(Fields<UICollider>& fields);

protected:
    void OnEnable() override;
    void OnStart() override { RefreshCollider(); }
    void OnCanvasGroupChanged() override;

private:
    Routine RefreshNextFrame();

    /// How far the collider extends beyond each side of the rectangle.
    RectOffset margin;
    bool refreshOnEnable = false;
    Handle<BoxCollider2D> collider2D;
    bool groupsAllowInteraction = true;
    bool interactable = true;
};

} // namespace Nuvo

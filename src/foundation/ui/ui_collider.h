#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {
class BoxCollider2D;
} // namespace Engine

namespace Nuvo {

/// Keeps a box collider the size of its rectangle, enabled only while it may be used.
class UICollider : public UIComponent {
public:
    /// Its own flag, and the canvas groups above it agree.
    bool Interactable() const { return interactable && groupsAllowInteraction; }
    void SetInteractable(bool value);

    /// Finds or adds the collider, and fits it.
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

    /// Outward.
    RectOffset margin;
    bool refreshOnEnable = false;
    Handle<BoxCollider2D> collider2D;
    bool groupsAllowInteraction = true;
    bool interactable = true;
};

} // namespace Nuvo

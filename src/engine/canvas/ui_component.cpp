/*
 * Ties UI components to the rectangle of their node and tells them about changes. `OnAttached`
 * finds or adds the rectangle that `SetLayoutDirty` later marks. `AnnounceInSubtree` goes down the
 * tree, parents first, and `Announce` calls the listeners of one rectangle.
 */
#include "engine/canvas/ui_component.h"

#include "engine/canvas/canvas.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/console.h"

namespace Engine {

Handle<Canvas> UIComponent::GetCanvas() const {
    return Canvas::Above(Node());
}

void UIComponent::OnAttached() {
    rectTransform = RectTransform::Of(Node());
    if (!rectTransform)
        rectTransform = Node().AddComponent<RectTransform>();
}

void UIComponent::SetLayoutDirty() {
    if (rectTransform)
        LayoutRebuilder::MarkForRebuild(*rectTransform);
}

void UIComponent::Announce(RectTransform& rect, void (UIComponent::*function)()) {
    // A listener may destroy the rectangle or itself.
    const Detail::CallGuard rectKeptAlive(rect.GetLifeline());
    // The list and its size are read again in each round, because a listener can change them,
    // which could invalidate an iterator.
    for (size_t i = 0; !rect.IsDestroyed() && i < rect.ComponentsByRole().uiComponents.size(); ++i) {
        UIComponent* listener = rect.ComponentsByRole().uiComponents[i];
        const Detail::CallGuard listenerKeptAlive(listener->GetLifeline());
        if (listener->IsCreated() && listener->IsActiveAndEnabled())
            RunAndLogErrors(listener, [&] { (listener->*function)(); });
    }
}

void UIComponent::AnnounceInSubtree(SceneNode& top, void (UIComponent::*function)()) {
    const Ref<SceneNode> keptAlive = &top;
    // Nothing beneath an inactive node is active in the hierarchy, so the whole branch is skipped.
    if (!top.IsActiveInHierarchy())
        return;
    if (RectTransform* rect = RectTransform::Of(top))
        Announce(*rect, function);
    for (int i = 0; i < top.ChildCount(); ++i)
        AnnounceInSubtree(top.Child(i), function);
}

} // namespace Engine

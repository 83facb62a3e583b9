/*
 * Shows and hides a pooled element through its `CanvasGroup` instead of deactivating its node on
 * return.
 */
#include "foundation/pools/poolable_ui_object.h"

#include "engine/canvas/canvas_group.h"
#include "runtime/fields.h"

namespace Nuvo {

CanvasGroup& PoolableUIObject::GetCanvasGroup() const {
    return *canvasGroup;
}

void PoolableUIObject::Describe(Fields<PoolableUIObject>& fields) {
    fields.Inherit<BasePoolableObject>().Add("shouldEnableBlocksRaycasts",
                                             &PoolableUIObject::shouldEnableBlocksRaycasts);
}

RectTransform& PoolableUIObject::GetRectTransform() const {
    return canvasGroup->GetRectTransform();
}

// Has to run before the methods that use `canvasGroup`, because they dereference it without a
// check.
void PoolableUIObject::OnAttached() {
    canvasGroup = Node().GetOrAddComponent<CanvasGroup>();
}

void PoolableUIObject::Setup() {
    SetShown(true);
    // `ReturnToPool` leaves the node active, so this matters only if something else deactivated
    // it.
    Node().SetActive(true);
    BasePoolableObject::Setup();
}

bool PoolableUIObject::ReturnToPool() {
    SetShown(false);
    return BasePoolableObject::ReturnToPool();
}

void PoolableUIObject::SetShown(bool shown) {
    canvasGroup->SetAlpha(shown ? 1 : 0);
    canvasGroup->SetInteractable(shown);
    // With the flag at false, a shown element has alpha 1 and is interactable, but blocks no
    // raycasts.
    canvasGroup->SetBlocksRaycasts(shown && shouldEnableBlocksRaycasts);
}

} // namespace Nuvo

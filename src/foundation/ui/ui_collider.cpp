#include "foundation/ui/ui_collider.h"

#include "engine/canvas/canvas_group.h"
#include "engine/physics/collider.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

/// Whether the canvas groups on `node` and above it allow the player to use it. Unlike in
/// `CanvasGroup::AllowsInteraction`, a group that isn't interactable prevents this even if the group itself is
/// disabled.
bool GroupsAllowInteraction(const SceneNode& node) {
    for (const Handle<CanvasGroup>& group : node.GetComponentsInParent<CanvasGroup>(Inactive::Include)) {
        if (!group->IsInteractable() || group->IgnoresParentGroups())
            return group->IsInteractable();
    }
    return true;
}

} // namespace

void UICollider::SetInteractable(bool value) {
    interactable = value;
    if (collider2D)
        collider2D->SetEnabled(Interactable());
}

void UICollider::RefreshCollider() {
    if (!collider2D)
        collider2D = Node().GetOrAddComponent<BoxCollider2D>();
    collider2D->SetEnabled(Interactable());
    const Rect& rect = GetRectTransform().LocalRect();
    collider2D->size = rect.Size() + Vector2{margin.Horizontal(), margin.Vertical()};
    collider2D->offset = rect.Center() + Vector2{margin.right - margin.left, margin.top - margin.bottom} / 2;
}

void UICollider::OnEnable() {
    // While this component was disabled, it wasn't notified of changes to the canvas groups, so it checks them now.
    OnCanvasGroupChanged();
    if (refreshOnEnable)
        DelayedRefresh();
}

void UICollider::OnCanvasGroupChanged() {
    const bool previous = groupsAllowInteraction;
    groupsAllowInteraction = GroupsAllowInteraction(Node());
    if (groupsAllowInteraction != previous)
        RefreshCollider();
}

Routine UICollider::RefreshNextFrame() {
    co_await NextFrame();
    RefreshCollider();
}

void UICollider::Describe(Fields<UICollider>& fields) {
    fields.Add("margin", &UICollider::margin).Add("refreshOnEnable", &UICollider::refreshOnEnable);
}

} // namespace Nuvo

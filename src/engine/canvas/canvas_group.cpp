/*
 * Decides whether canvas groups let the player use a control, and tells the components below a
 * group when its flags change. A change of alpha is only redrawn, not announced.
 */
#include "engine/canvas/canvas_group.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

bool CanvasGroup::AllowsInteraction(const SceneNode& node) {
    for (const SceneNode* each = &node; each; each = each->NodeAbove()) {
        const RectTransform* rect = RectTransform::Of(*each);
        // For example, an interactable group that ignores its parents returns true here, even if a
        // group above it forbids interaction.
        const CanvasGroup* group = rect ? rect->ComponentsByRole().canvasGroup : nullptr;
        // The nearest enabled group that forbids interaction, or that ignores the groups above it, decides.
        if (group && group->IsEnabled() && (!group->interactable || group->ignoreParentGroups))
            return group->interactable;
    }
    // No group has decided, or there is none.
    return true;
}

void CanvasGroup::SetAlpha(float value) {
    SetAndRedraw(alpha, Clamp01(value));
}

void CanvasGroup::ChangeFlag(bool& flag, bool value) {
    // An inactive group stays silent, because it has no effect until `OnEnable` makes the
    // announcement.
    if (SetAndRedraw(flag, value) && IsActiveAndEnabled())
        AnnounceChange();
}

void CanvasGroup::AnnounceChange() {
    AnnounceInSubtree(Node(), &UIComponent::OnCanvasGroupChanged);
}

void CanvasGroup::Describe(Fields<CanvasGroup>& fields) {
    fields.Add("alpha", &CanvasGroup::alpha)
        .Add("interactable", &CanvasGroup::interactable)
        .Add("blocksRaycasts", &CanvasGroup::blocksRaycasts)
        .Add("ignoreParentGroups", &CanvasGroup::ignoreParentGroups);
}

} // namespace Engine

/*
 * Starts coroutines that call back on completion, destroys the children of a node, and switches a
 * canvas group on or off.
 */
#include "foundation/ui/component_extension.h"

#include "engine/canvas/canvas_group.h"

namespace Nuvo {

Ref<RunningRoutine>
BehaviourExtension::StartCoroutineWithCompletionCallback(Component& host, Routine routine,
                                                         CoroutineUtility::IteratorCompletionCallback onComplete) {
    return host.StartRoutine(
        CoroutineUtility::IteratorWithCompletionCallback(std::move(routine), std::move(onComplete)));
}

Ref<RunningRoutine>
BehaviourExtension::StartCoroutineWithCompletionCallback(Component& host, CoroutineUtility::IteratorCreator create,
                                                         CoroutineUtility::IteratorCompletionCallback onComplete) {
    return host.StartRoutine(
        CoroutineUtility::IteratorWithCompletionCallback(std::move(create), std::move(onComplete)));
}

void BehaviourExtension::DestroyChildren(const SceneNode& parent) {
    // Loops over a copy, so that a change to the parent's list during the loop can't invalidate
    // the iteration.
    for (const Ref<SceneNode>& child : std::vector(parent.Children()))
        child->Destroy();
}

void CanvasGroupExtension::SetVisibleInteractable(CanvasGroup& group, bool active) {
    // Alpha alone would only hide the group. The other two settings keep a hidden group from
    // taking input or blocking raycasts.
    group.SetAlpha(active ? 1 : 0);
    group.SetInteractable(active);
    group.SetBlocksRaycasts(active);
}

} // namespace Nuvo

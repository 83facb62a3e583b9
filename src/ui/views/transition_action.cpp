/*
 * Completes a transition within the call: both callbacks run before it returns, and a view to be
 * shown becomes visible between them.
 */
#include "ui/views/transition_action.h"

#include "ui/views/view_controller.h"

namespace Nuvo {

void TransitionActionStatic::Invoke(TransitionType type, ViewController& view, Rect, TransitionCallback onStart,
                                    TransitionCallback onEnd) {
    onStart.InvokeIfSet();
    if (IsShowTransition(type))
        view.SetVisible(true);
    onEnd.InvokeIfSet();
}

} // namespace Nuvo

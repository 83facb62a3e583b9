#include "ui/views/transition_action.h"

#include "ui/views/view_controller.h"

namespace Nuvo {

void TransitionActionStatic::Invoke(TransitionType type, ViewController& view, Rect, TransitionCallback onWill,
                                    TransitionCallback onDid) {
    onWill.InvokeIfSet();
    if (IsShowTransition(type))
        view.SetVisible(true);
    onDid.InvokeIfSet();
}

} // namespace Nuvo

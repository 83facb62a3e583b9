/*
 * Passes each transition on to an action that is chosen at that moment. `Invoke` is the same for
 * all selectors: it asks the subclass's `Select`, replaces a null result and hands over the
 * callbacks. One subclass chooses by the type of transition alone, the other also by the number of
 * views in the layer.
 */
#include "ui/views/transition_selectors.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void TransitionActionSelector::Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                                      TransitionCallback onEnd) {
    Ref<AbstractTransitionAction> action = Select(type, view);
    if (!action) {
        Logging::LogError(&view, "{0} has no action for {1}", ToString(), EnumName(type));
        // The static action still runs both callbacks, so a caller that waits for `onEnd` can
        // carry on.
        action = New<TransitionActionStatic>();
    }
    action->Invoke(type, view, area, std::move(onStart), std::move(onEnd));
}

Ref<AbstractTransitionAction> TransitionActionSelectorActionType::Select(TransitionType type,
                                                                         const ViewController&) const {
    if (IsShowTransition(type))
        return type == TransitionType::Present ? presentTransition : revealTransition;
    // Only Dismiss and Cover get this far.
    return type == TransitionType::Dismiss ? dismissTransition : coverTransition;
}

void TransitionActionSelectorActionType::Describe(Fields<TransitionActionSelectorActionType>& fields) {
    fields.Add("present", &TransitionActionSelectorActionType::presentTransition)
        .Add("dismiss", &TransitionActionSelectorActionType::dismissTransition)
        .Add("cover", &TransitionActionSelectorActionType::coverTransition)
        .Add("reveal", &TransitionActionSelectorActionType::revealTransition);
}

Ref<AbstractTransitionAction> TransitionActionSelectorStack::Select(TransitionType type,
                                                                    const ViewController& view) const {
    // Both types involve a second view in the same layer, so there is no need to count.
    if (type == TransitionType::Cover || type == TransitionType::Reveal)
        return nonEmptyStackTransition;
    const ViewManager& manager = ViewManager::Instance();
    const std::optional<std::string> layer = manager.GetLayerFromView(view.viewHash);
    // A root view is in the stack itself.
    const bool hasOtherViews = layer && manager.GetViewCountInLayer(*layer) > 1;
    // A count of 1 is the view alone and selects the empty-stack transition, while 2 selects the
    // other. A view without a layer also counts as alone.
    return hasOtherViews ? nonEmptyStackTransition : emptyStackTransition;
}

void TransitionActionSelectorStack::Describe(Fields<TransitionActionSelectorStack>& fields) {
    fields.Add("emptyStack", &TransitionActionSelectorStack::emptyStackTransition)
        .Add("nonEmptyStack", &TransitionActionSelectorStack::nonEmptyStackTransition);
}

} // namespace Nuvo

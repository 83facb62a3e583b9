#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// Hands a transition on to another action. If data left that one out, it logs an error and does not animate.
class TransitionActionSelector : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onWill,
                TransitionCallback onDid) final;

protected:
    virtual Ref<AbstractTransitionAction> Select(TransitionType type, const ViewController& view) const = 0;
};

/// One action for each type of transition.
class TransitionActionSelectorActionType final : public TransitionActionSelector {
public:
    static void Describe(Fields<TransitionActionSelectorActionType>& fields);

private:
    Ref<AbstractTransitionAction> Select(TransitionType type, const ViewController& view) const override;

    Ref<AbstractTransitionAction> presentTransition;
    Ref<AbstractTransitionAction> dismissTransition;
    Ref<AbstractTransitionAction> coverTransition;
    Ref<AbstractTransitionAction> revealTransition;
};

/// One action for the coming and going of a layer's only view, and another for views stacked on others.
class TransitionActionSelectorStack final : public TransitionActionSelector {
public:
    static void Describe(Fields<TransitionActionSelectorStack>& fields);

private:
    Ref<AbstractTransitionAction> Select(TransitionType type, const ViewController& view) const override;

    Ref<AbstractTransitionAction> emptyStackTransition;
    Ref<AbstractTransitionAction> nonEmptyStackTransition;
};

} // namespace Nuvo

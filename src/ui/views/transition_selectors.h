#pragma once

#include "ui/views/transition_action.h"

namespace Nuvo {

/// Base of the classes that choose one of several transitions, and run it. If the XML doesn't define the chosen
/// transition, this logs an error, and the view changes without animation.
class TransitionActionSelector : public AbstractTransitionAction {
public:
    void Invoke(TransitionType type, ViewController& view, Rect area, TransitionCallback onStart,
                TransitionCallback onEnd) final;

protected:
    virtual Ref<AbstractTransitionAction> Select(TransitionType type, const ViewController& view) const = 0;
};

/// Has a separate transition for presenting, dismissing, covering and revealing a view.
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

/// Uses `emptyStackTransition` when the only view of a layer is presented or dismissed, and `nonEmptyStackTransition`
/// in all other cases.
class TransitionActionSelectorStack final : public TransitionActionSelector {
public:
    static void Describe(Fields<TransitionActionSelectorStack>& fields);

private:
    Ref<AbstractTransitionAction> Select(TransitionType type, const ViewController& view) const override;

    Ref<AbstractTransitionAction> emptyStackTransition;
    Ref<AbstractTransitionAction> nonEmptyStackTransition;
};

} // namespace Nuvo

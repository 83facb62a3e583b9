#pragma once

#include "engine/controls/button.h"

namespace Nuvo::Views {

/// A button that can be marked as not actionable. It then still reacts to taps, but runs `unactionableEvent` instead of
/// `onClick`. Subclasses determine how the states look.
class ActionableButton : public Button {
public:
    bool Actionable() const { return actionable; }
    void SetActionable(bool value);

    void OnPointerClick(const PointerEvent& event) override;

    static void Describe(Fields<ActionableButton>& fields);

    SceneEvent<> unactionableEvent{this};

protected:
    /// `InitializeState` runs when the button is enabled, and `ClearState` when it is disabled.
    virtual void InitializeState() {}
    virtual void ClearState() {}
    virtual void DisplayState(SelectionState state, bool isActionable) = 0;

    void ShowState(SelectionState state, bool instant) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool actionable = true;
};

} // namespace Nuvo::Views

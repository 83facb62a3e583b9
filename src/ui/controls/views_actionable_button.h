#pragma once

#include "engine/controls/button.h"

namespace Nuvo::Views {

/// A button that can be marked as not actionable. It then still answers a tap, with `unactionableEvent`
/// in place of `onClick`. A subclass shows the states.
class ActionableButton : public Button {
public:
    bool Actionable() const { return actionable; }
    void SetActionable(bool value);

    void OnPointerClick(const PointerEvent& event) override;

    static void Describe(Fields<ActionableButton>& fields);

    SceneEvent<> unactionableEvent{this};

protected:
    /// When it is enabled, and disabled.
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

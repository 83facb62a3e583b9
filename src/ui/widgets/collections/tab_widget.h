#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Toggle;
class ToggleGroup;
} // namespace Engine

namespace Nuvo {

/// A tab of a `TabGroupWidget`: a toggle, with the model that shows its entry.
class TabWidget : public Widget {
public:
    /// Joins the group, and from then on reports whenever the toggle goes on or off.
    void Connect(const Handle<ToggleGroup>& group, Callback<> onToggled);

    Toggle& GetToggle();
    void SetToggle(bool isOn);

    static void Describe(Fields<TabWidget>& fields);

protected:
    void OnAttached() override;

private:
    void OnToggleChanged(bool) { currentCallback(); }

    Handle<Toggle> toggle;
    Callback<> currentCallback;
};

/// A page of a `TabGroupWidget`, with the model that shows its entry.
class TabPageWidget : public Widget {
protected:
    void OnAttached() override;
};

} // namespace Nuvo

#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Toggle;
class ToggleGroup;
} // namespace Engine

namespace Nuvo {

/// A tab of a `TabGroupWidget`. It shows one entry of that widget's list. The player chooses the tab with its toggle.
class TabWidget : public Widget {
public:
    /// Adds the tab's toggle to a group. From then on, calls `onToggled` whenever the toggle is switched on or off.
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

/// A page of a `TabGroupWidget`. The page and its tab show the same entry of that widget's list.
class TabPageWidget : public Widget {
protected:
    void OnAttached() override;
};

} // namespace Nuvo

/*
 * Connects a tab's toggle to the group that shows the tab's page. `Connect` joins the toggle group
 * and stores a single callback, so a repeated call replaces the callback instead of adding a
 * second one.
 */
#include "ui/widgets/collections/tab_widget.h"

#include "engine/controls/toggle.h"
#include "runtime/fields.h"

namespace Nuvo {

void TabWidget::Connect(const Handle<ToggleGroup>& group, Callback<> onToggled) {
    // Without a group, nothing is changed, and a callback from an earlier `Connect` stays in use.
    if (!group)
        return;
    if (GetToggle().Group() != group)
        GetToggle().SetGroup(group);
    currentCallback = std::move(onToggled);
    // If `Connect` was called before, this changes nothing.
    GetToggle().onValueChanged.Add({this, &TabWidget::OnToggleChanged});
}

Toggle& TabWidget::GetToggle() {
    FindUnlessSet(toggle);
    return *toggle;
}

void TabWidget::SetToggle(bool isOn) {
    GetToggle().SetIsOn(isOn);
}

void TabWidget::Describe(Fields<TabWidget>& fields) {
    fields.Inherit<Widget>().Add("toggle", &TabWidget::toggle);
}

void TabWidget::OnAttached() {
    Node().GetOrAddComponent<WidgetModel>();
}

void TabPageWidget::OnAttached() {
    Node().GetOrAddComponent<RectTransform>();
    Node().GetOrAddComponent<WidgetModel>();
}

} // namespace Nuvo

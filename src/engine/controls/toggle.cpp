#include "engine/controls/toggle.h"

#include "engine/canvas/graphic.h"
#include "runtime/fields.h"

namespace Engine {

void Toggle::SetGroup(Handle<ToggleGroup> value) {
    if (group)
        std::erase_if(group->members, [this](const Handle<Toggle>& each) { return !each || each == this; });
    group = std::move(value);
    if (group)
        group->members.emplace_back(this);
    if (isOn)
        SwitchOthersOff(/*notifies=*/true);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (!IsUsable())
        return;
    onClick.Invoke();
    SetIsOn(!isOn);
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    ShowCheckmark(/*seconds=*/0);
}

void Toggle::Switch(bool value, bool notifies) {
    // In an enabled group, only another toggle can switch this one off. It calls `Apply` directly.
    const bool mustStayOn = isOn && group && group->IsEnabled();
    if (value != isOn && !mustStayOn)
        Apply(value, notifies);
}

void Toggle::Apply(bool value, bool notifies) {
    isOn = value;
    ShowCheckmark(Colors().fadeDuration);
    if (value)
        SwitchOthersOff(notifies);
    // While the others were switched off, a listener may have changed this toggle again.
    if (notifies && isOn == value)
        onValueChanged.Invoke(value);
}

void Toggle::SwitchOthersOff(bool notifies) {
    if (!group || !group->IsEnabled())
        return;
    for (const Handle<Toggle>& other : std::vector(group->members)) {
        // Checks `isOn` each time. During this loop, a listener may switch on another toggle and so switch this one
        // off. The loop must not switch off that other toggle.
        if (isOn && other && other != this && other->isOn)
            other->Apply(/*value=*/false, notifies);
    }
}

void Toggle::ShowCheckmark(float seconds) {
    if (checkmark)
        checkmark->CrossFadeAlpha(isOn ? 1 : 0, seconds);
}

void Toggle::Describe(Fields<Toggle>& fields) {
    fields.Inherit<Selectable>()
        .Add("isOn", &Toggle::isOn)
        .Add("group", &Toggle::group)
        .Add("checkmark", &Toggle::checkmark)
        .Add("onValueChanged", &Toggle::onValueChanged)
        .Add("onClick", &Toggle::onClick);
}

} // namespace Engine

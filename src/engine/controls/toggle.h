#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Selectable, public IClickHandler {
public:
    bool IsOn() const { return isOn; }
    /// Switches the toggle on or off. In an enabled group, this can't switch off a toggle, but switching on another one
    /// does so. The `onValueChanged` of the old toggle then runs before that of the new one.
    void SetIsOn(bool value) { Switch(value, /*notifies=*/true); }
    void SetIsOnWithoutNotify(bool value) { Switch(value, /*notifies=*/false); }

    /// Returns the group of the toggle. If the XML doesn't set it, this is the nearest group above the toggle.
    const Handle<ToggleGroup>& Group() const { return group; }
    void SetGroup(Handle<ToggleGroup> value);

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { OnPointerClick({}); }

    static void Describe(Fields<Toggle>& fields);

    SceneEvent<bool> onValueChanged{this};
    /// Invoked when the player clicks the toggle, before its value changes. Also invoked if the value then stays the
    /// same.
    SceneEvent<> onClick{this};

protected:
    void OnEnable() override;

private:
    void Switch(bool value, bool notifies);
    void Apply(bool value, bool notifies);
    void SwitchOthersOff(bool notifies);
    void ShowCheckmark(float seconds);

    bool isOn = false;
    Handle<ToggleGroup> group;
    /// The graphic that is visible only while the toggle is on.
    Handle<Graphic> checkmark;
};

/// A group of toggles. Switching on one of them switches off the others. A disabled group has no effect.
class ToggleGroup : public Component {
    friend class Toggle;

    std::vector<Handle<Toggle>> members;
};

} // namespace Engine

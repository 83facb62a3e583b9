#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class ToggleGroup;

class Toggle : public Selectable, public IClickHandler {
public:
    bool IsOn() const { return isOn; }
    /// The others of its group report that they are off before it reports that it is on.
    void SetIsOn(bool value) { Switch(value, true); }
    void SetIsOnWithoutNotify(bool value) { Switch(value, false); }

    /// In data, the nearest one above it unless another is given.
    const Handle<ToggleGroup>& Group() const { return group; }
    void SetGroup(Handle<ToggleGroup> value);

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { OnPointerClick({}); }

    static void Describe(Fields<Toggle>& fields);

    SceneEvent<bool> onValueChanged{this};
    /// The player's choice, before it takes effect, and even if it changes nothing.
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
    /// Seen only while it is on.
    Handle<Graphic> checkmark;
};

/// Keeps at most one of its toggles on, which goes off only by another coming on.
class ToggleGroup : public Component {
    friend class Toggle;

    std::vector<Handle<Toggle>> members;
};

} // namespace Engine

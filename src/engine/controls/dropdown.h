#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Text;
class Toggle;

/// A choice among texts. While it is open, its list lies over all of its canvas, though beneath what is shown in front
/// of that. A tap elsewhere closes it.
class Dropdown : public Selectable, public IClickHandler {
public:
    const std::vector<std::string>& Options() const { return options; }
    /// Keeps the index where it can, and reports nothing. The list stays open only if they are the same.
    void SetOptions(std::vector<std::string> texts);
    void AddOptions(const std::vector<std::string>& texts);

    /// The index of the chosen option. Setting it clamps.
    int GetValue() const { return value; }
    void SetValue(int index);
    void SetValueWithoutNotify(int index);

    bool IsOpen() const { return static_cast<bool>(blocker); }
    void Open();
    void Close();

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { OnPointerClick({}); }
    bool OnCancel() override;
    void OnDeselect() override;

    static void Describe(Fields<Dropdown>& fields);

    SceneEvent<int> onValueChanged{this};

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnCanvasGroupChanged() override;

private:
    void AddBlocker();
    void AddItem(int index);
    void FitList();
    void Choose(int index);

    std::vector<std::string> options;
    int value = 0;
    Handle<Text> caption;
    /// Inactive while closed. Its height is the most that it takes.
    Handle<RectTransform> list;
    /// The template of an option, with a text in it: inactive, in a layout group at or beneath the list.
    Handle<Toggle> item;

    Handle<SceneNode> blocker;
    std::vector<Handle<SceneNode>> items;
    Vector2 closedOffsetMin;
    Vector2 closedOffsetMax;
};

} // namespace Engine

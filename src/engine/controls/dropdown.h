#pragma once

#include "engine/controls/selectable.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Text;
class Toggle;

/// Lets the player choose one of several texts. The open list is drawn directly in front of the dropdown's canvas. A
/// tap outside of the list closes it.
class Dropdown : public Selectable, public IClickHandler {
public:
    const std::vector<std::string>& Options() const { return options; }
    /// Replaces the options. The chosen index stays the same if possible, and `onValueChanged` isn't invoked. If the
    /// options have changed, this closes the list.
    void SetOptions(std::vector<std::string> texts);
    void AddOptions(const std::vector<std::string>& texts);

    /// Returns the index of the chosen option, or 0 if there are no options. The next two functions limit the index to
    /// the existing options.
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
    /// The rectangle with the options, which is inactive while the dropdown is closed. Its height in the XML is the
    /// greatest height that the open list can have.
    Handle<RectTransform> list;
    /// The template of an option. It must be inactive and contain a text. Its parent, which is the list or a node
    /// beneath it, must be a layout group.
    Handle<Toggle> itemTemplate;

    Handle<SceneNode> blocker;
    std::vector<Handle<SceneNode>> items;
    Vector2 closedOffsetMin;
    Vector2 closedOffsetMax;
};

} // namespace Engine

#pragma once

#include "engine/scene/scene_event.h"
#include "ui/text/abstract_native_component.h"

namespace Engine {
class Graphic;
class InputField;
} // namespace Engine

namespace Nuvo {

/// The text entry that screens talk to. The work is done by a native edit box if the bridge makes
/// one, and otherwise by the `InputField` or `EmojiInputField` that must be on the same node.
class NativeInputField final : public AbstractNativeComponent {
public:
    std::string GetText() const;
    void SetText(const std::string& value);
    /// Asks the native control; empty when that fails.
    std::string GetTextNative() const;
    bool Interactable() const;
    void SetInteractable(bool value);

    void Select();
    void ActivateInputField();
    void DeactivateInputField();

    void OnNativeEditUpdate(const ValueDictionary& message) override;

    static void Describe(Fields<NativeInputField>& fields);

    SceneEvent<std::string> onValueChanged{this};
    /// Only a native control raises these two; without one, the editor's own `onSubmit` tells of the enter key.
    SceneEvent<std::string> onSubmit{this};
    /// Whether the keyboard shows, its height in canvas units, and the seconds that it takes to move.
    SceneEvent<bool, float, float> onKeyboardChange{this};

    bool submitOnReturn = false;
    std::string fontName = "Arial";

protected:
    void CreateNative() override;
    void UpdateNativeVisibility() override;

    void OnStart() override;
    void OnDestroy() override;

private:
    InputField& Editor() const;
    void SetupWithoutNativeInput();
    void PrepareNativeEdit();
    void CreateNativeEdit();
    void DisableInterfaceInput();

    void SendText() const;
    void SendFocus(bool focus) const;
    void SetEditing(bool value);
    void EndEdit(const std::string& value);

    // The rest is used only with a native control.

    std::string text;
    bool editing = false;
    float referenceHeight = 1;
    Handle<Graphic> placeholder;
};

} // namespace Nuvo

#pragma once

#include "engine/scene/scene_event.h"
#include "ui/text/abstract_native_component.h"

namespace Engine {
class Graphic;
class InputField;
} // namespace Engine

namespace Nuvo {

/// The text input that screens use. It needs an `InputField` or an `EmojiInputField` on the same node. If native
/// controls are supported, a native edit box takes the place of that field.
class NativeInputField final : public AbstractNativeComponent {
public:
    std::string GetText() const;
    void SetText(const std::string& value);
    /// Asks the native control for its text. Returns an empty text if this fails.
    std::string GetTextNative() const;
    bool Interactable() const;
    void SetInteractable(bool value);

    void Select();
    void ActivateInputField();
    void DeactivateInputField();

    void OnNativeEditUpdate(const DictionaryRef& message) override;

    static void Describe(Fields<NativeInputField>& fields);

    SceneEvent<std::string> onValueChanged{this};
    /// This and the next event are raised only by a native control. Without one, listen to `onSubmit` of the
    /// `InputField` on this node.
    SceneEvent<std::string> onSubmit{this};
    /// The arguments are whether the keyboard is visible, its height in units of the canvas, and the duration of its
    /// movement in seconds.
    SceneEvent<bool, float, float> onKeyboardChange{this};

    bool submitOnReturn = false;
    std::string fontName = "Arial";

protected:
    void CreateNative() override;
    void UpdateNativeVisibility() override;

    void OnStart() override;
    void OnDestroy() override;

private:
    InputField& OrdinaryField() const;
    void SetupWithoutNativeInput();
    void PrepareNativeEdit();
    void CreateNativeEdit();
    void DisableInterfaceInput();

    void SendText() const;
    void SendFocus(bool focus) const;
    void SetEditing(bool value);
    void EndEdit(const std::string& value);

    // The next fields are used only with a native control.

    std::string text;
    bool editing = false;
    float canvasHeight = 1;
    Handle<Graphic> placeholder;
};

} // namespace Nuvo

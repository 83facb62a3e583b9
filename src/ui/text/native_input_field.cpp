#include "ui/text/native_input_field.h"

#include "engine/canvas/canvas.h"
#include "engine/text/input_field.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/text/emoji_text.h"

namespace Nuvo {
namespace {

struct InputFieldMessage {
    static void Describe(Fields<InputFieldMessage>& fields) {
        fields.Add("instruction", &InputFieldMessage::instruction)
            .Add("text", &InputFieldMessage::text)
            .Add("show", &InputFieldMessage::show)
            .Add("keyboardHeight", &InputFieldMessage::keyboardHeight)
            .Add("animationDuration", &InputFieldMessage::animationDuration);
    }

    std::string instruction;
    std::string text;
    bool show = false;
    /// The height of the keyboard, as a fraction of the canvas's height.
    float keyboardHeight = 0;
    float animationDuration = 0;
};

const char* AlignmentForPlugin(Alignment alignment) {
    static constexpr std::array names{"UpperLeft",   "UpperCenter", "UpperRight",  "MiddleLeft", "MiddleCenter",
                                      "MiddleRight", "LowerLeft",   "LowerCenter", "LowerRight"};
    return names.at(static_cast<size_t>(alignment));
}

} // namespace

std::string NativeInputField::GetText() const {
    return HasNativeControl() ? text : OrdinaryField().GetText();
}

void NativeInputField::SetText(const std::string& value) {
    if (!HasNativeControl())
        return OrdinaryField().SetText(value);
    text = value;
    SendText();
    // Shows or hides the placeholder, which is only visible while the text is empty.
    SetEditing(editing);
}

std::string NativeInputField::GetTextNative() const {
    const Value answer = SendPluginMessage({{"instruction", "Text_GetText"}});
    if (answer.Get("error").IsNull())
        return answer.Get("text").AsOrDefault<std::string>();
    Logging::LogError("{0}: {1}", Logging::GetLogPrefix(this), answer.Get("error"));
    return {};
}

bool NativeInputField::Interactable() const {
    return HasNativeControl() ? interactable : OrdinaryField().Interactable();
}

void NativeInputField::SetInteractable(bool value) {
    if (!HasNativeControl())
        return OrdinaryField().SetInteractable(value);
    interactable = value;
    UpdateNativeInteractability();
}

void NativeInputField::Select() {
    OrdinaryField().Select();
}

void NativeInputField::ActivateInputField() {
    HasNativeControl() ? SendFocus(/*focus=*/true) : OrdinaryField().ActivateInputField();
}

void NativeInputField::DeactivateInputField() {
    HasNativeControl() ? SendFocus(/*focus=*/false) : OrdinaryField().DeactivateInputField();
}

void NativeInputField::OnNativeEditUpdate(const DictionaryRef& data) {
    const auto message = FromValue<InputFieldMessage>(data);
    if (message.instruction == "ShowKeyboard") {
        onKeyboardChange.Invoke(message.show, message.keyboardHeight * canvasHeight, message.animationDuration);
    } else if (message.instruction == "Text_BeginEdit") {
        SetEditing(true);
    } else if (message.instruction == "Text_Change") {
        text = message.text;
        SetEditing(true); // Only makes a difference if this edit began without "Text_BeginEdit".
        onValueChanged.Invoke(message.text);
        // `InputWidget` listens to the ordinary input field instead.
        OrdinaryField().onValueChanged.Invoke(message.text);
    } else if (message.instruction == "Text_EndEdit") {
        EndEdit(message.text);
    } else if (message.instruction == "Text_Submit") {
        EndEdit(message.text);
        onSubmit.Invoke(message.text);
    }
}

void NativeInputField::OnStart() {
    const Handle<Text> label = OrdinaryField().Label();
    nativeRect = &label->GetRectTransform();
    AbstractNativeComponent::OnStart();
    if (!HasNativeControl())
        SetupWithoutNativeInput();
    // The native control has the place and size of the label. It gets them again when an `EmojiText` raises this event.
    else if (auto* emojiLabel = dynamic_cast<EmojiText*>(label.Get()))
        emojiLabel->onLayoutComplete.Add({this, [this](Handle<RectTransform>) { SendRect(); }});
}

void NativeInputField::OnDestroy() {
    SendPluginMessage({{"instruction", "Text_Remove"}});
    AbstractNativeComponent::OnDestroy();
}

InputField& NativeInputField::OrdinaryField() const {
    const Handle<InputField> editor = GetComponent<InputField>();
    if (!editor)
        throw InvalidOperationError(ToString() + " needs an InputField or an EmojiInputField on its node");
    return *editor;
}

void NativeInputField::SetupWithoutNativeInput() {
    OrdinaryField().onValueChanged.Add({this, [this](std::string value) { onValueChanged.Invoke(value); }});
}

void NativeInputField::CreateNative() {
    PrepareNativeEdit();
    CreateNativeEdit();
    DisableInterfaceInput();
}

void NativeInputField::PrepareNativeEdit() {
    canvasHeight = RootCanvas().GetRectTransform().Height();
    text = OrdinaryField().GetText();
    interactable = OrdinaryField().Interactable();
    placeholder = OrdinaryField().Placeholder();
    OrdinaryField().SetPlaceholder(nullptr);
}

void NativeInputField::CreateNativeEdit() {
    const Text& label = *OrdinaryField().Label();
    const Color color = label.GetColor();
    SendCreation({{"instruction", "Text_Create"},
                  {"textColor_r", color.r},
                  {"textColor_g", color.g},
                  {"textColor_b", color.b},
                  {"textColor_a", color.a},
                  {"font", fontName},
                  {"fontSize", label.FontSize() / canvasHeight},
                  {"contentType", EnumName(OrdinaryField().ContentType())},
                  {"align", AlignmentForPlugin(label.GetAlignment())},
                  {"multiline", OrdinaryField().IsMultiLine()},
                  {"submitOnReturn", submitOnReturn}});
}

void NativeInputField::DisableInterfaceInput() {
    OrdinaryField().SetEnabled(false);
    OrdinaryField().Label()->SetEnabled(false);
}

void NativeInputField::UpdateNativeVisibility() {
    AbstractNativeComponent::UpdateNativeVisibility();
    if (HasNativeControl() && IsNativeVisible())
        SendText();
}

void NativeInputField::SendText() const {
    SendPluginMessage({{"instruction", "Text_SetText"}, {"text", text}});
}

void NativeInputField::SendFocus(bool focus) const {
    SendPluginMessage({{"instruction", "SetFocus"}, {"focus", focus}});
}

void NativeInputField::SetEditing(bool value) {
    editing = value;
    if (placeholder)
        placeholder->SetEnabled(!editing && text.empty());
}

void NativeInputField::EndEdit(const std::string& value) {
    text = value;
    SetEditing(false);
    OrdinaryField().onEndEdit.Invoke(value);
}

void NativeInputField::Describe(Fields<NativeInputField>& fields) {
    fields.Inherit<AbstractNativeComponent>()
        .Add("submitOnReturn", &NativeInputField::submitOnReturn)
        .Add("fontName", &NativeInputField::fontName)
        .Add("onValueChanged", &NativeInputField::onValueChanged)
        .Add("onSubmit", &NativeInputField::onSubmit)
        .Add("onKeyboardChange", &NativeInputField::onKeyboardChange);
}

} // namespace Nuvo

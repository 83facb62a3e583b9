#include "engine/text/input_field.h"

#include "engine/input/event_system.h"
#include "engine/text/text.h"
#include "runtime/fields.h"
#include "runtime/unicode.h"

namespace Engine {
namespace {

CharacterValidation ValidationOf(InputContentType type) {
    switch (type) {
    case InputContentType::IntegerNumber:
    case InputContentType::Pin: return CharacterValidation::Integer;
    case InputContentType::DecimalNumber: return CharacterValidation::Decimal;
    case InputContentType::Alphanumeric: return CharacterValidation::Alphanumeric;
    case InputContentType::Name: return CharacterValidation::Name;
    case InputContentType::EmailAddress: return CharacterValidation::EmailAddress;
    default: return CharacterValidation::None;
    }
}

bool IsFreeText(InputContentType type) {
    return type == InputContentType::Standard || type == InputContentType::Autocorrected;
}

} // namespace

void InputField::SetText(std::string_view value) {
    const std::string before = text;
    SetTextWithoutNotify(value);
    if (text == before)
        return;
    // If the player cancels the edit, the field returns to this new text. It must not return to the previous one, which
    // may be a message that has already been sent.
    textBeforeEditing = text;
    onValueChanged.Invoke(text);
}

void InputField::SetTextWithoutNotify(std::string_view value) {
    if (value == text)
        return;
    const std::string allowed = WithoutForbiddenCharacters(value);
    // Characters that the validation then rejects count toward `characterLimit`, too.
    const std::string shortened = Utf16Substring(allowed, 0, characterLimit > 0 ? characterLimit : INT32_MAX);
    editor.SetUnits(AcceptedPart(shortened, /*textAround=*/{}, /*position=*/0));
    text = FromUtf16(editor.Units());
    // In a field with a validation, the caret goes to the end, as if the text had been typed.
    if (HasValidation())
        editor.MoveTo(editor.Length());
    UpdateLabel();
}

void InputField::SetPlaceholder(Handle<Graphic> value) {
    placeholder = std::move(value);
    UpdateLabel();
}

void InputField::SetContentType(InputContentType value) {
    contentType = value;
    if (value == InputContentType::Custom)
        return;
    validation = ValidationOf(value);
    masked = value == InputContentType::Password || value == InputContentType::Pin;
    if (!IsFreeText(value))
        lineType = InputLineType::SingleLine;
    UpdateLabel();
}

// A content type stands for certain settings of the next three functions. When one of these settings is changed, the
// type no longer describes the field, so it becomes `Custom`.

void InputField::SetLineType(InputLineType value) {
    const bool hasChanged = std::exchange(lineType, value) != value;
    // Free text can have any line type.
    if (hasChanged && !IsFreeText(contentType))
        contentType = InputContentType::Custom;
    UpdateLabel();
}

void InputField::SetValidation(CharacterValidation value) {
    if (std::exchange(validation, value) != value)
        contentType = InputContentType::Custom;
}

void InputField::SetMasked(bool value) {
    if (std::exchange(masked, value) != value)
        contentType = InputContentType::Custom;
    UpdateLabel();
}

void InputField::SetSelection(int anchor, int caretPosition) {
    editor.Select(anchor, caretPosition);
    UpdateLabel();
}

void InputField::ActivateInputField() {
    wantsFocus = label && IsUsable();
}

void InputField::DeactivateInputField() {
    wantsFocus = false;
    EndEditing();
}

void InputField::BeginEditing() {
    Select();
    isFocused = true;
    wasCanceled = false;
    textBeforeEditing = text;
    Input::SetTyping(true);
    SelectAll();
}

void InputField::EndEditing() {
    if (!std::exchange(isFocused, false))
        return;
    Input::SetTyping(false);
    composition.clear();
    dragPoint.reset();
    // Removes the selection, and shows the beginning of the text again.
    SetCaretPosition(0);
    if (wasCanceled)
        SetText(textBeforeEditing);
    // This also reports the end of a cancelled edit.
    if (Interactable())
        onEndEdit.Invoke(text);
}

void InputField::OnSelect() {
    Selectable::OnSelect();
    ActivateInputField();
}

void InputField::OnDeselect() {
    Selectable::OnDeselect();
    DeactivateInputField();
}

void InputField::OnSubmit() {
    if (!isFocused)
        ActivateInputField();
}

bool InputField::OnCancel() {
    // If the field uses the key, the edit ends later in this frame, when `OnUpdate` handles the same keystroke.
    return isFocused && !EventSystem::IsCovered(Node());
}

void InputField::OnCreate() {
    Selectable::OnCreate();
    for (const Handle<Text>& candidate : Node().GetComponentsInChildren<Text>(Inactive::Include)) {
        if (!label && candidate.Get() != placeholder.Get())
            label = candidate;
    }
    // Sets the initial text again, so that a text from a data file is validated, too. `text` is emptied first, because
    // setting an unchanged text does nothing.
    const std::string initialText = std::exchange(text, {});
    SetTextWithoutNotify(initialText);
}

void InputField::OnEnable() {
    Selectable::OnEnable();
    UpdateLabel();
}

void InputField::OnDisable() {
    DeactivateInputField();
    Selectable::OnDisable();
}

void InputField::OnUpdate() {
    if (!label || !IsUsable())
        DeactivateInputField();
    const bool hasInput = !Input::Keystrokes().empty() || !Input::Composition().empty();
    // `IsCovered` is slow, so it is only called if there is input.
    const bool ignoresInput = isFocused && hasInput && EventSystem::IsCovered(Node());
    for (const Keystroke& keystroke : Input::Keystrokes()) {
        // A keystroke can end the edit. The field then ignores the following ones.
        if (isFocused && !ignoresInput)
            ProcessKeystroke(keystroke);
    }
    if (!isFocused)
        return;
    const std::u16string newComposition = readOnly || ignoresInput ? std::u16string() : ToUtf16(Input::Composition());
    const bool hasChanged = std::exchange(composition, newComposition) != newComposition;
    if (hasChanged)
        UpdateLabel();
    ExtendSelectionTowardDrag();
}

void InputField::OnLateUpdate() {
    if (wantsFocus && !isFocused && IsUsable())
        BeginEditing();
    wantsFocus = false;
    if (label && label->LocalRect().Size() != labelSizeAtLastUpdate)
        UpdateLabel();
    else if (isFocused)
        UpdateCaret();
}

void InputField::Describe(Fields<InputField>& fields) {
    fields.Inherit<Selectable>()
        .Add("text", &InputField::text)
        .Add("label", &InputField::label)
        .Add("placeholder", &InputField::placeholder)
        .Property("characterLimit", &InputField::CharacterLimit, &InputField::SetCharacterLimit)
        .Add("readOnly", &InputField::readOnly)
        .Property("contentType", &InputField::ContentType, &InputField::SetContentType)
        .Property("lineType", &InputField::LineType, &InputField::SetLineType)
        .Property("validation", &InputField::Validation, &InputField::SetValidation)
        .Property("masked", &InputField::IsMasked, &InputField::SetMasked)
        .Add("validator", &InputField::validator)
        .Add("caretColor", &InputField::caretColor)
        .Add("onValueChanged", &InputField::onValueChanged)
        .Add("onSubmit", &InputField::onSubmit)
        .Add("onEndEdit", &InputField::onEndEdit);
}

} // namespace Engine

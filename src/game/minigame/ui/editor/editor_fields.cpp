/*
 * Connects the input controls of the editor's forms to callbacks that the form's owner assigns. In
 * each interactive element, `OnCreate` subscribes to the control, `Setup` fills in the title and
 * the current value, and a user's edit then reaches the element's callback in converted form. The
 * callbacks are looked up when the event arrives, so they can be assigned or replaced after
 * `OnCreate`. Values set by code use the `WithoutNotify` setters, so that filling a form doesn't
 * count as an edit.
 */
#include "game/minigame/ui/editor/editor_fields.h"

#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "engine/text/text.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Pellory {

using DropdownField = MiniGameDropdownField;
using FoldoutField = MiniGameFoldoutField;
using FloatField = MiniGameFloatField;
using Vector2Field = MiniGameVector2Field;

void MiniGameLabelField::Describe(Fields<MiniGameLabelField>& fields) {
    fields.Inherit<PoolableObject>().Add("label", &MiniGameLabelField::label);
}

void MiniGameLabelField::Setup(const std::string& text, std::optional<Color> color) {
    label->SetText(text);
    // Without a color, the label keeps its current one, even if that came from an earlier `Setup`.
    if (color)
        label->SetColor(*color);
}

void MiniGameButton::Describe(Fields<MiniGameButton>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("button", &MiniGameButton::button);
}

void MiniGameButton::OnCreate() {
    // Invokes a copy, so that the running callback isn't destroyed if it replaces `OnTriggered`.
    button->onClick.Add({this, [this] { Callback<>(OnTriggered).InvokeIfSet(); }});
}

void DropdownField::Describe(Fields<DropdownField>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("dropdown", &DropdownField::dropdown);
}

void DropdownField::OnCreate() {
    dropdown->onValueChanged.Add({this, &DropdownField::OnDropdownUpdated});
}

// Lists the members by ascending value, and keeps their values in `values` at the same indexes,
// because the dropdown only knows indexes. For `TutorialStoryType`, the values are 0, 1, 10, 20,
// 21, 22: the value 20 selects index 3, and choosing index 2 reports 10.
void DropdownField::SetupEnum(const std::string& text, const EnumNames& names, int value) {
    Setup(text);
    std::vector<EnumNames::Member> members(names.Members().begin(), names.Members().end());
    std::ranges::sort(members, {}, &EnumNames::Member::value);
    std::vector<std::string> options;
    // A repeated setup would otherwise append to the old values, and the indexes would no longer
    // match the options.
    values.clear();
    for (const EnumNames::Member& member : members) {
        options.emplace_back(member.name);
        values.push_back(member.value);
    }
    dropdown->SetOptions(options);
    // `value` must belong to a member. For any other value, the index would be one past the last
    // option.
    dropdown->SetValueWithoutNotify(static_cast<int>(std::ranges::find(values, value) - values.begin()));
}

void MiniGameTextField::Describe(Fields<MiniGameTextField>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("input", &MiniGameTextField::input);
}

void MiniGameTextField::OnCreate() {
    // Passes the text on unchecked, even if it is empty.
    input->onEndEdit.Add({this, [this](const std::string& text) { OnUpdated.InvokeIfSet(text); }});
}

void MiniGameTextField::Setup(const std::string& text, const std::string& inputText) {
    Setup(text);
    SetInput(inputText);
}

void MiniGameTextField::SetInput(const std::string& text) {
    input->SetTextWithoutNotify(text);
}

void FloatField::Describe(Fields<FloatField>& fields) {
    fields.Inherit<MiniGameLabelField>().Add("input", &FloatField::input);
}

void FloatField::OnCreate() {
    input->onEndEdit.Add({this, [this](const std::string&) { OnTextSubmitted(); }});
}

void FloatField::Setup(const std::string& text, const std::string& inputText) {
    Setup(text);
    SetInput(inputText);
}

void FloatField::SetInput(const std::string& text) {
    input->SetTextWithoutNotify(text);
}

std::optional<float> FloatField::NumberIn(const InputField& field) {
    const std::optional<float> number = TryParse<float>(field.GetText());
    // Rejects "nan" and "inf", which `TryParse` accepts. A run with such a duration would never end.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

// Input that isn't a finite number stays in the field, but isn't reported, so the receiver keeps
// its previous number.
void FloatField::OnTextSubmitted() {
    if (const std::optional<float> number = NumberIn(*input))
        OnUpdated.InvokeIfSet(*number);
}

void Vector2Field::Describe(Fields<Vector2Field>& fields) {
    fields.Inherit<MiniGameFloatField>().Add("secondInput", &Vector2Field::secondInput);
}

void Vector2Field::OnCreate() {
    // Subscribes to the first input. That handler calls the virtual `OnTextSubmitted`, so an edit
    // of either input ends in the override below.
    MiniGameFloatField::OnCreate();
    secondInput->onEndEdit.Add({this, [this](const std::string&) { OnTextSubmitted(); }});
}

void Vector2Field::Setup(const std::string& text, Vector2 value) {
    MiniGameFloatField::Setup(text, ToText(value.x));
    secondInput->SetTextWithoutNotify(ToText(value.y));
}

// Reads both inputs whichever was edited: changing the first number of (1, 2) to 3 reports (3, 2).
// The inherited `OnUpdated` isn't called for a pair.
void Vector2Field::OnTextSubmitted() {
    const std::optional<float> first = NumberIn(*input), second = NumberIn(*secondInput);
    if (first && second)
        OnPairUpdated.InvokeIfSet({*first, *second});
}

void FoldoutField::Describe(Fields<FoldoutField>& fields) {
    fields.Inherit<MiniGameLabelField>()
        .Add("header", &FoldoutField::header)
        .Add("icon", &FoldoutField::icon)
        .Add("container", &FoldoutField::container);
}

void FoldoutField::OnCreate() {
    header->onClick.Add({this, &FoldoutField::Toggle});
}

void FoldoutField::Setup(const std::string& text, std::optional<Color> color) {
    MiniGameLabelField::Setup(text, color);
    // Unfolds the section without calling `onUpdated`, which only `Toggle` does.
    Show(true);
}

void FoldoutField::Toggle() {
    Show(!IsUnfolded());
    // Comes after `Show`, so that the callback already sees the new state in `IsUnfolded`.
    onUpdated.InvokeIfSet();
}

// The container's active flag is the only record of the folded state, so the icon must be turned
// together with it.
void FoldoutField::Show(bool isShown) {
    container->SetActive(isShown);
    icon->SetLocalEulerAngles({0, 0, isShown ? 0.0f : 90.0f});
}

// A new element class must be added here too, so that the type registry knows it.
const Registration editorFields([](TypeRegistry& types) {
    types.Add<MiniGameLabelField>()
        .Add<MiniGameButton>()
        .Add<MiniGameDropdownField>()
        .Add<MiniGameTextField>()
        .Add<MiniGameFloatField>()
        .Add<MiniGameVector2Field>()
        .Add<MiniGameFoldoutField>();
});

} // namespace Pellory

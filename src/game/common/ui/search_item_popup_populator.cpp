/*
 * Runs a popup with one text field, whose callback decides whether the popup may close. Submitting
 * the field and calling the registered method "DoSearch" take the same path. Each change of the
 * text refreshes "has_input_value", but only between `OnEnable` and `OnDisable`, while the
 * listeners are attached.
 */
#include "game/common/ui/search_item_popup_populator.h"

#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {

ListRef SearchItemPopupPopulator::BuildArgs(const std::string& title, const std::string& description,
                                            const ConfirmCallback& onConfirm) {
    return {title, description, onConfirm};
}

void SearchItemPopupPopulator::DoSearch() {
    // The trimmed text also replaces what the field shows, so " ab " becomes "ab". An empty text
    // is passed on as well, and the callback must deal with it.
    const std::string text(Trim(inputField->GetText()));
    inputField->SetText(text);
    if (confirmCallback && confirmCallback(text))
        DismissView();
}

void SearchItemPopupPopulator::ClearInputField() {
    inputField->SetText("");
}

void SearchItemPopupPopulator::Describe(Fields<SearchItemPopupPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("inputField", &SearchItemPopupPopulator::inputField);
}

void SearchItemPopupPopulator::RuntimeSetup(const ListRef& args) {
    Value title;
    Value description;
    ReadArguments(args, title, description, confirmCallback);
    widgetData["page_title"] = title;
    widgetData["page_description"] = description;
}

void SearchItemPopupPopulator::OnEnable() {
    inputField->onSubmit.Add({this, &SearchItemPopupPopulator::OnSubmitInputField});
    inputField->onValueChanged.Add({this, &SearchItemPopupPopulator::OnInputFieldChanged});
    // The field may already contain text before the first change is reported, so the flag needs a
    // value now.
    UpdateClearButtonVisibility();
}

void SearchItemPopupPopulator::OnDisable() {
    // The field may already be destroyed when the popup is torn down.
    if (!inputField)
        return;
    inputField->onSubmit.Remove({this, &SearchItemPopupPopulator::OnSubmitInputField});
    inputField->onValueChanged.Remove({this, &SearchItemPopupPopulator::OnInputFieldChanged});
}

void SearchItemPopupPopulator::UpdateClearButtonVisibility() {
    widgetData["has_input_value"] = !inputField->GetText().empty();
    SetDirty();
}

const Registration searchItemPopupPopulator([](TypeRegistry& types) {
    types.Add<SearchItemPopupPopulator>()
        .Method("DoSearch", &SearchItemPopupPopulator::DoSearch)
        .Method("ClearInputField", &SearchItemPopupPopulator::ClearInputField);
});

} // namespace Pellory

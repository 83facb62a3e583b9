#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Connects a text field to the widget data. The populator's callbacks receive the arguments from the widget data, and
/// then the text of the field.
class AbstractInputWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    virtual std::string GetText() const = 0;
    virtual void SetText(const std::string& text) = 0;
    virtual void SetInteractable(bool interactable) = 0;

    void OnInputSubmitted();
    void OnValueChanged();
    void OnEndEdit();

    static void Describe(Fields<AbstractInputWidget>& fields);

    WidgetDataKey textDataKey;
    WidgetDataKey interactableDataKey;
    std::string onInputSubmittedMethodKey;
    WidgetDataKey inputSubmittedArgsDataKey;
    std::string onValueChangedMethodKey;
    WidgetDataKey valueChangedArgsDataKey;
    std::string onEndEditMethodKey;
    WidgetDataKey endEditArgsDataKey;

protected:
    /// Stores the text in the widget data, and calls the populator's callback for changes if there is one.
    void OnFieldChanged(const std::string& text);

private:
    void UpdateText();
    void UpdateInteractable();
    void Report(std::string_view fieldName, const std::string& methodKey, const WidgetDataKey& argsKey);
};

} // namespace Nuvo

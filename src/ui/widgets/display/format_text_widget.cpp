#include "ui/widgets/display/format_text_widget.h"

#include "engine/text/text.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {

void AbstractFormatTextWidget::Describe(Fields<AbstractFormatTextWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("keys", &AbstractFormatTextWidget::textDataKeys)
        .Add("format", &AbstractFormatTextWidget::outputText)
        .Add("skipLoggingOnMissingData", &AbstractFormatTextWidget::skipLoggingOnMissingData)
        .Add("onTextUpdate", &AbstractFormatTextWidget::onTextUpdate);
}

void AbstractFormatTextWidget::OnEnable() {
    ObserveModel<&AbstractFormatTextWidget::UpdateText>();
    // Updates the text now, because the data may have changed while the widget was hidden.
    if (widgetModel && widgetModel->GetPopulator() && HasAllKeys())
        UpdateText();
}

void AbstractFormatTextWidget::OnDisable() {
    StopObservingModel<&AbstractFormatTextWidget::UpdateText>();
}

bool AbstractFormatTextWidget::HasAllKeys() const {
    return std::ranges::all_of(textDataKeys,
                               [&](const WidgetDataKey& key) { return widgetModel->ContainsKey(key.keyAsString); });
}

void AbstractFormatTextWidget::UpdateText() {
    // Doesn't update the text while this widget is hidden. For example, a `VisibilityWidget` may just have hidden it,
    // because the data no longer contains the keys for this text.
    if (!IsActiveAndEnabled() || (skipLoggingOnMissingData && !HasAllKeys()))
        return;
    std::vector<Value> values;
    for (const WidgetDataKey& key : textDataKeys) {
        const std::optional<Value> value = ReadKeyOrLogError(/*nameInLog=*/"TextWidget", key);
        if (!value)
            return;
        values.push_back(*value);
    }
    const std::string pattern(outputText); // A text such as "Level {0}", translated if possible.
    const std::string text = FormatValues(pattern, values);
    if (text == shownText)
        return;
    SetText(text);
    const std::string previousText = shownText.value_or("");
    shownText = text;
    onTextUpdate.Invoke(previousText, text);
}

void FormatPlainTextWidget::SetText(const std::string& text) {
    textComponent->SetText(text);
}

void FormatPlainTextWidget::Describe(Fields<FormatPlainTextWidget>& fields) {
    fields.Inherit<AbstractFormatTextWidget>().Add("label", &FormatPlainTextWidget::textComponent);
}

void FormatPlainTextWidget::Wire(FormatPlainTextWidget& widget) {
    widget.FindUnlessSet(widget.textComponent);
}

} // namespace Nuvo

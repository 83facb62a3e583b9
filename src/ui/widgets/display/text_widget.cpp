/*
 * Turns one value of the widget data into text, shows it, and tells listeners about the old and
 * the new text. The abstract class observes the key while it is enabled, and leaves the display to
 * SetText, which PlainTextWidget implements with a text component.
 */
#include "ui/widgets/display/text_widget.h"

#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Nuvo {

void AbstractTextWidget::Describe(Fields<AbstractTextWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &AbstractTextWidget::textDataKey)
        .Add("skipLoggingOnMissingData", &AbstractTextWidget::skipLoggingOnMissingData)
        .Add("onTextUpdate", &AbstractTextWidget::onTextUpdate);
}

void AbstractTextWidget::OnEnable() {
    ObserveKey<&AbstractTextWidget::UpdateText>(textDataKey);
}

void AbstractTextWidget::OnDisable() {
    StopObservingKey<&AbstractTextWidget::UpdateText>(textDataKey);
}

void AbstractTextWidget::UpdateText() {
    // The option silences only a missing key. If the key exists, the code below runs whatever its
    // value is.
    if (skipLoggingOnMissingData && !widgetModel->ContainsKey(textDataKey.keyAsString))
        return;
    if (const std::optional<Value> value = ReadKeyOrLogError(/*nameInLog=*/"TextWidget", textDataKey)) {
        const std::string text = value->ToString();
        SetText(text);
        // Stored before the event, so that a listener that causes another update gets the right
        // old text. After "5" and then "6", listeners get "5" and "6"; the first update has an
        // empty old text. Direct calls of SetText are not recorded here.
        const std::string previousText = std::exchange(oldTextString, text);
        onTextUpdate.Invoke(previousText, text);
    }
}

void PlainTextWidget::SetText(const std::string& text) {
    textComponent->SetText(text);
}

void PlainTextWidget::Describe(Fields<PlainTextWidget>& fields) {
    fields.Inherit<AbstractTextWidget>().Add("label", &PlainTextWidget::textComponent);
}

void PlainTextWidget::Wire(PlainTextWidget& widget) {
    widget.FindUnlessSet(widget.textComponent);
}

} // namespace Nuvo

#include "ui/widgets/text/rich_text_widgets.h"

#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Nuvo {

void RichTextStyleWidget::Setup(const ListRef&) {
    // Stores the label's original font style only once. If `Setup` runs again, the label may already have the font
    // style that this widget sets.
    if (!text)
        LogProblem("RichTextStyleWidget", "does not have a label to style!");
    else if (!originalStyle)
        originalStyle = text->GetFontStyle();
}

void RichTextStyleWidget::Describe(Fields<RichTextStyleWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &RichTextStyleWidget::contentDataKey)
        .Add("label", &RichTextStyleWidget::text)
        .Add("style", &RichTextStyleWidget::style);
}

void RichTextStyleWidget::Wire(RichTextStyleWidget& widget) {
    widget.FindUnlessSet(widget.text);
}

void RichTextStyleWidget::OnEnable() {
    ObserveKey<&RichTextStyleWidget::UpdateStyle>(contentDataKey);
}

void RichTextStyleWidget::OnDisable() {
    StopObservingKey<&RichTextStyleWidget::UpdateStyle>(contentDataKey);
}

void RichTextStyleWidget::UpdateStyle(const Value& value) {
    if (originalStyle)
        text->SetFontStyle(value.As<bool>() ? style : *originalStyle);
}

} // namespace Nuvo

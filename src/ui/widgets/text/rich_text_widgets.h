#pragma once

#include "engine/text/font_family.h"
#include "ui/widgets/display/format_text_widget.h"
#include "ui/widgets/display/text_widget.h"
#include "ui/widgets/input/input_widget.h"

namespace Nuvo {

// The engine's label and text field can show both plain and rich text, so the next three classes add nothing to their
// base classes.

class RichTextWidget final : public PlainTextWidget {};
class RichFormatTextWidget final : public FormatPlainTextWidget {};
class RichTextInputWidget final : public InputWidget {};

/// Gives a label another font style while a value in the widget data is true.
class RichTextStyleWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<RichTextStyleWidget>& fields);
    static void Wire(RichTextStyleWidget& widget);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateStyle(const Value& value);

    Handle<Text> text;
    FontStyle style = FontStyle::Bold;
    WidgetDataKey contentDataKey;
    std::optional<FontStyle> originalStyle;
};

} // namespace Nuvo

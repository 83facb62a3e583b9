#pragma once

#include "engine/text/font_family.h"
#include "ui/widgets/display/format_text_widget.h"
#include "ui/widgets/display/text_widget.h"
#include "ui/widgets/input/input_widget.h"

namespace Nuvo {

// The engine has one label and one field, for plain and rich text alike, so these three add nothing.

class RichTextWidget final : public PlainTextWidget {};
class RichFormatTextWidget final : public FormatPlainTextWidget {};
class RichTextInputWidget final : public InputWidget {};

/// Gives a label another font style for as long as a truth value holds.
class RichTextStyleWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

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

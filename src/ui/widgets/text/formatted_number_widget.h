#pragma once

#include "engine/tween/tween.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "ui/widgets/widget.h"

namespace Engine {
class Text;
}

namespace Nuvo {

NAMED_ENUM(FormattedNumberType, Integer, DecimalFraction);

/// Shows a number in a form that is easy to read, such as "1.5k". With `countSeconds`, it counts from the old number to
/// the new one.
class FormattedNumberWidget : public Widget {
public:
    using NumberType = FormattedNumberType;

    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<FormattedNumberWidget>& fields);
    static void Wire(FormattedNumberWidget& widget);

private:
    void UpdateNumber(const Value& value);
    void Show(const Value& value);
    std::string FormatNumber(const Value& value) const;

    WidgetDataKey numberDataKey;
    Handle<Text> textComponent;
    NumberType numberType = NumberType::Integer;
    IndexToNameOfNumberMapping numberAbbreviationCutoff = IndexToNameOfNumberMapping::NONE;
    /// Whether a shortened whole number, such as "1.5k", is never rounded up.
    bool truncateFractionalComponent = false;
    /// A text in which "{0}" is replaced by the number. If it is empty, only the number is shown.
    LocalizedString additionalFormatString;
    float countSeconds = 0;

    /// The number that is shown at the moment. Null before the first number.
    std::optional<double> shownNumber;
    double targetNumber = 0;
    Tween countTween;
};

} // namespace Nuvo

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

/// Shows a number as the player reads it, such as "1.5k", and may count to a new one.
class FormattedNumberWidget : public Widget {
public:
    using NumberType = FormattedNumberType;

    void Setup(const ValueList& arguments = {}) override;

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
    bool truncateFractionalComponent = false;
    /// With "{0}" for the number.
    LocalizedString additionalFormatString;
    float countSeconds = 0;

    /// None before the first number.
    std::optional<double> shown;
    double target = 0;
    Tween count;
};

} // namespace Nuvo

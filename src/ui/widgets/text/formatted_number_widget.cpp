#include "ui/widgets/text/formatted_number_widget.h"

#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {
namespace {

int64_t ToWholeNumber(const Value& value) {
    return value.IsInteger() ? value.As<int64_t>()
                             : SaturatingCast<int64_t>(RoundHalfToEven(WidgetUtils::ToDouble(value)));
}

} // namespace

void FormattedNumberWidget::Setup(const ListRef&) {
    ObserveKey<&FormattedNumberWidget::UpdateNumber>(numberDataKey);
}

void FormattedNumberWidget::Describe(Fields<FormattedNumberWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &FormattedNumberWidget::numberDataKey)
        .Add("label", &FormattedNumberWidget::textComponent)
        .Add("numberType", &FormattedNumberWidget::numberType)
        .Add("shortenFrom", &FormattedNumberWidget::numberAbbreviationCutoff)
        .Add("truncate", &FormattedNumberWidget::truncateFractionalComponent)
        .Add("format", &FormattedNumberWidget::additionalFormatString)
        .Add("countSeconds", &FormattedNumberWidget::countSeconds);
}

void FormattedNumberWidget::Wire(FormattedNumberWidget& widget) {
    widget.FindUnlessSet(widget.textComponent);
}

void FormattedNumberWidget::UpdateNumber(const Value& value) {
    const double number = WidgetUtils::ToDouble(value);
    // If the label is already counting to this number, the animation simply continues. This happens because the widget
    // is also notified when only other data has changed.
    if (countTween && number == targetNumber)
        return;
    countTween.Kill();
    targetNumber = number;
    if (countSeconds <= 0 || !shownNumber || *shownNumber == number)
        return Show(value);
    const auto showStep = [this, value, from = *shownNumber](float share) {
        Show(share < 1 ? Value(std::lerp(from, targetNumber, static_cast<double>(share))) : value);
    };
    countTween = Tweens::Between(0.0f, 1.0f, countSeconds, {this, showStep});
}

void FormattedNumberWidget::Show(const Value& value) {
    shownNumber = WidgetUtils::ToDouble(value);
    const std::string number = FormatNumber(value);
    textComponent->SetText(additionalFormatString.IsEmpty() ? number : Format(additionalFormatString, number));
}

std::string FormattedNumberWidget::FormatNumber(const Value& value) const {
    // A `NameOfNumber` is a magnitude, such as thousand or million.
    const NameOfNumber shortenFrom = LocalizationUtility::GetNameOfNumber(numberAbbreviationCutoff);
    switch (numberType) {
    case NumberType::Integer:
        // If the number is shortened, as in "1.5k", it can have a fraction to truncate.
        return LocalizationUtility::FormatDecimal(ToWholeNumber(value), shortenFrom,
                                                  /*truncated=*/truncateFractionalComponent);
    case NumberType::DecimalFraction:
        return LocalizationUtility::FormatDouble(WidgetUtils::ToDouble(value), shortenFrom);
    }
    throw ArgumentOutOfRangeError(Format("Unknown number type {0}", numberType));
}

} // namespace Nuvo

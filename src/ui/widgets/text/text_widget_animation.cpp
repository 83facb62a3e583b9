#include "ui/widgets/text/text_widget_animation.h"

#include "engine/frame/frame_time.h"
#include "engine/text/text.h"
#include "foundation/localization/localization_utility.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/random.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/widgets/display/format_text_widget.h"
#include "ui/widgets/display/text_widget.h"

namespace Nuvo {

void TextWidgetAnimation::OnTextUpdate(std::string oldText, std::string newText) {
    StopRoutine(textUpdateRoutine);
    textUpdateRoutine = StartRoutine(Animate(std::move(oldText), std::move(newText)));
}

void TextWidgetAnimation::Describe(Fields<TextWidgetAnimation>& fields) {
    fields.Add("label", &TextWidgetAnimation::textComponent);
}

void TextWidgetAnimation::Wire(TextWidgetAnimation& animation) {
    if (!animation.textComponent)
        animation.textComponent = animation.GetComponentInChildren<Text>(Inactive::Include);
    if (const auto widget = animation.GetComponent<AbstractTextWidget>())
        widget->onTextUpdate.Add({&animation, &TextWidgetAnimation::OnTextUpdate});
    if (const auto widget = animation.GetComponent<AbstractFormatTextWidget>())
        widget->onTextUpdate.Add({&animation, &TextWidgetAnimation::OnTextUpdate});
}

void TextWidgetAnimation::Write(std::string text) const {
    if (textComponent)
        textComponent->SetText(std::move(text));
}

void TextWidgetCountAnimation::Describe(Fields<TextWidgetCountAnimation>& fields) {
    fields.Inherit<TextWidgetAnimation>()
        .Add("prefix", &TextWidgetCountAnimation::customPrefix)
        .Add("suffix", &TextWidgetCountAnimation::customSuffix)
        .Add("duration", &TextWidgetCountAnimation::duration)
        .Add("numberType", &TextWidgetCountAnimation::numberType)
        .Add("shortenDecimal", &TextWidgetCountAnimation::shortenDecimal)
        .Add("shortenToKilo", &TextWidgetCountAnimation::shortenToKilo);
}

Routine TextWidgetCountAnimation::Animate(std::string oldText, std::string newText) {
    const std::optional<double> oldNumber = TryParse<double>(oldText);
    const std::optional<double> newNumber = TryParse<double>(newText);
    if (!oldNumber || !newNumber)
        co_return;
    // Begins with the number that the last animation, if any, has reached. If it was interrupted, this may not be
    // `oldNumber`.
    const double from = currentNumber.value_or(*oldNumber);
    for (const double start = Time::GameTime(); Time::GameTime() < start + duration;) {
        Show(std::lerp(from, *newNumber, (Time::GameTime() - start) / duration));
        co_await NextFrame();
    }
    // A `double` can't hold every large integer, so the final number is also read as an integer.
    Show(*newNumber, /*exactNumber=*/TryParse<int64_t>(newText));
}

void TextWidgetCountAnimation::Show(double number, std::optional<int64_t> exactNumber) {
    currentNumber = number;
    const int64_t roundedNumber = exactNumber.value_or(SaturatingCast<int64_t>(RoundHalfToEven(number)));
    // With `FLOAT`, a final number that is an integer isn't written as a `float`, which could lose digits.
    const bool isExactFloat = exactNumber && numberType == NumberType::FLOAT;
    Write(customPrefix + (isExactFloat ? ToText(roundedNumber) : FormatNumber(number, roundedNumber)) + customSuffix);
}

std::string TextWidgetCountAnimation::FormatNumber(double number, int64_t roundedNumber) const {
    constexpr double basisPointsPerWhole = 10'000;
    // `shortenDecimal` shortens numbers from a million on, as in "1.23M". With `shortenToKilo`, this begins at a
    // thousand.
    switch (numberType) {
    case NumberType::FORMATTED_INT:
        return LocalizationUtility::FormatDecimal(roundedNumber, shortenDecimal, shortenToKilo);
    case NumberType::FLOAT: return ToText(static_cast<float>(number));
    case NumberType::FORMATTED_FLOAT: return LocalizationUtility::FormatDouble(number, shortenDecimal, shortenToKilo);
    case NumberType::PERCENT:
        return LocalizationUtility::FormatPercentage(static_cast<float>(number / basisPointsPerWhole));
    default: return ToText(roundedNumber);
    }
}

void TextWidgetMatrixAnimation::Describe(Fields<TextWidgetMatrixAnimation>& fields) {
    fields.Inherit<TextWidgetAnimation>()
        .Add("letterDuration", &TextWidgetMatrixAnimation::letterChangeDurationRange)
        .Add("newTextOnly", &TextWidgetMatrixAnimation::newTextOnly)
        .Add("digitsOnly", &TextWidgetMatrixAnimation::digitsOnly);
}

Routine TextWidgetMatrixAnimation::Animate(std::string oldText, std::string newText) {
    Write(oldText);
    line = ToUtf16(oldText);
    // Unless `newTextOnly` is true, removes the old letters one by one, beginning with the last one.
    for (size_t remaining = newTextOnly ? 0 : line.size(); remaining > 0; --remaining)
        co_await Flicker(remaining - 1, u' ');

    const std::u16string letters = ToUtf16(newText);
    line.assign(letters.size(), u' ');
    for (size_t position = 0; position < letters.size(); ++position)
        co_await Flicker(position, letters[position]);
    Write(newText); // `Flicker` hasn't shown the last letter yet.
}

Routine TextWidgetMatrixAnimation::Flicker(size_t position, char16_t finalLetter) {
    Random& random = Random::Shared();
    const double end = Time::GameTime() + random.Range(letterChangeDurationRange.x, letterChangeDurationRange.y);
    while (Time::GameTime() < end) {
        // With letters, the range also contains the signs between '9' and 'A', such as '?'.
        line[position] = static_cast<char16_t>(random.Range('0', digitsOnly ? '9' : 'Z'));
        Write(FromUtf16(line));
        co_await NextFrame();
    }
    line[position] = finalLetter; // The next `Write` shows it. After the last letter, `Animate` calls `Write`.
}

} // namespace Nuvo

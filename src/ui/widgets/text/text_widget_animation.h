#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Animates a label when its text is updated. It works by itself for a text widget on the same node. For a widget on
/// another node, the XML must call `OnTextUpdate` in the widget's event `onTextUpdate`.
class TextWidgetAnimation : public Component {
public:
    void OnTextUpdate(std::string oldText, std::string newText);

    static void Describe(Fields<TextWidgetAnimation>& fields);
    static void Wire(TextWidgetAnimation& animation);

protected:
    virtual Routine Animate(std::string oldText, std::string newText) = 0;
    void Write(std::string text) const;

private:
    Handle<Text> textComponent;
    Ref<RunningRoutine> textUpdateRoutine;
};

/// How `TextWidgetCountAnimation` writes a number. With `PERCENT`, the number is in basis points, of which 10,000 are
/// 100 %.
NAMED_ENUM(CountedNumberType, INT, FORMATTED_INT, FLOAT, FORMATTED_FLOAT, PERCENT);

/// Counts from the old number to the new one. Does nothing if the old or the new text is not a number.
class TextWidgetCountAnimation final : public TextWidgetAnimation {
public:
    using NumberType = CountedNumberType;

    static void Describe(Fields<TextWidgetCountAnimation>& fields);

private:
    Routine Animate(std::string oldText, std::string newText) override;
    /// Shows a number. `exactNumber` is the same number as an integer, because a `double` cannot hold every large
    /// integer exactly.
    void Show(double number, std::optional<int64_t> exactNumber = {});
    std::string FormatNumber(double number, int64_t roundedNumber) const;

    std::string customPrefix;
    std::string customSuffix;
    float duration = 1;
    NumberType numberType = NumberType::INT;
    /// Whether `FORMATTED_INT` and `FORMATTED_FLOAT` shorten numbers from a million on, as in "1.23M". With
    /// `shortenToKilo`, this begins at a thousand.
    bool shortenDecimal = true;
    bool shortenToKilo = true;
    /// The number that `Show` has written last. Null before the first animation.
    std::optional<double> currentNumber;
};

/// Removes the old text letter by letter, unless `newTextOnly` is true, and then writes the new one. Each letter
/// changes at random for a moment before it gets its final value.
class TextWidgetMatrixAnimation final : public TextWidgetAnimation {
public:
    static void Describe(Fields<TextWidgetMatrixAnimation>& fields);

private:
    Routine Animate(std::string oldText, std::string newText) override;
    Routine Flicker(size_t position, char16_t finalLetter);

    /// How long each letter changes at random before it gets its final value: a random number of seconds between `x`
    /// and `y`.
    Vector2 letterChangeDurationRange{0.3f, 0.6f};
    bool newTextOnly = false;
    bool digitsOnly = false;
    std::u16string line;
};

} // namespace Nuvo

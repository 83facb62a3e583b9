#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class Text;
}

namespace Nuvo {

/// Animates a label from its old text to its new one. It follows the text widget on its own node;
/// elsewhere, bind `OnTextUpdate` to a widget's event.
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

/// `PERCENT` counts basis points.
NAMED_ENUM(CountedNumberType, INT, FORMATTED_INT, FLOAT, FORMATTED_FLOAT, PERCENT);

/// Counts to the new number. Unless both texts are numbers it leaves the label alone.
class TextWidgetCountAnimation final : public TextWidgetAnimation {
public:
    using NumberType = CountedNumberType;

    static void Describe(Fields<TextWidgetCountAnimation>& fields);

private:
    Routine Animate(std::string oldText, std::string newText) override;
    /// `exact` is for a whole number that a double may not hold.
    void Show(double number, std::optional<int64_t> exact = {});
    std::string FormatNumber(double number, int64_t whole) const;

    std::string customPrefix;
    std::string customSuffix;
    float duration = 1;
    NumberType numberType = NumberType::INT;
    bool shortenDecimal = true;
    bool shortenToKilo = true;
    /// None until the first count.
    std::optional<double> currentNumber;
};

/// Erases the old text and types the new one, each letter flickering through random ones.
class TextWidgetMatrixAnimation final : public TextWidgetAnimation {
public:
    static void Describe(Fields<TextWidgetMatrixAnimation>& fields);

private:
    Routine Animate(std::string oldText, std::string newText) override;
    Routine Flicker(size_t position, char16_t finalLetter);

    /// The least and the greatest, in seconds.
    Vector2 letterChangeDurationRange{0.3f, 0.6f};
    bool newTextOnly = false;
    bool digitsOnly = false;
    std::u16string line;
};

} // namespace Nuvo

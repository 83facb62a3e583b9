/*
 * Colours a graphic from the widget data in three ways: with a colour parsed from text, with one
 * of two colours chosen by a condition, or with one picked from a list by its index. Each `Setup`
 * registers the `UpdateColor` of its class for a key, and that method passes the result to the
 * `targetGraphic` which the shared base class describes and wires. Input that can't be used leaves
 * the colour as it was.
 */
#include "ui/widgets/display/color_widgets.h"

#include "engine/canvas/graphic.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void AbstractColorWidget::Describe(Fields<AbstractColorWidget>& fields) {
    fields.Inherit<Widget>().Add("target", &AbstractColorWidget::targetGraphic);
}

void AbstractColorWidget::Wire(AbstractColorWidget& widget) {
    widget.FindUnlessSet(widget.targetGraphic);
}

void ColorWidget::Setup(const ListRef&) {
    ObserveKey<&ColorWidget::UpdateColor>(colorDataKey);
}

void ColorWidget::Describe(Fields<ColorWidget>& fields) {
    fields.Inherit<AbstractColorWidget>().Add("key", &ColorWidget::colorDataKey);
}

void ColorWidget::UpdateColor() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"ColorWidget", colorDataKey);
    if (!value || !value->IsText())
        return;
    if (const std::optional<Color> color = Color::TryParse(value->AsText()))
        targetGraphic->SetColor(*color);
    else
        LogProblem("ColorWidget", "cannot parse " + value->AsText() + ", use '#RRGGBB' or '#RRGGBBAA'");
}

void ColorConditionWidget::Setup(const ListRef&) {
    ObserveCondition<&ColorConditionWidget::UpdateColor>(conditionDataKey);
}

void ColorConditionWidget::Describe(Fields<ColorConditionWidget>& fields) {
    fields.Inherit<AbstractColorWidget>()
        .Add("key", &ColorConditionWidget::conditionDataKey)
        .Add("falseColor", &ColorConditionWidget::falseColor)
        .Add("trueColor", &ColorConditionWidget::trueColor);
}

void ColorConditionWidget::UpdateColor() {
    // Without a key there is no condition to test, so the graphic keeps its colour instead of
    // getting `falseColor`.
    if (targetGraphic && !conditionDataKey.IsEmpty())
        targetGraphic->SetColor(conditionDataKey.GetConditionalResult(*widgetModel) ? trueColor : falseColor);
}

void ColorMultipleConditionWidget::Setup(const ListRef&) {
    ObserveKey<&ColorMultipleConditionWidget::UpdateColor>(colorDataKey);
}

void ColorMultipleConditionWidget::Describe(Fields<ColorMultipleConditionWidget>& fields) {
    fields.Inherit<AbstractColorWidget>()
        .Add("key", &ColorMultipleConditionWidget::colorDataKey)
        .Add("colors", &ColorMultipleConditionWidget::conditionalColors);
}

void ColorMultipleConditionWidget::UpdateColor(const Value& value) {
    // An empty list has to end here, because the upper bound of the clamp below would be -1 and
    // there would be no element to pick.
    if (conditionalColors.empty() || !widgetModel->ContainsKey(colorDataKey.keyAsString))
        return;
    // Only an integer can be an index. With three colours, 7 is clamped to index 2, and -1 to
    // index 0.
    if (!value.Is<int>())
        LogProblem("ColorConditionWidget", "Could not cast conditional result");
    else if (!targetGraphic)
        LogProblem("ColorConditionWidget", "targetGraphic is null");
    else
        targetGraphic->SetColor(conditionalColors[Clamp<int64_t>(value.As<int>(), 0, ssize(conditionalColors) - 1)]);
}

} // namespace Nuvo

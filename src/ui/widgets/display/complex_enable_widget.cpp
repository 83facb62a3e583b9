#include "ui/widgets/display/complex_enable_widget.h"

#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {

void ComplexEnableWidget::Setup(const ListRef&) {
    if (!widgetModel)
        return;
    // Until the model has data, only conditions that test whether a key exists can be tested. If there are any others,
    // the first test waits for the data.
    const bool canTest =
        !widgetModel->Data().IsEmpty() || std::ranges::all_of(enabledDataKeys, &WidgetConditionDataKey::TestsPresence);
    const FirstTest firstTest = canTest ? FirstTest::AtOnce : FirstTest::OnNextChange;
    for (const WidgetConditionDataKey& key : enabledDataKeys)
        ObserveCondition<&ComplexEnableWidget::UpdateTargets>(key, firstTest);
}

void ComplexEnableWidget::Describe(Fields<ComplexEnableWidget>& fields) {
    fields.Inherit<AbstractEnableWidget>()
        .Add("keys", &ComplexEnableWidget::enabledDataKeys)
        .Add("operand", &ComplexEnableWidget::operand);
}

void ComplexEnableWidget::UpdateTargets() {
    // With `OR`, a single true condition decides the result. With `AND`, a single false one does.
    const bool decidingResult = operand == Operand::OR;
    const bool isDecided = std::ranges::any_of(enabledDataKeys, [&](const WidgetConditionDataKey& key) {
        return !key.IsEmpty() && TestCondition(/*nameInLog=*/"EnableWidget", key) == decidingResult;
    });
    SetTargetEnabled(isDecided ? decidingResult : !decidingResult);
}

} // namespace Nuvo

#pragma once

#include "ui/widgets/display/enable_widget.h"

namespace Nuvo {

NAMED_ENUM(Operand, AND, OR);

/// Enables its target while all of its conditions are true, or with the operand `OR`, while at least one of them is
/// true. Tests the conditions in order, and stops as soon as the result is certain.
class ComplexEnableWidget : public AbstractEnableWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ComplexEnableWidget>& fields);

    std::vector<WidgetConditionDataKey> enabledDataKeys;
    Operand operand = Operand::AND;

private:
    void UpdateTargets();
};

} // namespace Nuvo

#pragma once

#include "ui/widgets/display/enable_widget.h"

namespace Nuvo {

NAMED_ENUM(Operand, AND, OR);

/// Switches its target by several conditions, tested in order until one decides.
class ComplexEnableWidget : public AbstractEnableWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ComplexEnableWidget>& fields);

    std::vector<WidgetConditionDataKey> enabledDataKeys;
    Operand operand = Operand::AND;

private:
    void UpdateTargets();
};

} // namespace Nuvo

#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

class PercentLayoutElement;

/// Gives a layout element its percentage from the data, while it is enabled.
class PercentLayoutElementWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<PercentLayoutElementWidget>& fields);
    static void Wire(PercentLayoutElementWidget& widget);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdatePercent();
    float ToPercent(const Value& value) const;

    Handle<PercentLayoutElement> element;
    WidgetDataKey contentDataKey;
};

} // namespace Nuvo

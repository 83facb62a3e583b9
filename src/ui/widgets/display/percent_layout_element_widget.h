#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

class PercentLayoutElement;

/// Sets the horizontal position of a `PercentLayoutElement` from the widget data. Updates it only while the widget is
/// enabled.
class PercentLayoutElementWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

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

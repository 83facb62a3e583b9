#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Mirrors its node while a value in the widget data is true.
class HorizontalFlipWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<HorizontalFlipWidget>& fields);

    WidgetDataKey flippedDataKey;

private:
    void UpdateFlip(const Value& value);
};

} // namespace Nuvo

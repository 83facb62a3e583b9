/*
 * Mirrors a node horizontally by setting the sign of its local x scale whenever the observed value
 * is updated.
 */
#include "ui/widgets/display/horizontal_flip_widget.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Nuvo {

void HorizontalFlipWidget::Setup(const ListRef&) {
    ObserveKey<&HorizontalFlipWidget::UpdateFlip>(flippedDataKey);
}

void HorizontalFlipWidget::Describe(Fields<HorizontalFlipWidget>& fields) {
    fields.Inherit<Widget>().Add("key", &HorizontalFlipWidget::flippedDataKey);
}

void HorizontalFlipWidget::UpdateFlip(const Value& value) {
    if (!widgetModel->ContainsKey(flippedDataKey.keyAsString))
        Logging::LogError("{0}[HorizontalFlipWidget]-Widget Data Key {1} not found in {2}[WidgetModel].",
                          GetObjectPath(), flippedDataKey, widgetModel->Name());
    else if (!value.IsBool() && !value.IsNull())
        Logging::LogError("{0}[HorizontalFlipWidget]-Couldn't cast {1} as bool.", GetObjectPath(), value);

    // Takes the absolute value first, so that repeated updates don't flip the node back: with
    // `true`, both 1.5 and -1.5 become -1.5, and `false` turns either into 1.5. The size is kept.
    Vector3 scale = Node().LocalScale();
    scale.x = value.AsOr(false) ? -std::abs(scale.x) : std::abs(scale.x);
    Node().SetLocalScale(scale);
}

} // namespace Nuvo

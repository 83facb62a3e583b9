/*
 * Shows a count as a row of filled and empty images, and starts the row again with another sprite
 * when it is full. UpdateProgress reads and rounds the number, and ShowCount turns it into a pass
 * and a number of filled segments. Nothing is remembered between updates, so the count can go down
 * as well as up.
 */
#include "ui/widgets/display/segmented_progress_widget.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

void SegmentedProgressWidget::Setup(const ListRef&) {
    ObserveKey<&SegmentedProgressWidget::UpdateProgress>(progressDataKey);
}

void SegmentedProgressWidget::Describe(Fields<SegmentedProgressWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &SegmentedProgressWidget::progressDataKey)
        .Add("socketSprite", &SegmentedProgressWidget::socketSprite)
        .Add("segmentSprites", &SegmentedProgressWidget::segmentSprites)
        .Add("segments", &SegmentedProgressWidget::segments);
}

void SegmentedProgressWidget::Wire(SegmentedProgressWidget& widget) {
    // Segments listed in the fields take precedence over the child images. The order in this
    // vector is the order in which the segments are filled.
    if (widget.segments.empty())
        widget.segments = ComponentsOfChildren<Image>(widget.Node());
}

void SegmentedProgressWidget::UpdateProgress() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"SegmentedProgressWidget", progressDataKey);
    // Fractions are rounded, so 2.8 fills three segments. A value that is not a number is logged,
    // and the row stays as it is.
    if (value && WidgetUtils::HasNumberForm(*value))
        ShowCount(RoundToInt(WidgetUtils::ToDouble(*value)));
    else if (value)
        Logging::LogError("[SegmentedProgressWidget]{0}-Couldn't cast {1} as int", GetObjectPath(), *value);
}

void SegmentedProgressWidget::ShowCount(int count) {
    // When all segments are filled, the next pass begins with empty ones, and fills them with the next sprite.
    const int segmentCount = static_cast<int>(segments.size());
    // Without segments, the division below would be by zero, and without sprites, there would be
    // no element for the index `pass`.
    if (segments.empty() || segmentSprites.empty())
        return;
    // The upper limit keeps `pass` inside segmentSprites. With 5 segments and 3 sprites, it is 15,
    // which gives pass 14 / 5 = 2, the last sprite.
    const int shownCount = Clamp(count, 0, segmentCount * static_cast<int>(segmentSprites.size()));
    // The segment that completes a pass still belongs to this pass.
    const int pass = std::max(shownCount - 1, 0) / segmentCount;
    // With 5 segments, a count of 5 gives pass 0 with 5 filled, and 6 gives pass 1 with 1 filled.
    // A count of 0 gives pass 0 with none filled.
    const int filledInPass = shownCount - pass * segmentCount;
    for (int i = 0; i < segmentCount; ++i)
        segments[i]->SetSprite(i < filledInPass ? segmentSprites[pass] : socketSprite);
}

} // namespace Nuvo

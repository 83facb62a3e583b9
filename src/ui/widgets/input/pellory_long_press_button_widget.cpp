/*
 * Displays the progress ratio of a long press on a text and an image, both of which are optional.
 */
#include "ui/widgets/input/pellory_long_press_button_widget.h"

#include "engine/canvas/image.h"
#include "engine/text/text.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void PelloryLongPressButtonWidget::UpdateProgress(float ratio) {
    // A ratio of 0.25 appears as "25%".
    if (progressText)
        progressText->SetText(Format("{0}%", RoundToInt(ratio * 100)));
    // The fill amount is set only on a `Filled` image. With another type, each progress update
    // logs an error, but the text is still updated.
    if (progressImage && progressImage->Type() == ImageType::Filled)
        progressImage->SetFillAmount(ratio);
    else if (progressImage)
        Logging::LogError("Non fill type progress images are not supported by the LongPressButtonWidget.");
}

void PelloryLongPressButtonWidget::Describe(Fields<PelloryLongPressButtonWidget>& fields) {
    fields.Inherit<LongPressButtonWidget>()
        .Add("progressText", &PelloryLongPressButtonWidget::progressText)
        .Add("progressImage", &PelloryLongPressButtonWidget::progressImage);
}

} // namespace Nuvo

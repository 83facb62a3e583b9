/*
 * Turns a value from the widget data into a share of an image that is filled or covered. An update
 * reads the key, converts the value to a number, and hands it to `ShowProgress`, which limits it,
 * remembers it and applies it to the image.
 */
#include "ui/widgets/display/image_progress_widget.h"

#include "engine/canvas/image.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

void ImageProgressWidget::Setup(const ListRef&) {
    ObserveKey<&ImageProgressWidget::UpdateProgress>(progressDataKey);
}

void ImageProgressWidget::Describe(Fields<ImageProgressWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &ImageProgressWidget::progressDataKey)
        .Add("image", &ImageProgressWidget::image);
}

void ImageProgressWidget::Wire(ImageProgressWidget& widget) {
    widget.FindUnlessSet(widget.image);
}

void ImageProgressWidget::UpdateProgress() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"ImageProgressWidget", progressDataKey);
    // Without a value, the image keeps the last progress. A missing image is only reported when
    // there is something to show.
    if (value && !image)
        LogProblem("ImageProgressWidget", "does not have an image to update!");
    else if (value)
        ShowProgress(ToProgress(*value, "current value"));
}

void ImageProgressWidget::ShowProgress(float value) {
    // Shows 0 if the value is not a number, which would make the rectangle invalid. Dividing 0 by 0 gives such a value.
    progress = std::isnan(value) ? 0 : Clamp01(value);
    // For a progress of 0.25, a filled image gets the fill amount 0.25. Any other image gets its
    // right anchor at a quarter of the parent's width.
    if (image->Type() == ImageType::Filled)
        image->SetFillAmount(progress);
    else
        image->GetRectTransform().SetAnchorMax({progress, 1});
}

float ImageProgressWidget::ToProgress(const Value& value, std::string_view name) const {
    if (WidgetUtils::HasNumberForm(value))
        return WidgetUtils::ToFloat(value);
    Logging::LogError("[ImageProgressWidget]{0}-Couldn't cast {1} {2} as float!", GetObjectPath(), name, value);
    return 0;
}

} // namespace Nuvo

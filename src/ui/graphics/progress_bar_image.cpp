#include "ui/graphics/progress_bar_image.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

Rect ProgressBarImage::GetImageRect() const {
    Rect rect = LocalRect();
    rect.width *= Clamp01(fillRatio);
    return rect;
}

void ProgressBarImage::Describe(Fields<ProgressBarImage>& fields) {
    fields.Inherit<Image>().Add("fill", &ProgressBarImage::fillRatio);
}

} // namespace Nuvo

#include "ui/graphics/progress_bar_image.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void ProgressBarImage::SetFillRatio(float value) {
    // A bar may glide for hours, and less than this many pixels cannot be seen.
    constexpr float leastStep = 0.25f;
    fillRatio = value;
    if (std::abs(Clamp01(fillRatio) - drawnRatio) * LocalRect().width * CanvasPixelsPerUnit() < leastStep)
        return;
    // Also while nothing draws it, or it would change in every frame.
    drawnRatio = Clamp01(fillRatio);
    SetVerticesDirty();
}

void ProgressBarImage::FillMesh(MeshBuilder& mesh) {
    drawnRatio = Clamp01(fillRatio);
    CapsuleImage::FillMesh(mesh);
}

Rect ProgressBarImage::GetImageRect() const {
    Rect rect = LocalRect();
    rect.width *= drawnRatio;
    return rect;
}

void ProgressBarImage::Describe(Fields<ProgressBarImage>& fields) {
    fields.Inherit<Image>().Add("fill", &ProgressBarImage::fillRatio);
}

} // namespace Nuvo

#include "ui/graphics/progress_bar_image.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void ProgressBarImage::SetFillRatio(float value) {
    // The smallest change that is drawn, in pixels. Smaller changes are invisible, and a bar that takes hours to fill
    // has many of them.
    constexpr float leastStep = 0.25f;
    fillRatio = value;
    if (std::abs(Clamp01(fillRatio) - drawnRatio) * LocalRect().width * CanvasPixelsPerUnit() < leastStep)
        return;
    // `FillMesh` also sets `drawnRatio`, but it doesn't run while the bar isn't drawn. Without this line, each call
    // during that time would mark the mesh as changed again.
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

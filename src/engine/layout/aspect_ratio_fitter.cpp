#include "engine/layout/aspect_ratio_fitter.h"

#include "runtime/fields.h"

namespace Engine {

void AspectRatioFitter::Arrange(int) {
    RectTransform& rect = GetRectTransform();
    if (aspectMode == AspectMode::None || !(aspectRatio > 0))
        return;
    if (aspectMode == AspectMode::WidthControlsHeight)
        rect.SetSizeWithCurrentAnchors(/*axis=*/1, rect.Width() / aspectRatio);
    else if (aspectMode == AspectMode::HeightControlsWidth)
        rect.SetSizeWithCurrentAnchors(/*axis=*/0, rect.Height() * aspectRatio);
    else if (const RectTransform* parent = rect.ParentRect())
        FitToParent(parent->Size());
}

void AspectRatioFitter::FitToParent(Vector2 room) {
    // Whether the rectangle would be wider than its parent if it had the parent's height.
    const bool isWider = room.y * aspectRatio > room.x;
    const bool spansWidth = aspectMode == AspectMode::FitInParent ? isWider : !isWider;
    const Vector2 size = spansWidth ? Vector2{room.x, room.x / aspectRatio} : Vector2{room.y * aspectRatio, room.y};
    // Anchor this rectangle to the corners of its parent. It is then resized together with the parent, and this
    // triggers a new layout, which restores the ratio.
    RectTransform& rect = GetRectTransform();
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetAnchoredPosition({});
    rect.SetSizeDelta(size - room);
}

void AspectRatioFitter::Describe(Fields<AspectRatioFitter>& fields) {
    fields.Add("aspectMode", &AspectRatioFitter::aspectMode).Add("aspectRatio", &AspectRatioFitter::aspectRatio);
}

} // namespace Engine

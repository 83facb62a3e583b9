/*
 * Turns the screen's safe area into insets in canvas units, and hands them to the subclass when
 * the component is created. The configured sides are first merged into one bit mask.
 */
#include "ui/views/abstract_safe_area_handler.h"

#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"
#include "runtime/fields.h"

#include <cmath>
#include <numeric>

namespace Nuvo {

RectOffset AbstractSafeAreaHandler::GetMaskedSafeAreaForMode(const Canvas& canvas, PaddingMode mode) {
    // Reads the safe area from the screen, because `ViewManager::SafeArea` doesn't follow changes of the window's size.
    const Rect safe = Screen::SafeArea();
    const Vector2 screen = Screen::Size().ToFloat();
    const auto inset = [&](PaddingMode side, float pixels) {
        // True only if `mode` already contains the bit of `side`. With Top and Bottom, `mode` is
        // 24: Top leaves it at 24, but Left gives 26, so its inset is 0.
        const bool includesSide = (mode | side) == mode;
        // Rounds up, so that the inset is never too small: 50 pixels at a scale of 1.5 become 34.
        return includesSide ? std::ceil(pixels / canvas.ScaleFactor()) : 0;
    };
    return {.left = inset(PaddingMode::Left, safe.x),
            .right = inset(PaddingMode::Right, screen.x - (safe.x + safe.width)),
            .top = inset(PaddingMode::Top, screen.y - (safe.y + safe.height)),
            .bottom = inset(PaddingMode::Bottom, safe.y)};
}

void AbstractSafeAreaHandler::OnCreate() {
    const PaddingMode mode = std::reduce(paddingModes.begin(), paddingModes.end(), PaddingMode::None, std::bit_or());
    ApplyMaskedSafeArea(GetMaskedSafeAreaForMode(GetComponentInParent<Canvas>()->RootCanvas(), mode));
}

void AbstractSafeAreaHandler::Describe(Fields<AbstractSafeAreaHandler>& fields) {
    fields.Add("sides", &AbstractSafeAreaHandler::paddingModes);
}

} // namespace Nuvo

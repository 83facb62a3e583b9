/*
 * Derives keyboard and layout sizes from the current screen at each call, without keeping any
 * state.
 */
#include "foundation/platform/platform_utility.h"

#include "engine/canvas/canvas_scaler.h"
#include "foundation/logging/logging.h"
#include "platform/device/device.h"
#include "runtime/numeric.h"

namespace Nuvo {

int PlatformUtility::GetKeyboardHeight(bool includeInput) {
    const std::optional<SoftKeyboard> keyboard = Device::Current().ShownKeyboard();
    if (!keyboard)
        return 0;
    // For example, 2400 - 1500 = 900, plus 100 for the input if it is included.
    return Screen::Height() - keyboard->visibleFrameHeight + (includeInput ? keyboard->inputHeight : 0);
}

int PlatformUtility::GetRelativeKeyboardHeight(const RectTransform& rect, bool includeInput) {
    // If the screen has 2400 pixels and `rect` is 1200 high, a keyboard of 900 pixels gives 900 /
    // 2 = 450.
    const float pixelsPerUnit = static_cast<float>(Screen::Height()) / rect.Height();
    return SaturatingCast<int>(static_cast<float>(GetKeyboardHeight(includeInput)) / pixelsPerUnit);
}

Vector2 PlatformUtility::GetReferenceScreenSize(const SceneNode& node, bool warning) {
    const Vector2 screen = Screen::Size().ToFloat();
    // An inactive scaler counts too. With a design width of 1080, a screen of 1440 x 3200 is
    // scaled by 0.75 to 1080 x 2400.
    if (node.GetComponentInParent<CanvasScaler>(Inactive::Include))
        return screen * (Screen::designSize.ToFloat().x / screen.x);
    if (warning)
        Logging::LogWarning("Attempted to get reference screen size from transform not in a canvas scaler. Returned "
                            "the actual screen size.");
    return screen;
}

Rect SafeArea::GetSafeArea() {
    return Rect::FromMinMax({}, Screen::Size().ToFloat());
}

} // namespace Nuvo

#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

/// The sides on which to keep clear of notches and gesture bars. In data a list: "Top, Bottom".
NAMED_ENUM(PaddingMode, None = 0, Left = 2, Right = 4, Top = 8, Bottom = 16);

constexpr PaddingMode operator|(PaddingMode a, PaddingMode b) {
    return static_cast<PaddingMode>(static_cast<int>(a) | static_cast<int>(b));
}

/// Keeps a part of a view inside the screen's safe area. It acts once, when it is created.
class AbstractSafeAreaHandler : public UIComponent {
public:
    /// How far the safe area lies inside the screen on those sides, in whole units of the canvas.
    static RectOffset GetMaskedSafeAreaForMode(const Canvas& canvas, PaddingMode mode);

    static void Describe(Fields<AbstractSafeAreaHandler>& fields);

protected:
    virtual void ApplyMaskedSafeArea(const RectOffset& insets) = 0;

    void OnCreate() override;

private:
    std::vector<PaddingMode> paddingModes;
};

} // namespace Nuvo

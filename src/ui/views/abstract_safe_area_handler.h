#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

/// The sides on which a part of a view stays clear of notches and gesture bars. In XML, they are listed, for example as
/// "Top, Bottom".
NAMED_ENUM(PaddingMode, None = 0, Left = 2, Right = 4, Top = 8, Bottom = 16);

constexpr PaddingMode operator|(PaddingMode a, PaddingMode b) {
    return static_cast<PaddingMode>(static_cast<int>(a) | static_cast<int>(b));
}

/// Keeps a part of a view inside the screen's safe area. It adjusts this part only once, when the component is created.
class AbstractSafeAreaHandler : public UIComponent {
public:
    /// Returns the distance between the edge of the screen and the safe area for each side in `mode`, rounded up to
    /// whole units of the canvas. The other sides are 0.
    static RectOffset GetMaskedSafeAreaForMode(const Canvas& canvas, PaddingMode mode);

    static void Describe(Fields<AbstractSafeAreaHandler>& fields);

protected:
    /// Adjusts the part of the view to the safe area. `insets` are 0 on the sides that aren't in `paddingModes`.
    virtual void ApplyMaskedSafeArea(const RectOffset& insets) = 0;

    void OnCreate() override;

private:
    std::vector<PaddingMode> paddingModes;
};

} // namespace Nuvo

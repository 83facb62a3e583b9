#pragma once

#include "engine/controls/button.h"

namespace Nuvo {

/// A button that changes the colours of other graphics together with its own colour, for example when it is pressed.
/// These graphics use the colours of the button, or have their own.
class MultiTintButton : public Button {
public:
    struct GraphicColorPair {
        Handle<Graphic> graphic;
        StateColors colors;

        static void Describe(Fields<GraphicColorPair>& fields);
    };

    static Color GetSelectionStateColor(SelectionState state, const StateColors& colors) { return colors.For(state); }
    void StartAdditionalColorTweens(SelectionState state, bool instant);
    void StartAdditionalColorOverrideTweens(SelectionState state, bool instant);

    static void Describe(Fields<MultiTintButton>& fields);

protected:
    void ShowState(SelectionState state, bool instant) override;
    void ClearStateInstantly() override;

private:
    std::vector<Handle<Graphic>> additionalTargetGraphics;
    std::vector<GraphicColorPair> additionalTargetGraphicColorOverrides;
};

} // namespace Nuvo

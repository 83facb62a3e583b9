#pragma once

#include "engine/controls/toggle.h"
#include "foundation/ui/multi_tint_button.h"

namespace Nuvo {

/// A toggle that also tints other graphics. It can look pressed while it is on.
class MultiTintToggle : public Toggle {
public:
    using GraphicColorPair = MultiTintButton::GraphicColorPair;

    static void Describe(Fields<MultiTintToggle>& fields);

protected:
    virtual void ReapplySelectionState(bool newIsOn);

    void OnStart() override;
    void ShowState(SelectionState state, bool instant) override;
    void ClearStateInstantly() override;

private:
    void TintAdditionalGraphics(SelectionState state, bool instant);

    bool looksPressedWhileOn = false;
    /// Graphics that get the same colours as the toggle itself.
    std::vector<Handle<Graphic>> additionalTargetGraphics;
    std::vector<GraphicColorPair> additionalTargetGraphicColorOverrides;
};

} // namespace Nuvo

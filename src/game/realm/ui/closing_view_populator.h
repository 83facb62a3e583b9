#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The base of a screen whose opener wants to know when it has closed.
class ClosingViewPopulator : public ViewWidgetPopulator {
protected:
    void OnCreate() override;

    /// A subclass reads it from its arguments. It runs once.
    Callback<> onDismissed;

private:
    void OnDidTransition(TransitionType transition);
};

} // namespace Pellory

#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Base of views that run a callback when they have closed.
class ClosingViewPopulator : public ViewWidgetPopulator {
protected:
    void OnCreate() override;

    /// Runs once, when the view closes. Subclasses read it from their arguments.
    Callback<> onDismissed;

private:
    void OnDidTransition(TransitionType transition);
};

} // namespace Pellory

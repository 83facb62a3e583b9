#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// A view that runs an action and closes at once, for where only view parameters can be given.
class CallbackPopulator : public ViewWidgetPopulator {
public:
    /// The parameters of the callback overlay with that action.
    static ValueList GetViewParams(const Callback<>& action);

protected:
    void RuntimeSetup(const ValueList& args) override;
};

} // namespace Pellory

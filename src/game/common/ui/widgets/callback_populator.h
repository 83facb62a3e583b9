#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// A view that runs a function and closes at once. It is for buttons that can only open a view, such as those for unmet
/// prerequisites.
class CallbackPopulator : public ViewWidgetPopulator {
public:
    /// Returns the parameters for opening a view that runs `action` and closes at once.
    static ListRef GetViewParams(const Callback<>& action);

protected:
    void RuntimeSetup(const ListRef& args) override;
};

} // namespace Pellory

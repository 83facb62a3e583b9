#pragma once

#include "ui/views/transition_action.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {

/// Populates a part of a view for as long as the view is shown.
class SubviewWidgetPopulator : public GenericWidgetPopulator {
public:
    /// Connects the populator to the nearest view controller above it.
    static void Wire(SubviewWidgetPopulator& populator);

protected:
    /// Adds the callback "present_view". Overrides must call this function.
    void RegisterCallbacks() override;

private:
    void OnHostWillTransition(TransitionType transition);
    void OnHostDidTransition(TransitionType transition);
};

} // namespace Pellory

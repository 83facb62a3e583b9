#pragma once

#include "ui/views/transition_action.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {

/// Fills a part that is embedded in a view, for as long as that view shows.
class SubviewWidgetPopulator : public GenericWidgetPopulator {
public:
    /// Listens to the nearest view controller.
    static void Wire(SubviewWidgetPopulator& populator);

protected:
    /// An override calls this one, which adds "present_view".
    void RegisterCallbacks() override;

private:
    void OnHostWillTransition(TransitionType transition);
    void OnHostDidTransition(TransitionType transition);
};

} // namespace Pellory

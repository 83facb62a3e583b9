/*
 * Ties the populating of a part of a view to the transitions of its host. It starts before the
 * host is shown and stops only after the host is hidden, so the content stays filled during both
 * animations.
 */
#include "game/common/ui/subview_widget_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/view_presentor_utility.h"
#include "ui/views/view_controller.h"

namespace Pellory {

void SubviewWidgetPopulator::Wire(SubviewWidgetPopulator& populator) {
    // The host is found even while it is inactive. Without a host, no transition ever starts or
    // stops this populator.
    if (const auto host = populator.GetComponentInParent<ViewController>(Inactive::Include)) {
        host->onWillTransition.Add({&populator, &SubviewWidgetPopulator::OnHostWillTransition});
        host->onDidTransition.Add({&populator, &SubviewWidgetPopulator::OnHostDidTransition});
    }
}

void SubviewWidgetPopulator::RegisterCallbacks() {
    AddCallback("present_view", [](const ListRef& args) { ViewPresentorUtility::PresentView(args); });
}

void SubviewWidgetPopulator::OnHostWillTransition(TransitionType transition) {
    if (IsShowTransition(transition))
        StartPopulating();
}

void SubviewWidgetPopulator::OnHostDidTransition(TransitionType transition) {
    if (!IsShowTransition(transition))
        StopPopulating();
}

const Registration subviewWidgetPopulator([](TypeRegistry& types) {
    types.Add<SubviewWidgetPopulator>().Wire(&SubviewWidgetPopulator::Wire);
});

} // namespace Pellory

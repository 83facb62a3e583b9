/*
 * Chooses between the runtime hooks and the designer hook by the flag useDesignerData. Starting,
 * stopping and creating run the base class first, so the hooks can rely on its work.
 */
#include "ui/widgets/generic_widget_populator.h"

namespace Nuvo {

void GenericWidgetPopulator::Setup(const ListRef& arguments) {
    if (!useDesignerData)
        RuntimeSetup(arguments);
}

void GenericWidgetPopulator::StartPopulating() {
    AbstractWidgetPopulator::StartPopulating();
    if (!useDesignerData)
        StartRuntimePopulating();
}

void GenericWidgetPopulator::StopPopulating() {
    AbstractWidgetPopulator::StopPopulating();
    if (!useDesignerData)
        StopRuntimePopulating();
}

void GenericWidgetPopulator::OnCreate() {
    AbstractWidgetPopulator::OnCreate();
    // Runs in both modes, and before either initialization, so callbacks are already registered
    // there.
    RegisterCallbacks();
    if (useDesignerData)
        DesignerInitialize();
    else
        RuntimeInitialize();
}

} // namespace Nuvo

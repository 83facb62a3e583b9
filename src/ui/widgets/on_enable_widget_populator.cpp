/*
 * Ties populating to the enabled state, but ignores `OnEnable` before `OnStart`, so that the first
 * start does not happen twice.
 */
#include "ui/widgets/on_enable_widget_populator.h"

namespace Nuvo {

void OnEnableWidgetPopulator::OnStart() {
    afterStart = true;
    StartPopulating();
}

void OnEnableWidgetPopulator::OnEnable() {
    if (afterStart)
        StartPopulating();
}

void OnEnableWidgetPopulator::OnDisable() {
    if (afterStart)
        StopPopulating();
}

} // namespace Nuvo

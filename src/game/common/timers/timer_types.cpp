/*
 * Adds the timer classes, from the tracking controller to the widgets and the help list, to the
 * registry that the caller passes.
 */
#include "game/common/timers/timer_types.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/groups/ui/timer_display_setting.h"
#include "game/groups/ui/timer_help_badge_data_source.h"
#include "game/groups/ui/timer_help_list_populator.h"

namespace Pellory {

void RegisterTimerTypes(TypeRegistry& registry) {
    registry.Add<TimerTrackingController>().Add<TimerHelpBadgeDataSource>();
    registry.Add<TimerWidgetPopulator>().Add<TimerDisplaySetting>().Add<TimerHelpListPopulator>();
    // The strings are separate from the C++ names, so renaming a method leaves its registered name
    // as it was.
    registry.Add<TimerWidgetController>()
        .Method("OnShow", &TimerWidgetController::OnShow)
        .Method("OnHide", &TimerWidgetController::OnHide);
}

} // namespace Pellory

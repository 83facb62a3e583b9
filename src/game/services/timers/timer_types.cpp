/*
 * Registers the types that track timers, show them in widgets and list or count help requests.
 * OnShow and OnHide of TimerWidgetController are bound by name, so renaming the C++ methods must
 * leave these strings alone unless everything that uses them changes too.
 */
#include "game/services/timers/timer_types.h"

#include "engine/data/type_registry.h"
#include "game/services/timers/timer_display_setting.h"
#include "game/services/timers/timer_help_badge_data_source.h"
#include "game/services/timers/timer_help_list_populator.h"
#include "game/services/timers/timer_tracking_controller.h"
#include "game/services/timers/timer_widget_controller.h"
#include "game/services/timers/timer_widget_populator.h"

namespace Pellory {

void RegisterTimerTypes(TypeRegistry& registry) {
    registry.Add<TimerTrackingController>().Add<TimerHelpBadgeDataSource>();
    registry.Add<TimerWidgetPopulator>().Add<TimerDisplaySetting>().Add<TimerHelpListPopulator>();
    registry.Add<TimerWidgetController>()
        .Method("OnShow", &TimerWidgetController::OnShow)
        .Method("OnHide", &TimerWidgetController::OnHide);
}

} // namespace Pellory

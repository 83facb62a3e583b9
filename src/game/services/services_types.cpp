/*
 * Gathers the registration of the service layer in one call. Toast and badge types are added
 * directly, while rewards, common UI, widgets, timers and animations each have their own function,
 * which receives the same registry. A new group of types takes effect only once its function is
 * called from here.
 */
#include "game/services/services_types.h"

#include "engine/data/type_registry.h"
#include "game/services/animations/game_animation_types.h"
#include "game/services/badges/badge_controller.h"
#include "game/services/rewards/reward_types.h"
#include "game/services/timers/timer_types.h"
#include "game/services/toasts/pellory_toast_consumer.h"
#include "game/services/toasts/pellory_toast_manager.h"
#include "game/services/toasts/toast_populator.h"
#include "game/services/ui/common_ui_types.h"
#include "game/services/widgets/game_widget_types.h"

namespace Pellory {

void RegisterServicesTypes(TypeRegistry& registry) {
    registry.Add<PelloryToastManager>().Add<PelloryToastConsumer>().Add<ToastPopulator>();
    registry.Add<BadgeController>();
    RegisterRewardTypes(registry);
    RegisterCommonUiTypes(registry);
    RegisterGameWidgetTypes(registry);
    RegisterTimerTypes(registry);
    RegisterGameAnimationTypes(registry);
}

} // namespace Pellory

/*
 * Fills the given registry in two ways. It adds the types for toasts, badges and characters
 * itself, then passes the same registry to the functions that add the types of rewards, common UI,
 * widgets, timers and animations. It keeps no state of its own.
 */
#include "game/boot/services_types.h"

#include "engine/data/type_registry.h"
#include "game/common/badges/badge_controller.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/closeup_face.h"
#include "game/common/characters/closeup_figure.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/rewards/reward_types.h"
#include "game/common/timers/timer_types.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/toasts/toast_populator.h"
#include "game/common/ui/animations/game_animation_types.h"
#include "game/common/ui/common_ui_types.h"
#include "game/common/ui/widgets/game_widget_types.h"

namespace Pellory {

void RegisterServicesTypes(TypeRegistry& registry) {
    registry.Add<PelloryToastManager>().Add<PelloryToastConsumer>().Add<ToastPopulator>();
    registry.Add<BadgeController>();
    // `Wire` takes a function of `ConversationCloseupActor`, so keep it directly behind the `Add`
    // of that type.
    registry.Add<ActorContentSettings>().Add<CloseupFace>().Add<CloseupFigure>().Add<ConversationCloseupActor>().Wire(
        &ConversationCloseupActor::Wire);
    // Each of these groups has its own function, so a new type of such a group belongs there.
    RegisterRewardTypes(registry);
    RegisterCommonUiTypes(registry);
    RegisterGameWidgetTypes(registry);
    RegisterTimerTypes(registry);
    RegisterGameAnimationTypes(registry);
}

} // namespace Pellory

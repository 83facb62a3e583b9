/*
 * Adds the HUD's types to the type registry that the caller passes in. The chains of `Add` calls
 * follow the areas of the HUD: first the bars, then the main menu with its buttons and badges,
 * then the attack warning, and at last the timer menu. The function keeps no state of its own, so
 * its whole effect lies in that registry.
 */
#include "game/hud/hud_registration.h"

#include "engine/data/type_registry.h"
#include "game/hud/ui/attack_indicator_controller.h"
#include "game/hud/ui/attack_warning_popup_populator.h"
#include "game/hud/ui/bottom_hud_populator.h"
#include "game/hud/ui/hud_places.h"
#include "game/hud/ui/main_menu_buttons.h"
#include "game/hud/ui/main_menu_overlay_populator.h"
#include "game/hud/ui/menu_badge_data_source.h"
#include "game/hud/ui/neighbour_top_hud_populator.h"
#include "game/hud/ui/resource_hud_populator.h"
#include "game/hud/ui/timer_menu/timer_menu_view_populator.h"
#include "game/hud/ui/top_hud_populator.h"

namespace Pellory {

void RegisterHudTypes(TypeRegistry& registry) {
    registry.Add<BottomHudPopulator>()
        .Add<TopHudPopulator>()
        .Add<ResourceHudPopulator>()
        .Add<NeighbourTopHudPopulator>()
        .Add<HudPlaces>();
    registry.Add<MainMenuOverlayPopulator>()
        .Add<MainMenuOverlayButtonChildPopulator>()
        .Add<MainMenuOverlayGroupButtonChildPopulator>()
        .Add<AccountButtonChildPopulator>()
        .Add<SecurityButtonChildPopulator>()
        .Add<MenuBadgeDataSource>();
    registry.Add<AttackIndicatorController>().Add<AttackWarningPopupPopulator>();
    registry.Add<TimerMenuViewPopulator>();
}

} // namespace Pellory

/*
 * Registers the widget types of the game in one function: timers, avatars, grids, links, view
 * buttons, color assets, the vignette and animations. Types whose methods are called by name get a
 * Method entry next to their Add call, and the string there is the name to look up, independent of
 * the C++ identifier.
 */
#include "game/services/widgets/game_widget_types.h"

#include "engine/data/type_registry.h"
#include "game/core/vignette/vignette_controller.h"
#include "game/core/vignette/vignette_overlay.h"
#include "game/services/animations/button_animation_behaviour.h"
#include "game/services/animations/cell_animations.h"
#include "game/services/animations/idle_animations.h"
#include "game/services/animations/research_detail_animation_behaviour.h"
#include "game/services/timers/timer_display_setting.h"
#include "game/services/timers/timer_help_list_populator.h"
#include "game/services/timers/timer_widget_controller.h"
#include "game/services/timers/timer_widget_populator.h"
#include "game/services/widgets/avatar_widget_populator.h"
#include "game/services/widgets/callback_populator.h"
#include "game/services/widgets/color_asset_container.h"
#include "game/services/widgets/present_view_widget.h"
#include "game/services/widgets/rich_text_links.h"
#include "game/services/widgets/scroll_to_start_grid_widget_populator.h"

namespace Pellory {

void RegisterGameWidgetTypes(TypeRegistry& registry) {
    // RegisterTimerTypes adds these four timer types with the same method names, and
    // RegisterServicesTypes calls both functions, so a changed binding has to be changed in both.
    registry.Add<TimerWidgetPopulator>().Add<TimerDisplaySetting>().Add<TimerHelpListPopulator>();
    registry.Add<TimerWidgetController>()
        .Method("OnShow", &TimerWidgetController::OnShow)
        .Method("OnHide", &TimerWidgetController::OnHide);

    registry.Add<AvatarWidgetPopulator>().Add<HalfBodyAvatarWidgetPopulator>();
    registry.Add<ScrollToStartGridWidgetPopulator>().Add<CallbackPopulator>().Add<RichTextHtmlLinkInterpreter>();
    // The bound name lets OnPresentView be reached through the registry instead of a direct C++
    // call.
    registry.Add<PresentViewWidget>().Method("OnPresentView", &PresentViewWidget::OnPresentView);
    registry.Add<ColorAssetContainer>().Add<UIConfiguration>();

    registry.Add<VignetteController>().Add<VignetteOverlay>();
    // From here on the entries match those of RegisterGameAnimationTypes, including the two bound
    // method names, so keep both lists the same.
    registry.Add<ButtonAnimationBehaviour>().Method("AnimateButton", &ButtonAnimationBehaviour::AnimateButton);
    registry.Add<ShakeIconAnimation>().Add<ShineJumpAnimation>();
    registry.Add<ErrandCellAnimationBehaviour>().Add<ResearchCellAnimationBehaviour>();
    registry.Add<ResearchDetailAnimationBehaviour>().Method("TapToContinue",
                                                            &ResearchDetailAnimationBehaviour::TapToContinue);
}

} // namespace Pellory

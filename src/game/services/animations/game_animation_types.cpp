/*
 * Registers the animation behaviours of buttons, icons, cells and the research detail view.
 * AnimateButton and TapToContinue are also bound under string names, so whatever refers to them by
 * name depends on these exact strings. RegisterGameWidgetTypes lists the same types and names, so
 * changes concern both places.
 */
#include "game/services/animations/game_animation_types.h"

#include "engine/data/type_registry.h"
#include "game/services/animations/button_animation_behaviour.h"
#include "game/services/animations/cell_animations.h"
#include "game/services/animations/idle_animations.h"
#include "game/services/animations/research_detail_animation_behaviour.h"

namespace Pellory {

void RegisterGameAnimationTypes(TypeRegistry& registry) {
    registry.Add<ButtonAnimationBehaviour>().Method("AnimateButton", &ButtonAnimationBehaviour::AnimateButton);
    registry.Add<ShakeIconAnimation>().Add<ShineJumpAnimation>();
    registry.Add<ErrandCellAnimationBehaviour>().Add<ResearchCellAnimationBehaviour>();
    registry.Add<ResearchDetailAnimationBehaviour>().Method("TapToContinue",
                                                            &ResearchDetailAnimationBehaviour::TapToContinue);
}

} // namespace Pellory

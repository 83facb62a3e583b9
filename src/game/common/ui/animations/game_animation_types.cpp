/*
 * Lists the animation components of the game's interface in a type registry. For
 * `ButtonAnimationBehaviour` and `ResearchDetailAnimationBehaviour`, it also registers one method
 * each under a string name. That name is separate from the C++ identifier, so renaming the method
 * alone leaves it unchanged.
 */
#include "game/common/ui/animations/game_animation_types.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/animations/button_animation_behaviour.h"
#include "game/common/ui/animations/cell_animations.h"
#include "game/common/ui/animations/idle_animations.h"
#include "game/common/ui/animations/research_detail_animation_behaviour.h"

namespace Pellory {

void RegisterGameAnimationTypes(TypeRegistry& registry) {
    registry.Add<ButtonAnimationBehaviour>().Method("AnimateButton", &ButtonAnimationBehaviour::AnimateButton);
    registry.Add<ShakeIconAnimation>().Add<ShineJumpAnimation>();
    registry.Add<ErrandCellAnimationBehaviour>().Add<ResearchCellAnimationBehaviour>();
    registry.Add<ResearchDetailAnimationBehaviour>().Method("TapToContinue",
                                                            &ResearchDetailAnimationBehaviour::TapToContinue);
}

} // namespace Pellory

/*
 * Adds the transitions that views can use to the registry. Their shared base classes aren't
 * registered here.
 */
#include "ui/transitions/transition_registration.h"

#include "engine/data/type_registry.h"
#include "ui/transitions/transition_actions.h"

namespace Nuvo {

void RegisterTransitionTypes(TypeRegistry& registry) {
    registry.Add<TransitionActionAlpha>().Add<TransitionActionEdge>();
    registry.Add<TransitionActionScale>().Add<TransitionActionSlide>();
}

} // namespace Nuvo

/*
 * Lets data name the state whose entry calls a behaviour's `OnStateEnter`.
 */
#include "engine/animation/state_behaviour.h"

#include "runtime/fields.h"

namespace Engine {

void StateBehaviour::Describe(Fields<StateBehaviour>& fields) {
    fields.Add("state", &StateBehaviour::state);
}

} // namespace Engine

/*
 * Both behaviours write float parameters of the animator as it enters their state. The reset takes
 * its values from the animator's own defaults, the random one from a curve per entry.
 */
#include "ui/effects/state_machine_behaviours.h"

#include "engine/animation/animator.h"
#include "runtime/fields.h"
#include "runtime/random.h"

#include <algorithm>

namespace Nuvo {

void StateMachineParameterReset::OnStateEnter(Animator& animator) {
    // The loop runs over the animator's parameters, not over the names, so an unknown or repeated
    // name has no effect.
    for (const AnimatorParameter& parameter : animator.Parameters()) {
        if (parameterNames.empty() || std::ranges::count(parameterNames, parameter.name) > 0)
            animator.SetFloat(parameter.name, parameter.defaultValue);
    }
}

void StateMachineParameterReset::Describe(Fields<StateMachineParameterReset>& fields) {
    fields.Inherit<StateBehaviour>().Add("parameters", &StateMachineParameterReset::parameterNames);
}

void StateMachineRandomBehaviour::OnStateEnter(Animator& animator) {
    // The curve shapes the odds: if it stays at 2 up to time 0.75, each draw below 0.75 gives 2.
    for (const RandomRange& range : randomParameters)
        animator.SetFloat(range.parameterName, range.valueCurve.Evaluate(Random::Shared().Range(0.0f, 1.0f)));
}

void StateMachineRandomBehaviour::RandomRange::Describe(Fields<RandomRange>& fields) {
    fields.Add("name", &RandomRange::parameterName).Add("curve", &RandomRange::valueCurve);
}

void StateMachineRandomBehaviour::Describe(Fields<StateMachineRandomBehaviour>& fields) {
    fields.Inherit<StateBehaviour>().Add("parameters", &StateMachineRandomBehaviour::randomParameters);
}

} // namespace Nuvo

#pragma once

#include "engine/animation/state_behaviour.h"
#include "engine/math/animation_curve.h"

namespace Nuvo {

/// Resets parameters of the animator to their default values when the animator enters this state.
class StateMachineParameterReset : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator) override;

    static void Describe(Fields<StateMachineParameterReset>& fields);

private:
    /// The parameters to reset. An empty list stands for all parameters.
    std::vector<std::string> parameterNames;
};

/// Sets parameters of the animator to random values when the animator enters this state.
class StateMachineRandomBehaviour : public StateBehaviour {
public:
    struct RandomRange {
        std::string parameterName;
        /// The parameter is set to the value of this curve at a random time from 0 to 1.
        AnimationCurve valueCurve = AnimationCurve::Linear();

        static void Describe(Fields<RandomRange>& fields);
    };

    void OnStateEnter(Animator& animator) override;

    static void Describe(Fields<StateMachineRandomBehaviour>& fields);

private:
    std::vector<RandomRange> randomParameters;
};

} // namespace Nuvo

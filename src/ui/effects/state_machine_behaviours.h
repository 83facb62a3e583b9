#pragma once

#include "engine/animation/state_behaviour.h"
#include "engine/math/animation_curve.h"

namespace Nuvo {

/// Gives parameters their defaults again when its state is entered.
class StateMachineParameterReset : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator) override;

    static void Describe(Fields<StateMachineParameterReset>& fields);

private:
    /// None means all.
    std::vector<std::string> parameterNames;
};

/// Draws new values for float parameters when its state is entered.
class StateMachineRandomBehaviour : public StateBehaviour {
public:
    struct RandomRange {
        std::string parameterName;
        /// Read at a random time from 0 to 1.
        AnimationCurve valueCurve = AnimationCurve::Linear();

        static void Describe(Fields<RandomRange>& fields);
    };

    void OnStateEnter(Animator& animator) override;

    static void Describe(Fields<StateMachineRandomBehaviour>& fields);

private:
    std::vector<RandomRange> randomParameters;
};

} // namespace Nuvo

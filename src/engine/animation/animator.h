#pragma once

#include "engine/animation/animator_state.h"
#include "engine/scene/component.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

#include <functional>

namespace Engine {

NAMED_ENUM(AnimatorParameterType, Bool, Trigger, Float, Int);

struct AnimatorParameter {
    std::string name;
    AnimatorParameterType type = AnimatorParameterType::Bool;
    /// For a bool, 1 is on.
    float defaultValue = 0;

    static void Describe(Fields<AnimatorParameter>& fields);
};

/// A state machine that moves nodes. It begins in its first state whenever it is enabled, and takes
/// at most one transition a frame. A name that it does not know is warned of and ignored.
///
///     <Animator>
///       <parameters><Parameter name="Jump" type="trigger"/></parameters>
///       <states>
///         <State name="Idle" loop="true"/>
///         <State name="Jump" on="Jump" length="0.4" next="Idle">
///           <tracks><Track node="@body" property="position" by="0 1 0" curve="0 0, 0.5 1 0, 1 0"/></tracks>
///           <events><Event time="0.4" method="EmitParticles" text="Dust" number="8"/></events>
///         </State>
///       </states>
///     </Animator>
class Animator final : public Component {
public:
    /// Enters a state at once, that fraction of the way through it. Earlier events are skipped.
    void Play(std::string_view stateName, float fraction = 0);
    /// Empty while it is in none.
    std::string_view StateName() const;

    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = std::fmax(value, 0.0f); }

    const std::vector<AnimatorParameter>& Parameters() const { return parameters; }
    float GetFloat(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    void SetFloat(std::string_view name, float value);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    /// It stays set until a transition uses it, or it is switched off like a bool.
    void SetTrigger(std::string_view name) { SetBool(name, true); }

    /// Puts the copies of its nodes where the nodes themselves rest.
    void RestCopies(const std::function<Ref<SceneNode>(const SceneNode&)>& copyOf) const;

    static void Describe(Fields<Animator>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override { Leave(); }

private:
    /// One property of a node that is away from its rest.
    struct Channel {
        Handle<SceneNode> node;
        AnimatedProperty property;
        Vector3 rest = {};
        /// As the animator last left it. Anything else is a new rest, such as a layout's.
        Vector3 shown = {};
        /// How far it is from there, and how far the state before had left it.
        Vector3 change = {};
        Vector3 leftover = {};

        bool Moves(const AnimationTrack& track) const { return track.node == node && track.property == property; }
        bool IsAsShown() const;
        void Write();
    };

    void OnUpdate() override;

    const AnimatorParameter* FindParameter(std::string_view name) const;
    const AnimatorParameter* ConditionOf(const AnimatorState& reached) const;
    const AnimatorState* FindState(std::string_view name) const;

    void Enter(const AnimatorState& entered, float fraction);
    /// Null for a node that is gone.
    Channel* ChannelOf(const Handle<SceneNode>& node, AnimatedProperty property);
    void Leave();
    void TakeTransition();
    bool YieldsToBools() const;
    void Advance(double seconds);
    /// Those that are due and have not fired in this pass. False when one of them changed the state.
    bool FireEvents();
    void Fire(const AnimationEvent& event);
    void Pose();

    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorState> states;
    float speed = 1;

    Dictionary<std::string, float> values;
    mutable HashSet<std::string> unknownParameters;
    const AnimatorState* state = nullptr;
    /// Seconds into the present pass.
    double time = 0;
    /// Events before this have fired, or were skipped.
    double firedUpTo = 0;
    bool isHolding = false;
    uint32_t changeCount = 0;
    /// How much of the leftovers still shows.
    double secondsInState = 0;
    /// Those that the state's tracks move, and those that only the state before had moved.
    std::vector<Channel> channels;
};

} // namespace Engine

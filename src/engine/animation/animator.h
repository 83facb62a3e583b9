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
    /// The parameter's initial value. For a bool, 1 means true.
    float defaultValue = 0;

    static void Describe(Fields<AnimatorParameter>& fields);
};

/// A state machine that animates nodes. It enters its first state when it is enabled. An unknown state or parameter
/// name is ignored, with a warning.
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
    /// Enters a state immediately, and begins at this fraction of its length. Unless `fraction` is 0, the events up to
    /// this point don't run.
    void Play(std::string_view stateName, float fraction = 0);
    /// The name of the current state, or an empty text if there is none.
    std::string_view StateName() const;

    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = std::fmax(value, 0.0f); }

    const std::vector<AnimatorParameter>& Parameters() const { return parameters; }
    float GetFloat(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    void SetFloat(std::string_view name, float value);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    /// Sets a trigger parameter. It stays set until it causes a transition, or until `SetBool` clears it.
    void SetTrigger(std::string_view name) { SetBool(name, true); }

    /// Gives the copies of the animated nodes the pose that the originals have without the animation. This runs when a
    /// node is cloned. `copyOf` returns the copy of a node, or null.
    void GiveRestPoseToCopies(const std::function<Ref<SceneNode>(const SceneNode&)>& copyOf) const;

    static void Describe(Fields<Animator>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override { Leave(); }

private:
    /// One property of one node that the animator changes.
    struct Channel {
        Handle<SceneNode> node;
        AnimatedProperty property;
        /// The value of the property without the animation.
        Vector3 restValue = {};
        /// The value that the animator wrote last. If the property has another value now, other code has changed it,
        /// for example a layout. `Pose` then uses the new value as `restValue`.
        Vector3 lastWritten = {};
        /// The value that the animation currently adds to the property. For a scale, this is a fraction: 0.1 makes the
        /// node a tenth larger.
        Vector3 change = {};
        /// If the state fades in, this is the `change` with which the previous state ended. It fades out, so that the
        /// node doesn't jump.
        Vector3 changeByPreviousState = {};

        bool IsChangedBy(const AnimationTrack& track) const { return track.node == node && track.property == property; }
        bool IsUntouchedByOthers() const;
        void Write();
    };

    void OnUpdate() override;

    const AnimatorParameter* FindParameter(std::string_view name) const;
    const AnimatorParameter* StartParameterOf(const AnimatorState& reached) const;
    const AnimatorState* FindState(std::string_view name) const;

    void Enter(const AnimatorState& entered, float fraction);
    /// Returns the channel of this property, and creates it if necessary. Returns null if the node no longer exists.
    Channel* GetOrAddChannel(const Handle<SceneNode>& node, AnimatedProperty property);
    void Leave();
    void TakeTransition();
    bool CanLeaveStateWithoutTrigger() const;
    void Advance(double seconds);
    /// Runs the events that have become due since the last call. Returns false if one of them has changed the state.
    bool FireEvents();
    void Fire(const AnimationEvent& event);
    void Pose();

    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorState> states;
    float speed = 1;

    Dictionary<std::string, float> values;
    mutable HashSet<std::string> unknownParameters;
    const AnimatorState* state = nullptr;
    /// The current position within the state, in seconds from its beginning. Each repetition of a looping state begins
    /// at 0 again.
    double time = 0;
    /// All events up to this time in the state have run or were skipped.
    double firedUpTo = 0;
    bool hasEnded = false;
    uint32_t stateChangeCount = 0;
    /// How many seconds of the state have been played, including repetitions. This determines how far the previous
    /// state's pose has faded out.
    double secondsInState = 0;
    /// The properties that the current state changes. If the state fades in, this also includes those that the previous
    /// state has changed.
    std::vector<Channel> channels;
};

} // namespace Engine

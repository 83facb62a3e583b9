#include "engine/animation/animator.h"

#include "engine/animation/state_behaviour.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

/// The tolerance for comparing the animator's times, in seconds. These times are sums of frame lengths, so they may be
/// slightly too small because of rounding.
constexpr double timeTolerance = 1e-5;

// The next two functions read and write the animated property of a node. The position of a `RectTransform` is relative
// to its anchors, so an animation still fits after the parent has been resized.

Vector3 ReadProperty(const SceneNode& node, AnimatedProperty property) {
    if (property == AnimatedProperty::Rotation)
        return node.LocalEulerAngles();
    if (property == AnimatedProperty::Scale)
        return node.LocalScale();
    const RectTransform* rect = RectTransform::Of(node);
    return rect ? rect->AnchoredPosition3D() : node.LocalPosition();
}

void WriteProperty(SceneNode& node, AnimatedProperty property, Vector3 value) {
    if (property == AnimatedProperty::Rotation)
        node.SetLocalEulerAngles(value);
    else if (property == AnimatedProperty::Scale)
        node.SetLocalScale(value);
    else if (RectTransform* rect = RectTransform::Of(node))
        rect->SetAnchoredPosition3D(value);
    else
        node.SetLocalPosition(value);
}

} // namespace

void AnimatorParameter::Describe(Fields<AnimatorParameter>& fields) {
    fields.Add("name", &AnimatorParameter::name)
        .Add("type", &AnimatorParameter::type)
        .Add("default", &AnimatorParameter::defaultValue);
}

bool Animator::Channel::IsUntouchedByOthers() const {
    return node && ReadProperty(*node, property) == lastWritten;
}

void Animator::Channel::Write() {
    // For a scale, `change` is a fraction of the value.
    const Vector3 difference = property == AnimatedProperty::Scale ? restValue.Scaled(change) : change;
    WriteProperty(*node, property, restValue + difference);
    lastWritten = ReadProperty(*node, property);
}

void Animator::Play(std::string_view stateName, float fraction) {
    if (const AnimatorState* found = FindState(stateName))
        Enter(*found, Clamp01(fraction));
    else
        Console::LogWarning(Format("The animator has no state '{0}'", stateName), this);
}

std::string_view Animator::StateName() const {
    return state ? std::string_view(state->name) : std::string_view();
}

float Animator::GetFloat(std::string_view name) const {
    const AnimatorParameter* parameter = FindParameter(name);
    return parameter ? values.Get(name, parameter->defaultValue) : 0;
}

void Animator::SetFloat(std::string_view name, float value) {
    if (FindParameter(name))
        values.Set(std::string(name), value);
}

void Animator::Describe(Fields<Animator>& fields) {
    fields.Add("parameters", &Animator::parameters)
        .Add("states", &Animator::states)
        .Property("speed", &Animator::Speed, &Animator::SetSpeed);
}

void Animator::OnEnable() {
    if (!state && !states.empty())
        Enter(states.front(), /*fraction=*/0);
}

void Animator::OnUpdate() {
    TakeTransition();
    if (state && !hasEnded && speed > 0)
        Advance(Time::DeltaTime() * speed);
}

const AnimatorParameter* Animator::FindParameter(std::string_view name) const {
    const auto found = std::ranges::find(parameters, name, &AnimatorParameter::name);
    if (found != parameters.end())
        return &*found;
    if (unknownParameters.Add(std::string(name)))
        Console::LogWarning(Format("The animator has no parameter '{0}'", name), this);
    return nullptr;
}

const AnimatorParameter* Animator::StartParameterOf(const AnimatorState& reached) const {
    const std::string_view condition = reached.startCondition;
    return condition.empty() ? nullptr : FindParameter(condition.substr(condition.starts_with('!') ? 1 : 0));
}

const AnimatorState* Animator::FindState(std::string_view name) const {
    const auto found = std::ranges::find(states, name, &AnimatorState::name);
    return found == states.end() ? nullptr : &*found;
}

void Animator::Enter(const AnimatorState& entered, float fraction) {
    const std::vector<Channel> previousChannels = channels;
    Leave();
    state = &entered;
    time = entered.length * fraction;
    // Unless `fraction` is 0, the events up to this point are skipped.
    firedUpTo = fraction > 0 ? time + timeTolerance : 0;
    for (const AnimationTrack& track : entered.tracks)
        GetOrAddChannel(track.node, track.property);
    // If this state fades in, the changes of the previous state fade out at the same time.
    if (entered.fade > 0) {
        for (const Channel& previous : previousChannels) {
            if (Channel* channel = GetOrAddChannel(previous.node, previous.property))
                channel->changeByPreviousState = previous.change;
        }
    }
    Pose();

    const uint32_t stateChangeCountAtStart = stateChangeCount;
    for (const Handle<StateBehaviour>& behaviour : Node().GetComponents<StateBehaviour>()) {
        if (stateChangeCount == stateChangeCountAtStart && behaviour && behaviour->IsEnabled() &&
            behaviour->state == entered.name)
            RunAndLogErrors(behaviour.Get(), [&] { behaviour->OnStateEnter(*this); });
    }
}

Animator::Channel* Animator::GetOrAddChannel(const Handle<SceneNode>& node, AnimatedProperty property) {
    if (!node)
        return nullptr;
    for (Channel& channel : channels) {
        if (channel.node == node && channel.property == property)
            return &channel;
    }
    const Vector3 current = ReadProperty(*node, property);
    return &channels.emplace_back(
        Channel{.node = node, .property = property, .restValue = current, .lastWritten = current});
}

void Animator::Leave() {
    for (Channel& channel : channels) {
        // Takes back what the animation has added to the property. A value that other code has set stays.
        channel.change = {};
        if (channel.IsUntouchedByOthers())
            channel.Write();
    }
    channels.clear();
    secondsInState = 0;
    state = nullptr;
    hasEnded = false;
    ++stateChangeCount;
}

void Animator::TakeTransition() {
    const AnimatorState* nextState = nullptr;
    for (const AnimatorState& candidate : states) {
        const AnimatorParameter* parameter = StartParameterOf(candidate);
        const bool mustBeOff = candidate.startCondition.starts_with('!');
        if (!parameter || GetBool(parameter->name) == mustBeOff)
            continue;
        if (parameter->type == AnimatorParameterType::Trigger) {
            // A trigger interrupts any state, and is used up.
            SetBool(parameter->name, false);
            return Enter(candidate, /*fraction=*/0);
        }
        if (!nextState)
            nextState = &candidate;
    }
    if (nextState && nextState != state && CanLeaveStateWithoutTrigger())
        Enter(*nextState, /*fraction=*/0);
}

// Whether a bool parameter may now start another state. It may do so if the current state loops, or if the current
// state is also one that a bool parameter starts. Other states, such as a jump, are not interrupted, even if a bool is
// always on.
bool Animator::CanLeaveStateWithoutTrigger() const {
    if (!state || state->loop)
        return true;
    const AnimatorParameter* parameter = StartParameterOf(*state);
    return parameter && parameter->type != AnimatorParameterType::Trigger;
}

void Animator::Advance(double seconds) {
    time += seconds;
    secondsInState += seconds;
    bool isStillInState = FireEvents();
    if (!isStillInState)
        return;
    if (time + timeTolerance >= state->length) {
        // A state that names a next one plays only once, even if it loops. If `Play` finds no state with that name, the
        // current state stays, but has ended.
        hasEnded = !state->loop || state->length <= 0 || !state->next.empty();
        if (!state->next.empty())
            return Play(state->next);
        if (!hasEnded) {
            // Because of the tolerance, `time` can still be slightly less than the length.
            time = std::fmod(std::fmax(time - state->length, 0.0), state->length);
            firedUpTo = 0;
            isStillInState = FireEvents();
            if (!isStillInState)
                return;
        }
    }
    Pose();
}

// If an event changes the state, the remaining events of the former state are dropped.
bool Animator::FireEvents() {
    const double from = std::exchange(firedUpTo, time + timeTolerance);
    std::vector<AnimationEvent> due;
    std::ranges::copy_if(state->events, std::back_inserter(due),
                         [&](const AnimationEvent& event) { return event.time >= from && event.time < firedUpTo; });
    SortBy(due, [](const AnimationEvent& event) { return event.time; });

    const uint32_t stateChangeCountAtStart = stateChangeCount;
    for (const AnimationEvent& event : due) {
        if (stateChangeCount == stateChangeCountAtStart)
            Fire(event);
    }
    return stateChangeCount == stateChangeCountAtStart;
}

void Animator::Fire(const AnimationEvent& event) {
    bool hasReceiver = false;
    for (const Ref<Component>& component : std::vector(Node().Components())) {
        const MethodInfo* method = TypeRegistry::Instance().FindMethod(*component, event.method);
        if (method && !component->IsDestroyed()) {
            hasReceiver = true;
            RunAndLogErrors(component.Get(), [&] { method->call(*component, ListRef{event.text, event.number}); });
        }
    }
    if (!hasReceiver)
        Console::LogError(Format("Nothing receives the animation event '{0}'", event.method), this);
}

void Animator::Pose() {
    float fraction = state->length > 0 ? Clamp01(static_cast<float>(time / state->length)) : 1;
    // `offset` is the name of a parameter that shifts the animation in time.
    if (!state->offset.empty())
        fraction = std::fmod(fraction + GetFloat(state->offset), 1.0f);
    const float fadeProgress = state->fade > 0 ? Clamp01(static_cast<float>(secondsInState / state->fade)) : 1;
    const float weightOfState = Eased(Ease::InOutSine, fadeProgress);
    for (Channel& channel : channels) {
        if (!channel.node)
            continue;
        // If other code has changed the property, for example a layout, the animation continues from the new value.
        if (!channel.IsUntouchedByOthers())
            channel.restValue = ReadProperty(*channel.node, channel.property);
        channel.change = channel.changeByPreviousState * (1 - weightOfState);
        for (const AnimationTrack& track : state->tracks) {
            if (channel.IsChangedBy(track))
                channel.change += track.by * (track.curve.Evaluate(fraction) * weightOfState);
        }
        channel.Write();
    }
}

void Animator::GiveRestPoseToCopies(const std::function<Ref<SceneNode>(const SceneNode&)>& copyOf) const {
    for (const Channel& channel : channels) {
        const Ref<SceneNode> copy = channel.IsUntouchedByOthers() ? copyOf(*channel.node) : nullptr;
        if (copy)
            WriteProperty(*copy, channel.property, channel.restValue);
    }
}

} // namespace Engine

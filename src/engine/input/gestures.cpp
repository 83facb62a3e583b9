#include "engine/input/gestures.h"

#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"

#include <set>

namespace Engine {
namespace {

struct State {
    std::vector<Handle<GestureRecognizer>> recognizers;
    Gestures::CaptureRule captureRule;
    std::set<int> uncapturedPointerIds;
};

State state;

bool IsCapturedByInterface(Vector2 screenPoint) {
    const Handle<SceneNode> node = EventSystem::HitAt(screenPoint).node;
    if (!node)
        return false;
    // Without an answer of the rule, it depends on the handlers of the node and of those above it.
    if (const std::optional<bool> answer = state.captureRule ? state.captureRule(*node) : std::nullopt)
        return *answer;
    return FindHandlerNode<IPressHandler>(node) || FindHandlerNode<IClickHandler>(node) ||
           FindHandlerNode<IDragHandler>(node);
}

/// Returns the touches of this frame for the recognisers. The user interface didn't capture these touches when they
/// began.
std::vector<Pointer> UpdateUncapturedTouches() {
    std::vector<Pointer> touches;
    for (const Pointer& pointer : Input::Pointers()) {
        if (pointer.phase == PointerPhase::Began && !state.recognizers.empty() &&
            !IsCapturedByInterface(pointer.position))
            state.uncapturedPointerIds.insert(pointer.id);
        if (state.uncapturedPointerIds.contains(pointer.id))
            touches.push_back(pointer);
        if (!pointer.IsDown())
            state.uncapturedPointerIds.erase(pointer.id);
    }
    return touches;
}

} // namespace

void Gestures::Add(Handle<GestureRecognizer> recognizer) {
    Remove(recognizer);
    state.recognizers.push_back(std::move(recognizer));
}

void Gestures::Remove(const Handle<GestureRecognizer>& recognizer) {
    std::erase_if(state.recognizers,
                  [&](const Handle<GestureRecognizer>& each) { return !each || each == recognizer; });
    if (recognizer)
        recognizer->state = GestureState::Possible;
}

const std::vector<Handle<GestureRecognizer>>& Gestures::All() {
    return state.recognizers;
}

void Gestures::SetCaptureRule(CaptureRule rule) {
    state.captureRule = std::move(rule);
}

void Gestures::Process() {
    const std::vector<Pointer> touches = UpdateUncapturedTouches();
    // Only checks what is under the pointer if the wheel was turned.
    const float wheelNotches =
        Input::Wheel().y != 0 && !IsCapturedByInterface(Input::PointerPosition()) ? Input::Wheel().y : 0;
    for (const Handle<GestureRecognizer>& each : std::vector(state.recognizers)) {
        // A listener of an earlier recogniser can remove this one.
        const Ref<GestureRecognizer> recognizer = each.Lock();
        if (recognizer && std::ranges::count(state.recognizers, each) > 0)
            recognizer->Follow(touches, wheelNotches);
    }
}

void Gestures::Reset() {
    state = State();
}

} // namespace Engine

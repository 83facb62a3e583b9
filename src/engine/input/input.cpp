#include "engine/input/input.h"

#include <algorithm>
#include <utility>

namespace Engine {
namespace {

struct PointerChange {
    int id;
    PointerPhase phase;
    Vector2 position;
};

struct Keyboard {
    std::vector<Keystroke> keystrokes;
    std::string composition;
};

struct State {
    std::vector<Pointer> pointers;
    Vector2 pointerPosition;
    Vector2 wheel;
    Keyboard keyboard;

    std::vector<PointerChange> pendingChanges;
    Vector2 pendingWheel;
    Keyboard pendingKeyboard;

    std::string clipboard;
    bool isTyping = false;
};

State state;

void EndPhasesOfLastFrame() {
    std::erase_if(state.pointers, [](const Pointer& each) { return !each.IsDown() && each.id != Pointer::mouseId; });
    for (Pointer& pointer : state.pointers) {
        pointer.phase = pointer.IsDown() ? PointerPhase::Stationary : PointerPhase::Hovering;
        pointer.delta = {};
    }
}

/// Applies a change to its pointer, or a cancel to all pointers that are down. Returns false, without applying it, if
/// the change must wait for the next frame.
bool TryApply(const PointerChange& change) {
    if (change.phase == PointerPhase::Cancelled) {
        for (Pointer& pointer : state.pointers) {
            if (pointer.IsDown())
                pointer.phase = PointerPhase::Cancelled;
        }
        return true;
    }
    auto pointer = std::ranges::find(state.pointers, change.id, &Pointer::id);
    if (pointer == state.pointers.end()) {
        // After a cancel, the finger may still be down. It is ignored until it touches the screen again.
        if (change.id != Pointer::mouseId && change.phase != PointerPhase::Began)
            return true;
        pointer = state.pointers.insert(pointer, {.id = change.id, .position = change.position});
    }
    const bool wasPressedOrReleased = pointer->phase == PointerPhase::Began || pointer->phase == PointerPhase::Ended ||
                                      pointer->phase == PointerPhase::Cancelled;
    // The pointer has only one phase in each frame. So after a press, a release or a cancel, its next press, movement
    // or release waits for the next frame. The release after a movement waits, too.
    if (wasPressedOrReleased || (pointer->phase == PointerPhase::Moved && change.phase == PointerPhase::Ended))
        return false;

    pointer->delta += change.position - pointer->position;
    pointer->position = state.pointerPosition = change.position;
    if (change.phase == PointerPhase::Began)
        pointer->delta = {};
    const bool needsPointerDown = change.phase != PointerPhase::Began;
    if (pointer->IsDown() == needsPointerDown)
        pointer->phase = change.phase;
    return true;
}

} // namespace

const std::vector<Pointer>& Input::Pointers() {
    return state.pointers;
}

Vector2 Input::PointerPosition() {
    return state.pointerPosition;
}

Vector2 Input::Wheel() {
    return state.wheel;
}

const std::vector<Keystroke>& Input::Keystrokes() {
    return state.keyboard.keystrokes;
}

bool Input::WasPressed(Key key) {
    return std::ranges::any_of(Keystrokes(),
                               [key](const Keystroke& each) { return each.key == key && !each.isRepeat; });
}

const std::string& Input::Composition() {
    return state.keyboard.composition;
}

const std::string& Input::Clipboard() {
    return state.clipboard;
}

void Input::SetClipboard(std::string text) {
    state.clipboard = std::move(text);
}

bool Input::IsTyping() {
    return state.isTyping;
}

void Input::SetTyping(bool typing) {
    state.isTyping = typing;
    // Clear the composition, because an input method that is switched off may not report that its composition has
    // ended.
    if (!typing)
        state.pendingKeyboard.composition.clear();
}

void Input::FeedPress(Vector2 position, int id) {
    state.pendingChanges.push_back({id, PointerPhase::Began, position});
}

void Input::FeedMove(Vector2 position, int id) {
    state.pendingChanges.push_back({id, PointerPhase::Moved, position});
}

void Input::FeedRelease(Vector2 position, int id) {
    state.pendingChanges.push_back({id, PointerPhase::Ended, position});
}

void Input::CancelPresses() {
    state.pendingChanges.push_back({Pointer::mouseId, PointerPhase::Cancelled, {}});
}

void Input::FeedWheel(Vector2 notches) {
    state.pendingWheel += notches;
}

void Input::FeedKey(Key key, bool shift, bool control, bool isRepeat) {
    state.pendingKeyboard.keystrokes.push_back({key, shift, control, isRepeat});
}

void Input::FeedText(std::string text) {
    state.pendingKeyboard.keystrokes.push_back({.text = std::move(text)});
    state.pendingKeyboard.composition.clear();
}

void Input::FeedComposition(std::string text) {
    state.pendingKeyboard.composition = std::move(text);
}

void Input::BeginFrame() {
    EndPhasesOfLastFrame();
    // For example, a pointer can't be pressed and released in the same frame. The release then waits for the next
    // frame, and so do all changes of pointers after it, so that their order stays the same.
    auto firstWaiting = state.pendingChanges.begin();
    while (firstWaiting != state.pendingChanges.end() && TryApply(*firstWaiting))
        ++firstWaiting;
    state.pendingChanges.erase(state.pendingChanges.begin(), firstWaiting);

    state.wheel = std::exchange(state.pendingWheel, {});
    state.keyboard = state.pendingKeyboard;
    state.pendingKeyboard.keystrokes.clear();
}

void Input::Reset() {
    state = State();
}

} // namespace Engine

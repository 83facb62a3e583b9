/*
 * Pairs each accepted pointer press with a single release, using `isHeld` to remember that a
 * release is still owed.
 */
#include "engine/input/press_trigger.h"

#include "engine/controls/selectable.h"
#include "runtime/fields.h"

namespace Engine {

bool PressTrigger::IsPressed() const {
    return isHeld && Selectable::AllowsUseOf(Node());
}

void PressTrigger::OnPointerDown(const PointerEvent&) {
    isHeld = Selectable::AllowsUseOf(Node());
    if (isHeld)
        onPress.Invoke();
}

void PressTrigger::OnUpdate() {
    if (isHeld && !IsPressed())
        Release();
}

void PressTrigger::Release() {
    // `isHeld` is cleared before the listeners run, so a pointer-up that follows an early release
    // invokes nothing.
    if (std::exchange(isHeld, false))
        onRelease.Invoke();
}

void PressTrigger::Describe(Fields<PressTrigger>& fields) {
    fields.Add("onPress", &PressTrigger::onPress).Add("onRelease", &PressTrigger::onRelease);
}

} // namespace Engine

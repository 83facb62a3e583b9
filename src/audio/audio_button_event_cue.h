#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"

namespace Nuvo {

/// Plays a sound when the control on this node is pressed. If the sound has `SoundEvent::sustain`, its last part
/// follows only after the control was released. If the pointer has left the control or is dragging at the release, the
/// sound fades out instead.
class AudioButtonEventCue final : public Component, public IPressHandler, public IHoverHandler {
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent&) override { eventFired = eventName; }
    void OnPointerExit(const PointerEvent&) override { eventFired.reset(); }
    /// If the control is pressed, treats it as released, because a disabled component isn't notified of the release.
    /// Otherwise, the sound would count as still playing, and the next press would be silent.
    void OnDisable() override;

    static void Describe(Fields<AudioButtonEventCue>& fields);

    std::string eventName = "interface.generic.forward";

private:
    std::optional<std::string> eventFired;
    bool isPressed = false;
};

} // namespace Nuvo

#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"

namespace Nuvo {

/// Gives the control on its node a sound that starts with the press and gets its cue with the release.
class AudioButtonEventCue final : public Component, public IPressHandler, public IHoverHandler {
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent&) override { eventFired = eventName; }
    void OnPointerExit(const PointerEvent&) override { eventFired.reset(); }
    /// One that goes while it is pressed hears of no release, and its sound would wait for that and keep back the next.
    void OnDisable() override;

    static void Describe(Fields<AudioButtonEventCue>& fields);

    std::string eventName = "interface.generic.forward";

private:
    std::optional<std::string> eventFired;
    bool isPressed = false;
};

} // namespace Nuvo

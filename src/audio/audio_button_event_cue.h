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

    static void Describe(Fields<AudioButtonEventCue>& fields);

    std::string eventName = "interface.generic.forward";

private:
    std::optional<std::string> eventFired;
};

} // namespace Nuvo

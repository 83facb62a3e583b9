#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

/// Plays sound events for views and scenes. Their XML can call these methods in the events of controls and animations:
/// `onClick="@sounds.PlayOneshot('home.floor.change')"`.
class AudioEmitterUI final : public Component {
public:
    /// Whether this component is enabled and there is an audio controller. If not, the methods below do nothing.
    bool IsPlayerEnabled() const;

    void PlayEvent(const std::string& eventName, bool looping);
    void PlayOneshot(const std::string& eventName) { PlayEvent(eventName, /*looping=*/false); }
    void PlayLoopingEvent(const std::string& eventName) { PlayEvent(eventName, /*looping=*/true); }
    void StopEvent(const std::string& eventName);
    void CueEvent(const std::string& eventName) { Cue(eventName, /*keepInstance=*/false); }
    void CueAndRetainEvent(const std::string& eventName) { Cue(eventName, /*keepInstance=*/true); }

private:
    void Cue(const std::string& eventName, bool keepInstance);
};

} // namespace Nuvo

#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Engine {

/// A sound that the game can play. Code refers to it by its path.
struct SoundEvent {
    /// Whether the sound ends by itself.
    bool IsOneShot() const { return !loop && !sustain; }

    static void Describe(Fields<SoundEvent>& fields);

    std::string path;
    /// The addresses of the sound's clips. Without clips, the sound is silent.
    std::vector<std::string> clips;
    /// The name of the parameter that chooses one of several clips. Its value is the index of the clip.
    std::string parameter;
    float volume = 1;
    bool loop = false;
    /// Whether the sound waits at the end of its clip until `SoundInstance::Cue` lets it play `tail`.
    bool sustain = false;
    std::string tail;
    /// How long the sound fades when it is stopped with `SoundStop::FadeOut`, in seconds.
    float fadeOut = 0.1f;
};

/// Sound events that share a bus, which has a volume of its own. The sound engine reads all banks in the data files.
///
///     <SoundBank bus="bus:/Music">
///       <events><Event path="event:/music" clips="Sounds/Day, Sounds/Night" parameter="Hour" loop="true"/></events>
///     </SoundBank>
struct SoundBank : Asset {
    static constexpr const char* masterBus = "bus:/";

    static void Describe(Fields<SoundBank>& fields);

    std::string bus = masterBus;
    std::vector<SoundEvent> events;
};

} // namespace Engine

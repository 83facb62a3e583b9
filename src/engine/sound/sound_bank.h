#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Engine {

/// What the path of a sound event stands for.
struct SoundEvent {
    /// Whether it ends by itself.
    bool IsOneShot() const { return !loop && !sustain; }

    static void Describe(Fields<SoundEvent>& fields);

    std::string path;
    /// The addresses of clips, which are loaded when they are played. The first is, or the one that `parameter`
    /// numbers from 0. Without any it is silent.
    std::vector<std::string> clips;
    std::string parameter;
    float volume = 1;
    bool loop = false;
    /// After its clip it waits for a cue, and then plays `tail`.
    bool sustain = false;
    std::string tail;
    /// The seconds that it takes to fade when it is stopped gently.
    float fadeOut = 0.1f;
};

/// Sound events that share a bus. The sound engine knows every bank in the data.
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

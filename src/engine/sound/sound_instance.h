#pragma once

#include "engine/frame/deadline.h"
#include "engine/math/affine.h"
#include "engine/sound/sound_bank.h"
#include "engine/sound/sound_device.h"
#include "runtime/dictionary.h"

namespace Engine {

enum class SoundState { Playing, Sustaining, Stopped, Starting, Stopping };
enum class SoundStop { FadeOut, Immediate };

/// One playback of a sound event. It runs in real time, whatever the speed of the game. It continues even if no other
/// code keeps a reference to it.
class SoundInstance final : public Object {
public:
    SoundInstance(SoundEvent event, std::string bus) : event(std::move(event)), bus(std::move(bus)) {}

    const SoundEvent& GetEvent() const { return event; }
    SoundState State() const { return state; }
    /// Whether the instance can still be used. It becomes invalid when it has stopped and `Release` was called.
    bool IsValid() const { return !IsExpired(); }

    /// Plays the event from the beginning, even if it is already playing.
    void Start();
    void Stop(SoundStop how);
    /// Lets a sound event with `sustain` continue with its last part, `tail`, when the first part has ended. Without
    /// this call, the event stays silent after the first part.
    void Cue();
    /// Makes the instance invalid as soon as it has stopped. This doesn't stop it. Call this when the instance won't be
    /// started again.
    void Release();

    /// Returns the value of a parameter, or 0 if it was never set.
    float GetParameter(std::string_view name) const { return parameters.Get(name, 0); }
    void SetParameter(std::string name, float value);

    /// The factor by which the volume of the event is multiplied.
    float Volume() const { return volume; }
    void SetVolume(float value);

    /// The position of the sound. It is only stored, and doesn't affect what can be heard.
    Affine placement;

private:
    friend class SoundEngine;

    bool IsAudible() const { return state != SoundState::Stopped && state != SoundState::Sustaining; }
    std::string ChosenClip() const;
    float Gain() const;

    void Update();
    void PlayClip(std::string address);
    void EndClip();
    void ApplyGain();

    SoundEvent event;
    std::string bus;
    Dictionary<std::string, float> parameters;
    float volume = 1;

    SoundState state = SoundState::Stopped;
    std::string clip;
    /// Maps the addresses of clips to their playback. If a parameter selects another clip, the previous one is only
    /// silenced. When it is selected again, it continues where it was.
    Dictionary<std::string, std::unique_ptr<Voice>> voices;
    Deadline clipEnd;
    Deadline fadeEnd;
    bool isTailRequested = false;
    bool isInTail = false;
    bool expiresWhenStopped = false;
};

} // namespace Engine

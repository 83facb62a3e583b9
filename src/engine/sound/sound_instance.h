#pragma once

#include "engine/frame/deadline.h"
#include "engine/math/affine.h"
#include "engine/sound/sound_bank.h"
#include "engine/sound/sound_device.h"
#include "runtime/dictionary.h"

namespace Engine {

enum class SoundState { Playing, Sustaining, Stopped, Starting, Stopping };
enum class SoundStop { FadeOut, Immediate };

/// One playing of a sound event, timed in real time. It plays on whether or not anyone keeps it.
class SoundInstance final : public Object {
public:
    SoundInstance(SoundEvent event, std::string bus) : event(std::move(event)), bus(std::move(bus)) {}

    const SoundEvent& GetEvent() const { return event; }
    SoundState State() const { return state; }
    /// False once it has been released and has stopped.
    bool IsValid() const { return !IsExpired(); }

    /// From its beginning, even if it is playing.
    void Start();
    void Stop(SoundStop how);
    /// Lets a sustained event go on to its tail, now or when it gets there.
    void Cue();
    /// Gives it up, without stopping it.
    void Release();

    /// 0 until it is set.
    float GetParameter(std::string_view name) const { return parameters.Get(name, 0); }
    void SetParameter(std::string name, float value);

    /// A factor; 1 is as authored.
    float Volume() const { return volume; }
    void SetVolume(float value);

    /// Kept only: every sound is heard the same from anywhere.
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
    /// By clip. One that the parameter has left goes on where it was when it is chosen again.
    Dictionary<std::string, std::unique_ptr<Voice>> voices;
    Deadline clipEnd;
    Deadline fadeEnd;
    bool isCued = false;
    bool isInTail = false;
    bool isReleased = false;
};

} // namespace Engine

#include "engine/sound/sound_instance.h"

#include "engine/assets/assets.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_engine.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

namespace Engine {

void SoundInstance::Start() {
    if (!IsValid())
        return;
    isTailRequested = isInTail = false;
    state = SoundState::Starting;
    voices.Clear();
    PlayClip(ChosenClip());
}

void SoundInstance::Stop(SoundStop how) {
    if (how == SoundStop::FadeOut && IsAudible()) {
        const bool wasStopping = std::exchange(state, SoundState::Stopping) == SoundState::Stopping;
        if (!wasStopping)
            fadeEnd = Deadline::In(event.fadeOut, TimeBase::Real);
        return;
    }
    state = SoundState::Stopped;
    voices.Clear();
    // After `Release`, nobody will start this sound again.
    if (expiresWhenStopped)
        Expire();
}

void SoundInstance::Cue() {
    isTailRequested = true;
    if (state == SoundState::Sustaining)
        EndClip();
}

void SoundInstance::Release() {
    expiresWhenStopped = true;
    if (state == SoundState::Stopped)
        Expire();
}

void SoundInstance::SetParameter(std::string name, float value) {
    parameters.Set(std::move(name), value);
    if (IsAudible() && !isInTail && ChosenClip() != clip)
        PlayClip(ChosenClip());
}

void SoundInstance::SetVolume(float value) {
    volume = std::fmax(value, 0.0f);
    ApplyGain();
}

std::string SoundInstance::ChosenClip() const {
    if (event.clips.empty())
        return {};
    const int last = static_cast<int>(event.clips.size()) - 1;
    return event.clips[Clamp(RoundToInt(GetParameter(event.parameter)), 0, last)];
}

float SoundInstance::Gain() const {
    const auto fadeLeft = static_cast<float>(fadeEnd.moment - Deadline::Now(TimeBase::Real));
    const float fade = state == SoundState::Stopping ? InverseLerp(0, event.fadeOut, fadeLeft) : 1;
    return event.volume * volume * fade * SoundEngine::GainOfBus(bus);
}

void SoundInstance::Update() {
    if (state == SoundState::Starting)
        state = SoundState::Playing;
    // A looping sound doesn't end by itself.
    const bool isLooping = event.loop && !isInTail;
    if (state == SoundState::Stopping && fadeEnd.HasPassed())
        Stop(SoundStop::Immediate);
    else if (state == SoundState::Playing && !isLooping && clipEnd.HasPassed())
        EndClip();
    ApplyGain();
}

void SoundInstance::PlayClip(std::string address) {
    clip = std::move(address);
    clipEnd = Deadline::In(0, TimeBase::Real);
    SoundEngine::KeepWhileAudible(*this);
    // If the clip can't be loaded, this logs the error, and the clip has a length of 0.
    RunAndLogErrors(this, [this] {
        const Ref<SoundClip> loaded = clip.empty() ? nullptr : Assets::Get<SoundClip>(clip);
        if (!loaded)
            return;
        clipEnd = Deadline::In(loaded->Seconds(), TimeBase::Real);
        // When a parameter selects another clip, the voice of the former one is only silenced. If that clip is selected
        // again, `ApplyGain` restores its volume.
        if (SoundDevice* device = SoundEngine::Device(); device && !voices.Contains(clip))
            voices.Set(clip, device->Play(*loaded, event.loop && !isInTail, Gain()));
    });
    ApplyGain();
}

void SoundInstance::EndClip() {
    voices.Clear();
    if (!event.sustain || isInTail) {
        Stop(SoundStop::Immediate);
    } else if (isTailRequested) {
        // The state is still `Sustaining` if `Cue` has called this function.
        state = SoundState::Playing;
        isInTail = true;
        PlayClip(event.tail);
    } else {
        // The sound now waits silently for `Cue`.
        state = SoundState::Sustaining;
    }
}

void SoundInstance::ApplyGain() {
    // Silences the clips that are no longer selected.
    for (const auto& [address, voice] : voices)
        voice->SetGain(address == clip ? Gain() : 0);
}

} // namespace Engine

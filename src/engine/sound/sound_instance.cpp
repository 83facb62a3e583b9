#include "engine/sound/sound_instance.h"

#include "engine/sound/sound_engine.h"
#include "runtime/numeric.h"

namespace Engine {

void SoundInstance::Start() {
    if (!IsValid())
        return;
    isCued = isInTail = false;
    state = SoundState::Starting;
    PlayClip(ChosenClip());
}

void SoundInstance::Stop(SoundStop how) {
    if (how == SoundStop::FadeOut && IsAudible()) {
        if (std::exchange(state, SoundState::Stopping) != SoundState::Stopping)
            fadeEnd = Deadline::In(event.fadeOut, TimeBase::Real);
        return;
    }
    state = SoundState::Stopped;
    voice = nullptr;
    if (isReleased)
        Expire();
}

void SoundInstance::Cue() {
    isCued = true;
    if (state == SoundState::Sustaining)
        EndClip();
}

void SoundInstance::Release() {
    isReleased = true;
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

Ref<SoundClip> SoundInstance::ChosenClip() const {
    if (event.clips.empty())
        return nullptr;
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
    if (state == SoundState::Stopping && fadeEnd.HasPassed())
        Stop(SoundStop::Immediate);
    else if (state == SoundState::Playing && (!event.loop || isInTail) && clipEnd.HasPassed())
        EndClip();
    ApplyGain();
}

void SoundInstance::PlayClip(Ref<SoundClip> played) {
    clip = std::move(played);
    clipEnd = Deadline::In(clip ? clip->Seconds() : 0, TimeBase::Real);
    voice = nullptr;
    if (SoundDevice* device = SoundEngine::Device(); device && clip)
        voice = device->Play(*clip, event.loop && !isInTail, Gain());
    SoundEngine::KeepWhileAudible(*this);
}

void SoundInstance::EndClip() {
    if (!event.sustain || isInTail) {
        Stop(SoundStop::Immediate);
    } else if (isCued) {
        state = SoundState::Playing;
        isInTail = true;
        PlayClip(event.tail);
    } else {
        state = SoundState::Sustaining;
        voice = nullptr;
    }
}

void SoundInstance::ApplyGain() {
    if (voice)
        voice->SetGain(Gain());
}

} // namespace Engine

/*
 * Holds the state of sound playback for the whole program and moves it forward once per frame.
 * `Initialize` fills the event table and bus volumes from the sound banks. An instance enters the
 * `audible` list through `KeepWhileAudible` when it plays a clip, and this reference keeps it
 * alive until `AudibleInstances` finds that it is no longer audible. Volume changes and muting
 * reach the voices through `ApplyGains`, where the instances ask `GainOfBus` for their factor.
 */
#include "engine/sound/sound_engine.h"

#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"

#include <algorithm>

namespace Engine {
namespace {

struct RoutedEvent {
    SoundEvent event;
    std::string bus;
};

struct EngineState {
    std::unique_ptr<SoundDevice> device;
    Dictionary<std::string, RoutedEvent> events;
    // The master bus exists before any bank is read, because `GainOfBus` looks it up without
    // initializing.
    Dictionary<std::string, float> busVolumes{{SoundBank::masterBus, 1}};
    std::vector<Ref<SoundInstance>> audible;
    Affine listener;
    bool isInitialized = false;
    bool isMuted = false;
};

EngineState& State() {
    static EngineState state;
    return state;
}

EngineState& InitializedState() {
    SoundEngine::Initialize();
    return State();
}

} // namespace

void SoundEngine::Initialize() {
    if (IsInitialized())
        return;
    JoinFrameLoop();
    for (const Ref<SoundBank>& bank : Assets::AllSettings<SoundBank>()) {
        State().busVolumes.Set(bank->bus, 1);
        for (const SoundEvent& event : bank->events)
            State().events.Set(event.path, {event, bank->bus});
    }
    // Set last, so that the banks are read again on the next call if one of them has thrown an
    // error.
    State().isInitialized = true;
}

bool SoundEngine::IsInitialized() {
    return State().isInitialized;
}

void SoundEngine::SetDevice(std::unique_ptr<SoundDevice> device) {
    JoinFrameLoop();
    // The voices came from the old device, so they must go before it does. The states and end
    // times stay, so the instances still end on schedule.
    for (const Ref<SoundInstance>& instance : State().audible)
        instance->voices.Clear();
    State().device = std::move(device);
}

SoundEvent SoundEngine::GetEvent(std::string_view path) {
    return InitializedState().events.At(path).event;
}

Ref<SoundInstance> SoundEngine::CreateInstance(std::string_view path) {
    const RoutedEvent& routed = InitializedState().events.At(path);
    return New<SoundInstance>(routed.event, routed.bus);
}

std::vector<Ref<SoundInstance>> SoundEngine::AudibleInstances() {
    std::erase_if(State().audible, [](const Ref<SoundInstance>& instance) { return !instance->IsAudible(); });
    return State().audible;
}

float SoundEngine::BusVolume(std::string_view bus) {
    return InitializedState().busVolumes.At(bus);
}

void SoundEngine::SetBusVolume(std::string_view bus, float volume) {
    // Negative volumes and NaN become 0. There is no upper limit.
    InitializedState().busVolumes.At(bus) = std::fmax(volume, 0.0f);
    ApplyGains();
}

bool SoundEngine::IsMuted() {
    return State().isMuted;
}

void SoundEngine::SetMuted(bool muted) {
    JoinFrameLoop();
    State().isMuted = muted;
    ApplyGains();
}

void SoundEngine::SetListenerPlacement(const Affine& placement) {
    InitializedState().listener = placement;
}

SoundDevice* SoundEngine::Device() {
    return State().device.get();
}

float SoundEngine::GainOfBus(const std::string& bus) {
    if (State().isMuted || FrameLoop::IsPaused())
        return 0;
    const float master = State().busVolumes.At(SoundBank::masterBus);
    // With a master volume of 0.5 and a bus volume of 0.4, the result is 0.2. The master bus isn't
    // multiplied by itself.
    return bus == SoundBank::masterBus ? master : master * State().busVolumes.Get(bus, 1);
}

void SoundEngine::KeepWhileAudible(SoundInstance& instance) {
    // A second entry would update a restarted instance twice per frame.
    if (std::ranges::none_of(State().audible, [&](const Ref<SoundInstance>& kept) { return kept == &instance; }))
        State().audible.emplace_back(&instance);
}

void SoundEngine::JoinFrameLoop() {
    FrameLoop::On(FramePhase::Input).Add(&Update);
    FrameLoop::OnShutdown().Add(&Reset);
}

void SoundEngine::ApplyGains() {
    for (const Ref<SoundInstance>& instance : State().audible)
        instance->ApplyGain();
}

void SoundEngine::Update() {
    // This loops over a copy, so the list may change while instances start or stop clips.
    for (const Ref<SoundInstance>& instance : AudibleInstances())
        instance->Update();
}

void SoundEngine::Reset() {
    for (const Ref<SoundInstance>& instance : State().audible)
        instance->Stop(SoundStop::Immediate);
    // The instances have released their voices by now, so the device can be destroyed. The banks
    // are read again at the next use.
    State() = EngineState();
}

} // namespace Engine

/*
 * Passes animator events, which carry only a node name, on to the particle component registered
 * under that name. `OnCreate` fills two maps from the component's lists, one for plain systems and
 * one for wrappers, and `AddParticles` can extend them later. The event functions all go through
 * `CallFor`, which looks up the name and hands the component to a generic lambda, so one body
 * serves both types.
 */
#include "ui/effects/particle_animation_hooks.h"

#include "engine/particles/particle_system.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/effects/particle_system_wrapper.h"

namespace Nuvo {
namespace {

template <class T>
Handle<T> Lookup(const Dictionary<std::string, Handle<T>>& map, const std::string& name) {
    return map.Contains(name) ? map.At(name) : nullptr;
}

} // namespace

template <class Action>
void ParticleAnimationHooks::CallFor(const std::string& systemName, Action action) {
    // The wrappers are searched first. If a wrapper and a plain system share a name, the wrapper
    // gets the call, so its events are raised too.
    if (const Handle<ParticleSystemWrapper> wrapper = Lookup(wrappedParticleSystemMap, systemName))
        action(*wrapper);
    else if (const Handle<ParticleSystem> system = Lookup(particleSystemMap, systemName))
        action(*system);
    else
        Logging::LogError("{0}: Unknown Particle System: {1} for animation on {2}", Logging::GetLogPrefix(this),
                          systemName, Name());
}

void ParticleAnimationHooks::AddParticles(ParticleSystem& system) {
    particleSystemMap.Add(system.Name(), &system);
}

void ParticleAnimationHooks::AddParticles(ParticleSystemWrapper& wrapper) {
    wrappedParticleSystemMap.Add(wrapper.Name(), &wrapper);
}

void ParticleAnimationHooks::PlayParticles(const std::string& systemName) {
    CallFor(systemName, [this](auto& particles) { Start(particles); });
}

void ParticleAnimationHooks::PauseParticles(const std::string& systemName) {
    CallFor(systemName, [](auto& particles) { particles.Pause(); });
}

void ParticleAnimationHooks::ClearParticles(const std::string& systemName) {
    CallFor(systemName, [](auto& particles) { particles.Clear(); });
}

void ParticleAnimationHooks::StopParticles(const std::string& systemName) {
    CallFor(systemName, [&](auto& particles) {
        if (!destroyOnStop)
            return particles.Stop();
        // The overloads of `Forget` pick the map that fits the type. The entry goes before the
        // component is destroyed, so later events can't reach it through the map.
        Forget(particles, systemName);
        particles.Destroy();
    });
}

void ParticleAnimationHooks::EmitParticles(const std::string& systemName, int count) {
    CallFor(systemName, [count](auto& particles) { particles.Emit(count); });
}

void ParticleAnimationHooks::OnCreate() {
    for (const Handle<ParticleSystem>& system : particleSystems)
        AddParticles(*system);
    for (const Handle<ParticleSystemWrapper>& wrapper : wrappedParticleSystems)
        AddParticles(*wrapper);
}

void ParticleAnimationHooks::Start(ParticleSystem& system) const {
    system.Play();
    // With an offset of 2, the system starts two seconds in: `Simulate` moves it ahead without
    // restarting it, and the second `Play` lets it run on from there.
    if (offset > 0) {
        system.Simulate(offset, /*withChildren=*/true, /*restart=*/false);
        system.Play();
    }
}

void ParticleAnimationHooks::Start(ParticleSystemWrapper& wrapper) const {
    wrapper.Play();
}

void ParticleAnimationHooks::Describe(Fields<ParticleAnimationHooks>& fields) {
    fields.Add("systems", &ParticleAnimationHooks::particleSystems)
        .Add("wrappers", &ParticleAnimationHooks::wrappedParticleSystems)
        .Add("offset", &ParticleAnimationHooks::offset)
        .Add("destroyOnStop", &ParticleAnimationHooks::destroyOnStop);
}

} // namespace Nuvo

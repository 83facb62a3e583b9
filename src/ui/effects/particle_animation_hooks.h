#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

namespace Engine {
class ParticleSystem;
} // namespace Engine

namespace Nuvo {

class ParticleSystemWrapper;

/// Lets the events of an animator play, pause, clear and stop particle systems. Each event passes the name of the node
/// that has the `ParticleSystem` or the `ParticleSystemWrapper`.
class ParticleAnimationHooks : public Component {
public:
    /// Adds a particle system, so that the events of an animator can control it by the name of its node. The next
    /// function does the same for a `ParticleSystemWrapper`. They throw `ArgumentError` if a component of the same type
    /// and name has already been added.
    void AddParticles(ParticleSystem& system);
    void AddParticles(ParticleSystemWrapper& wrapper);

    void PlayParticles(const std::string& systemName);
    void PauseParticles(const std::string& systemName);
    void ClearParticles(const std::string& systemName);
    void StopParticles(const std::string& systemName);
    void EmitParticles(const std::string& systemName, int count);

    static void Describe(Fields<ParticleAnimationHooks>& fields);

protected:
    void OnCreate() override;

private:
    /// Finds the `ParticleSystemWrapper` or `ParticleSystem` with this name, and passes it to `action`. Logs an error
    /// if there is none.
    template <class Action>
    void CallFor(const std::string& systemName, Action action);

    void Start(ParticleSystem& system) const;
    void Start(ParticleSystemWrapper& wrapper) const;
    void Forget(const ParticleSystem&, const std::string& name) { particleSystemMap.Remove(name); }
    void Forget(const ParticleSystemWrapper&, const std::string& name) { wrappedParticleSystemMap.Remove(name); }

    /// How many seconds of a particle system are skipped when it is played. This has no effect on a
    /// `ParticleSystemWrapper`.
    float offset = 0;
    std::vector<Handle<ParticleSystem>> particleSystems;
    std::vector<Handle<ParticleSystemWrapper>> wrappedParticleSystems;
    /// Whether `StopParticles` destroys the particle system or its wrapper, instead of stopping it.
    bool destroyOnStop = false;

    Dictionary<std::string, Handle<ParticleSystem>> particleSystemMap;
    Dictionary<std::string, Handle<ParticleSystemWrapper>> wrappedParticleSystemMap;
};

} // namespace Nuvo

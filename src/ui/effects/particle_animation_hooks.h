#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

namespace Engine {
class ParticleSystem;
} // namespace Engine

namespace Nuvo {

class ParticleSystemWrapper;

/// Lets an animator's events drive particle systems, with their children, by the names of their nodes.
/// A wrapper comes before a plain system of the same name; an unknown name is logged.
class ParticleAnimationHooks : public Component {
public:
    /// Throws `ArgumentError` when it has one of that kind and name.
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
    /// Calls `action` with the wrapper or the system.
    template <class Action>
    void With(const std::string& systemName, Action action);

    void Start(ParticleSystem& system) const;
    void Start(ParticleSystemWrapper& wrapper) const;
    void Forget(const ParticleSystem&, const std::string& name) { particleSystemMap.Remove(name); }
    void Forget(const ParticleSystemWrapper&, const std::string& name) { wrappedParticleSystemMap.Remove(name); }

    /// Seconds by which a plain system is warmed up when it is played.
    float offset = 0;
    std::vector<Handle<ParticleSystem>> particleSystems;
    std::vector<Handle<ParticleSystemWrapper>> wrappedParticleSystems;
    /// Stopping destroys the component instead.
    bool destroyOnDisable = false;

    Dictionary<std::string, Handle<ParticleSystem>> particleSystemMap;
    Dictionary<std::string, Handle<ParticleSystemWrapper>> wrappedParticleSystemMap;
};

} // namespace Nuvo

#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"
#include "runtime/event.h"

namespace Engine {
class ParticleSystem;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// How births are noticed: by the clock and the system's rate, or by counting, which notices deaths too.
NAMED_ENUM(EmissionDetectionType, NONE, SIMULATE_RATE, PARTICLE_COUNT);

/// Makes the life of the particle system on its node observable. Every event names that system first.
class ParticleSystemWrapper : public Component {
public:
    struct SimulatedEventArgs {
        float t = 0;
        bool withChildren = true;
        bool restart = true;
        bool fixedTimeStep = true;
    };

    /// Plays a copy of an effect under `parent`, emitting from `target` if its shape asks for a
    /// renderer, and destroys it `killDelay` seconds after its duration.
    static void SpawnAndPlay(const SceneNode& effect, const Handle<SceneNode>& parent,
                             const Handle<Renderer>& target = nullptr, float killDelay = 0);

    /// Throws `NullReferenceError` when its node has none.
    ParticleSystem& GetParticleSystem() const;

    // Each acts on the system, then tells its own observers, then with children those of the wrappers beneath it.

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Emit(int count);
    void Simulate(float t, bool withChildren = true, bool restart = true, bool fixedTimeStep = true);
    bool IsAlive(bool withChildren = true) const;

    void NotifyPlayObservers(bool withChildren);
    void NotifyStopObservers(bool withChildren);

    /// Those on active nodes beneath it, as they were at the first call.
    const std::vector<Handle<ParticleSystemWrapper>>& GetChildWrappers();

    /// Also has a system that collides report its collisions.
    void AddParticleCollision(Callback<void(ParticleSystem&, Handle<SceneNode>)> handler);
    void RemoveParticleCollision(const Callback<void(ParticleSystem&, Handle<SceneNode>)>& handler);

    static void Describe(Fields<ParticleSystemWrapper>& fields);

    /// With `withChildren`.
    Event<ParticleSystem&, bool> played;
    Event<ParticleSystem&, bool> stopped;
    Event<ParticleSystem&, bool> paused;
    Event<ParticleSystem&, bool> cleared;
    Event<ParticleSystem&, SimulatedEventArgs> simulated;
    /// With the number of particles.
    Event<ParticleSystem&, int> emitted;
    Event<ParticleSystem&, int> particleBirth;
    Event<ParticleSystem&, int> particleDeath;

protected:
    void OnCreate() override;
    void OnEnable() override { isFirst = true; }
    void OnDisable() override;

private:
    template <class Args>
    void NotifyObservers(Event<ParticleSystem&, Args> ParticleSystemWrapper::* event, Args args, bool withChildren);

    void OnLateUpdate() override;
    void OnCollision(Handle<SceneNode> collidedObject);
    void DetectByCount(ParticleSystem& system);
    void DetectByRate(ParticleSystem& system);

    EmissionDetectionType emissionDetectionType = EmissionDetectionType::NONE;

    Event<ParticleSystem&, Handle<SceneNode>> particleCollision;
    Handle<ParticleSystem> particleSystem;
    std::optional<std::vector<Handle<ParticleSystemWrapper>>> childWrappers;
    bool isFirst = true;
    /// In game time; both are 0 while the system is not emitting.
    double nextEmissionTime = 0;
    double emissionInterval = 0;
    int lastParticleCount = 0;
};

} // namespace Nuvo

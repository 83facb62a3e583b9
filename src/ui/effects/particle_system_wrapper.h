#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"
#include "runtime/event.h"

namespace Engine {
class ParticleSystem;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// How new particles are detected. `SIMULATE_RATE` calculates their times from the emission rate. `PARTICLE_COUNT`
/// compares the number of particles with the last frame, and so also detects when particles disappear.
NAMED_ENUM(EmissionDetectionType, NONE, SIMULATE_RATE, PARTICLE_COUNT);

/// Controls the particle system on its node, and raises an event after each action. It also raises events for
/// collisions and for new particles. The first argument of each event is the particle system.
class ParticleSystemWrapper : public Component {
public:
    struct SimulatedEventArgs {
        float t = 0;
        bool withChildren = true;
        bool restart = true;
        bool fixedTimeStep = true;
    };

    /// Creates a copy of a particle system under `parent`, plays it, and destroys it `killDelay` seconds after its
    /// duration. If `shapeRenderer` is given, the particles appear around its node. This doesn't work for emitters of
    /// the shape `Box`.
    static void SpawnAndPlay(const SceneNode& effect, const Handle<SceneNode>& parent,
                             const Handle<Renderer>& shapeRenderer = nullptr, float killDelay = 0);

    /// Throws `NullReferenceError` if the node has no particle system.
    ParticleSystem& GetParticleSystem() const;

    // The next six functions control the particle system, and then raise the event for this action. If `withChildren`
    // is true, the wrappers beneath this node raise the same event, too.

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Emit(int count);
    void Simulate(float t, bool withChildren = true, bool restart = true, bool fixedTimeStep = true);
    bool IsAlive(bool withChildren = true) const;

    void NotifyPlayObservers(bool withChildren);
    void NotifyStopObservers(bool withChildren);

    /// Returns the wrappers beneath this node. Only the first call searches for them, and it ignores inactive nodes.
    const std::vector<Handle<ParticleSystemWrapper>>& GetChildWrappers();

    /// Adds a listener for the collisions of particles with the particle system's `floor`. Set the `floor` first,
    /// because this call turns on the collision events only if there is one.
    void AddParticleCollision(Callback<void(ParticleSystem&, Handle<SceneNode>)> handler);
    void RemoveParticleCollision(const Callback<void(ParticleSystem&, Handle<SceneNode>)>& handler);

    static void Describe(Fields<ParticleSystemWrapper>& fields);

    /// The second argument of the next four events is `withChildren`.
    Event<ParticleSystem&, bool> played;
    Event<ParticleSystem&, bool> stopped;
    Event<ParticleSystem&, bool> paused;
    Event<ParticleSystem&, bool> cleared;
    Event<ParticleSystem&, SimulatedEventArgs> simulated;
    /// The second argument of the next three events is the number of particles.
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
    void ReportBirthsAndDeathsByCount(ParticleSystem& system);
    void ReportBirthsByRate(ParticleSystem& system);

    EmissionDetectionType emissionDetectionType = EmissionDetectionType::NONE;

    Event<ParticleSystem&, Handle<SceneNode>> particleCollision;
    Handle<ParticleSystem> particleSystem;
    std::optional<std::vector<Handle<ParticleSystemWrapper>>> childWrappers;
    bool isFirst = true;
    /// The game time at which the next particle is expected, and the seconds between two particles. Both are 0 until
    /// the first particle is detected.
    double nextEmissionTime = 0;
    double emissionInterval = 0;
    int lastParticleCount = 0;
};

} // namespace Nuvo

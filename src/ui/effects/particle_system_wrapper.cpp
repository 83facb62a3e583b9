/*
 * Forwards playback calls to the node's particle system and then raises the matching event, on
 * request also on the wrappers beneath this node. `OnCreate` stores the system and listens to its
 * collisions, which are passed on through `particleCollision`. From then on, `OnLateUpdate`
 * reports a system that began to play with its node, and looks for new particles in the way that
 * `emissionDetectionType` selects. `SpawnAndPlay` stands apart from this and plays a temporary
 * copy of an effect.
 */
#include "ui/effects/particle_system_wrapper.h"

#include "engine/data/instantiate.h"
#include "engine/frame/frame_time.h"
#include "engine/particles/particle_system.h"
#include "engine/render/renderer.h"
#include "foundation/ui/transform_extension.h"
#include "runtime/fields.h"

namespace Nuvo {

// The event is passed as a pointer to a member, so the same event can be raised on this wrapper
// and on its children, each with its own particle system as the sender. A wrapper without a stored
// system is skipped.
template <class Args>
void ParticleSystemWrapper::NotifyObservers(Event<ParticleSystem&, Args> ParticleSystemWrapper::* event, Args args,
                                            bool withChildren) {
    const auto raiseEvent = [&](ParticleSystemWrapper& wrapper) {
        if (const Handle<ParticleSystem> sender = wrapper.particleSystem)
            (wrapper.*event).Invoke(*sender, args);
    };
    raiseEvent(*this);
    if (!withChildren)
        return;
    for (const Handle<ParticleSystemWrapper>& child : GetChildWrappers()) {
        // The list is kept from the first search on, so each handle is checked before it is used.
        if (child)
            raiseEvent(*child);
    }
}

void ParticleSystemWrapper::SpawnAndPlay(const SceneNode& effect, const Handle<SceneNode>& parent,
                                         const Handle<Renderer>& shapeRenderer, float killDelay) {
    const Handle<SceneNode> instance = Instantiate(effect, parent);
    const Handle<ParticleSystem> system = instance->GetComponent<ParticleSystem>();
    if (!system) {
        instance->Destroy();
        return;
    }
    TransformExtension::SetToIndentity(*instance);
    // With the shape `Box`, particles always appear around the system's own node.
    if (shapeRenderer && system->shape != EmitterShape::Box)
        system->shapeRenderer = shapeRenderer;
    // A duration of 3 and a `killDelay` of 0.5 give the copy 3.5 seconds. A negative `killDelay`
    // shortens this, but not below 0.
    instance->DestroyAfter(std::max(system->duration + killDelay, 0.0f));
    // Goes through the wrapper if the copy has one, because playing the system directly wouldn't
    // raise `played`.
    if (const Handle<ParticleSystemWrapper> wrapper = instance->GetComponent<ParticleSystemWrapper>())
        wrapper->Play();
    else
        system->Play();
}

ParticleSystem& ParticleSystemWrapper::GetParticleSystem() const {
    // The search is for calls that come before `OnCreate` has stored the system.
    return particleSystem ? *particleSystem : *GetComponent<ParticleSystem>();
}

void ParticleSystemWrapper::Play(bool withChildren) {
    GetParticleSystem().Play(withChildren);
    // This only raises events. Playing the child systems is left to the `withChildren` of the call
    // above, so `Play` isn't called on the child wrappers.
    NotifyPlayObservers(withChildren);
}

void ParticleSystemWrapper::Stop(bool withChildren) {
    GetParticleSystem().Stop(withChildren);
    NotifyStopObservers(withChildren);
}

void ParticleSystemWrapper::Pause(bool withChildren) {
    GetParticleSystem().Pause(withChildren);
    NotifyObservers(&ParticleSystemWrapper::paused, withChildren, withChildren);
}

void ParticleSystemWrapper::Clear(bool withChildren) {
    GetParticleSystem().Clear(withChildren);
    NotifyObservers(&ParticleSystemWrapper::cleared, withChildren, withChildren);
}

void ParticleSystemWrapper::Emit(int count) {
    GetParticleSystem().Emit(count);
    NotifyObservers(&ParticleSystemWrapper::emitted, count, /*withChildren=*/false);
}

void ParticleSystemWrapper::Simulate(float t, bool withChildren, bool restart, bool fixedTimeStep) {
    GetParticleSystem().Simulate(t, withChildren, restart, fixedTimeStep);
    NotifyObservers(&ParticleSystemWrapper::simulated, SimulatedEventArgs{t, withChildren, restart, fixedTimeStep},
                    withChildren);
}

bool ParticleSystemWrapper::IsAlive(bool withChildren) const {
    return GetParticleSystem().IsAlive(withChildren);
}

void ParticleSystemWrapper::NotifyPlayObservers(bool withChildren) {
    NotifyObservers(&ParticleSystemWrapper::played, withChildren, withChildren);
}

void ParticleSystemWrapper::NotifyStopObservers(bool withChildren) {
    NotifyObservers(&ParticleSystemWrapper::stopped, withChildren, withChildren);
}

const std::vector<Handle<ParticleSystemWrapper>>& ParticleSystemWrapper::GetChildWrappers() {
    if (!childWrappers) {
        childWrappers = Node().GetComponentsInChildren<ParticleSystemWrapper>();
        // `NotifyObservers` raises the event on this wrapper separately. If it stayed in the list,
        // its listeners would be called twice.
        std::erase(*childWrappers, Handle<ParticleSystemWrapper>(this));
    }
    return *childWrappers;
}

void ParticleSystemWrapper::AddParticleCollision(Callback<void(ParticleSystem&, Handle<SceneNode>)> handler) {
    particleCollision.Add(std::move(handler));
    if (GetParticleSystem().floor)
        GetParticleSystem().sendsCollisions = true;
}

void ParticleSystemWrapper::RemoveParticleCollision(const Callback<void(ParticleSystem&, Handle<SceneNode>)>& handler) {
    particleCollision.Remove(handler);
}

void ParticleSystemWrapper::OnCreate() {
    particleSystem = GetComponent<ParticleSystem>();
    particleSystem->onCollision.Add({this, &ParticleSystemWrapper::OnCollision});
}

void ParticleSystemWrapper::OnDisable() {
    // The counterpart to the report in `OnLateUpdate`: a system that plays on enabling is reported
    // as stopped when it is disabled, without a call to `Stop`.
    if (particleSystem && particleSystem->playOnEnable)
        NotifyStopObservers(/*withChildren=*/true);
}

void ParticleSystemWrapper::OnLateUpdate() {
    if (!particleSystem)
        return;
    // The flag is cleared in the first update after each `OnEnable`, so an automatic start is
    // reported once per activation, even if detection is off.
    const bool isFirstUpdate = std::exchange(isFirst, false);
    if (isFirstUpdate && particleSystem->playOnEnable)
        NotifyPlayObservers(/*withChildren=*/true);
    if (emissionDetectionType == EmissionDetectionType::NONE || !IsAlive())
        return;
    if (emissionDetectionType == EmissionDetectionType::PARTICLE_COUNT)
        ReportBirthsAndDeathsByCount(*particleSystem);
    else
        ReportBirthsByRate(*particleSystem);
}

void ParticleSystemWrapper::OnCollision(Handle<SceneNode> collidedObject) {
    particleCollision.Invoke(*particleSystem, std::move(collidedObject));
}

void ParticleSystemWrapper::ReportBirthsAndDeathsByCount(ParticleSystem& system) {
    // Only the net change since the last check counts. From 5 to 8 particles, `particleBirth` gets
    // 3; from 8 to 6, `particleDeath` gets 2. If as many appear as disappear, no event is raised.
    const int previousCount = std::exchange(lastParticleCount, system.ParticleCount());
    const int change = lastParticleCount - previousCount;
    if (change != 0)
        (change > 0 ? particleBirth : particleDeath).Invoke(system, std::abs(change));
}

void ParticleSystemWrapper::ReportBirthsByRate(ParticleSystem& system) {
    if (!system.IsPlaying() || !system.isEmissionEnabled || system.rate <= 0) {
        // After a pause in emission, the next particle is again reported at once, and the interval
        // is calculated anew from the current rate. Until such a reset, the interval stays as it
        // is.
        nextEmissionTime = emissionInterval = 0;
        return;
    }
    const double now = Time::GameTime();
    // The first particle is reported immediately, even if the game time is still 0.
    const bool isFirstParticle = nextEmissionTime == 0;
    if (!isFirstParticle && nextEmissionTime >= now)
        return;
    // At a rate of 4, the interval is 0.25. If the first particle is reported at 10.1, the next is
    // expected at 41 * 0.25 = 10.25. If the next frame only comes at 10.9, three intervals are
    // added, which gives 11.
    if (emissionInterval == 0)
        emissionInterval = 1.0 / system.rate;
    // Particles are expected at all multiples of the interval. This skips those that have passed, so only one particle
    // is reported, even after a slow frame.
    nextEmissionTime += std::ceil((now - nextEmissionTime) / emissionInterval) * emissionInterval;
    particleBirth.Invoke(system, 1);
}

void ParticleSystemWrapper::Describe(Fields<ParticleSystemWrapper>& fields) {
    fields.Add("detection", &ParticleSystemWrapper::emissionDetectionType);
}

} // namespace Nuvo

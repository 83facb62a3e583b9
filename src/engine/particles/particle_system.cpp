/*
 * Emits particles, moves them and turns them into quads for the renderers. Each `Step` ages and
 * moves the existing particles, removes expired ones, emits new ones and finally handles the
 * floor. It is driven by `OnUpdate` during play, or by `Simulate` with a time of the caller's
 * choice. Positions and velocities are in the local space of the node, and drawing and collisions
 * transform them as needed. The playback methods share `AffectedSystems`, which selects either
 * this system or all those of the node and its children.
 */
#include "engine/particles/particle_system.h"

#include "engine/render/mesh_builder.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

uint64_t NextSeed() {
    // Counting up gives each system a different random sequence, and systems created in the same
    // order get the same seeds in each run.
    static uint64_t seed = 0;
    return ++seed;
}

} // namespace

ParticleSystem::ParticleSystem() : random(NextSeed()) {}
ParticleSystem::~ParticleSystem() = default;

void ParticleSystem::Play(bool withChildren) {
    for (const Ref<ParticleSystem>& system : AffectedSystems(withChildren)) {
        // The exchange comes first so that the pause always ends. A paused system that is still
        // alive goes on with its old time and particles, while one that has run out starts again.
        const bool isResuming = std::exchange(system->isPaused, false) && system->IsAlive(/*withChildren=*/false);
        if (!isResuming && !system->isEmitting && system->IsActiveAndEnabled())
            system->StartEmitting();
    }
}

void ParticleSystem::Stop(bool withChildren) {
    // Existing particles stay in the list. Only `Clear` removes them at once.
    for (const Ref<ParticleSystem>& system : AffectedSystems(withChildren))
        system->isEmitting = system->isPaused = false;
}

void ParticleSystem::Pause(bool withChildren) {
    for (const Ref<ParticleSystem>& system : AffectedSystems(withChildren))
        system->isPaused = true;
}

void ParticleSystem::Clear(bool withChildren) {
    for (const Ref<ParticleSystem>& system : AffectedSystems(withChildren))
        system->particles.clear();
}

void ParticleSystem::Emit(int count) {
    if (IsActiveAndEnabled())
        AddParticles(count);
}

void ParticleSystem::AddParticles(int count) {
    // Once `maxParticles` is reached, the rest of `count` is dropped, not postponed. A negative
    // count adds nothing.
    for (; count > 0 && ParticleCount() < maxParticles; --count)
        particles.push_back(NewParticle());
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart, bool fixedTimeStep) {
    // The time is split into equal steps close to the fixed one, so that their sum is still
    // `seconds`. With a fixed step of 0.02, 0.085 seconds become 4 steps of 0.02125. At least one
    // step is made, even for 0 seconds.
    const int steps = fixedTimeStep ? std::max(RoundToInt(seconds / Time::fixedDeltaTime), 1) : 1;
    for (const Ref<ParticleSystem>& system : AffectedSystems(withChildren)) {
        if (restart) {
            system->particles.clear();
            system->StartEmitting();
        }
        // Stops if a listener of `onCollision` has destroyed the system.
        for (int i = 0; i < steps && !system->IsDestroyed(); ++i)
            system->Step(std::fmax(seconds, 0.0f) / static_cast<float>(steps));
        // The pause holds the simulated state. A later `Play` resumes from it if the system is
        // still alive.
        system->isPaused = true;
    }
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    if (isEmitting || !particles.empty())
        return true;
    // The list includes this system again, so the inner call must exclude children, or the
    // recursion wouldn't end.
    return withChildren && std::ranges::any_of(AffectedSystems(/*withChildren=*/true), [](const auto& system) {
               return system->IsAlive(/*withChildren=*/false);
           });
}

void ParticleSystem::AddQuads(MeshBuilder& mesh, const Affine& toMesh, Vector3 right, Vector3 up, Color tint) const {
    mesh.UseTexture(sprite ? sprite->GetTexture() : nullptr);
    // Only the length of the x axis is used as the scale, so particles stay square under an uneven
    // scale. Halving gives the distance from the center to an edge.
    const float halfInitialSize = size * toMesh.xAxis.Magnitude() / 2;
    for (const Particle& particle : particles) {
        // The fraction of the lifetime that has passed, from 0 at birth towards 1. It drives both
        // the size and the color.
        const float life = InverseLerp(0, particle.lifetime, particle.age);
        const float halfSize = halfInitialSize * sizeOverLife.Evaluate(life);
        const float sine = std::sin(particle.degrees * degreesToRadians) * halfSize;
        const float cosine = std::cos(particle.degrees * degreesToRadians) * halfSize;
        // Rotates both half axes in the plane of `right` and `up`. At 90 degrees, `toRight` points
        // along `up` and `toTop` along the negative `right`, which is a quarter turn.
        const Vector3 toRight = right * cosine + up * sine;
        const Vector3 toTop = up * cosine - right * sine;
        const Vector3 center = toMesh.MapPoint(particle.position);
        const Color32 shade = Color32::From(color.Evaluate(life) * tint);
        // The corners run from bottom left through top left and top right to bottom right, and the
        // texture coordinates must follow the same order.
        mesh.AddQuad({{{center - toRight - toTop, shade, {0, 0}},
                       {center - toRight + toTop, shade, {0, 1}},
                       {center + toRight + toTop, shade, {1, 1}},
                       {center + toRight - toTop, shade, {1, 0}}}});
    }
}

void ParticleSystem::Describe(Fields<ParticleSystem>& fields) {
    fields.Add("playOnEnable", &ParticleSystem::playOnEnable)
        .Add("duration", &ParticleSystem::duration)
        .Add("loop", &ParticleSystem::loop)
        .Add("emits", &ParticleSystem::isEmissionEnabled)
        .Add("rate", &ParticleSystem::rate)
        .Add("burst", &ParticleSystem::burst)
        .Add("shape", &ParticleSystem::shape)
        .Add("shapeRenderer", &ParticleSystem::shapeRenderer)
        .Add("area", &ParticleSystem::area)
        .Add("lifetime", &ParticleSystem::lifetime)
        .Add("speed", &ParticleSystem::speed)
        .Add("variation", &ParticleSystem::variation)
        .Add("spread", &ParticleSystem::spread)
        .Add("gravity", &ParticleSystem::gravity)
        .Add("spin", &ParticleSystem::spin)
        .Add("sprite", &ParticleSystem::sprite)
        .Add("size", &ParticleSystem::size)
        .Add("sizeOverLife", &ParticleSystem::sizeOverLife)
        .Add("color", &ParticleSystem::color)
        .Add("floor", &ParticleSystem::floor)
        .Add("sendsCollisions", &ParticleSystem::sendsCollisions)
        .Add("onCollision", &ParticleSystem::onCollision);
}

void ParticleSystem::OnEnable() {
    if (playOnEnable)
        Play(/*withChildren=*/false);
}

void ParticleSystem::OnDisable() {
    // `Stop` also ends a pause, and `Clear` removes the particles, so a system that is enabled
    // again can't resume its old state.
    Stop(/*withChildren=*/false);
    Clear(/*withChildren=*/false);
}

void ParticleSystem::OnUpdate() {
    if (IsPlaying())
        Step(Time::DeltaTime());
}

std::vector<Ref<ParticleSystem>> ParticleSystem::AffectedSystems(bool withChildren) const {
    // The cast lets const methods such as `IsAlive` use the same selection as those that change
    // the systems.
    if (!withChildren)
        return {const_cast<ParticleSystem*>(this)};
    const std::vector<Handle<ParticleSystem>> found = Node().GetComponentsInChildren<ParticleSystem>();
    return {found.begin(), found.end()};
}

void ParticleSystem::StartEmitting() {
    // Particles of an earlier run are kept. Only the clock and the fraction left over from
    // emission are reset, and the first step emits a burst.
    time = owedParticles = 0;
    isEmitting = isBurstDue = true;
}

void ParticleSystem::Step(float seconds) {
    for (Particle& particle : particles) {
        particle.age += seconds;
        // The velocity changes before the position, so gravity already affects the movement of
        // this step. It pulls along the y axis of the node, not of the world.
        particle.velocity.y -= gravity * seconds;
        particle.position += particle.velocity * seconds;
        particle.degrees += particle.spin * seconds;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    // New particles are added after the loop above, so they are first drawn where they appeared
    // and start moving in the next step.
    if (isEmitting)
        StepEmission(seconds);
    if (floor)
        Collide();
}

void ParticleSystem::StepEmission(float seconds) {
    // Tolerance for rounding errors in the sum of many small time steps. Without it, a particle or the next emission
    // pass could start one frame too late.
    constexpr float roundingTolerance = 1e-3f;
    // Fractions are carried over: at a rate of 10 and steps of 0.25 seconds, 2.5 particles are
    // owed, 2 appear, and the next step emits 3. Without looping, only the time left until
    // `duration` counts, so a long last step doesn't emit too many.
    owedParticles += rate * (loop ? seconds : std::fmin(seconds, duration - time));
    const int dueParticles = FloorToInt(owedParticles + roundingTolerance);
    owedParticles -= static_cast<float>(dueParticles);
    int dueBursts = std::exchange(isBurstDue, false) ? 1 : 0;

    // The clock advances only now, because the remaining duration above is measured from the start
    // of the step.
    time += seconds;
    if (!loop) {
        isEmitting = time + roundingTolerance < duration;
    } else {
        // A duration of 0 would mean endless repetitions.
        const float length = std::fmax(duration, Time::fixedDeltaTime);
        // With a duration of 2 and a time of 2.2, one repetition is complete, 0.2 remains and
        // another burst is due. A long step can complete several.
        const int repetitions = FloorToInt((time + roundingTolerance) / length);
        // The tolerance can count a repetition slightly early, such as at 1.9995 of 2, which would
        // leave a negative time.
        time = std::fmax(time - static_cast<float>(repetitions) * length, 0.0f);
        dueBursts += repetitions;
    }
    // The clock and the owed particles advance even while emission is disabled, so what was due in
    // that time isn't made up for later.
    if (isEmissionEnabled)
        AddParticles(dueParticles + dueBursts * burst);
}

void ParticleSystem::Collide() {
    // Only the height of the floor matters. It acts as an endless horizontal plane in world space.
    const float level = floor->Position().y;
    const auto isBelow = [&](const Particle& particle) { return Node().TransformPoint(particle.position).y < level; };
    // The event is sent at most once per step, however many particles hit the floor. A listener
    // may destroy this system, so this stays the last action of `Step`.
    if (std::erase_if(particles, isBelow) > 0 && sendsCollisions)
        onCollision.InvokeAndLogErrors(floor);
}

Particle ParticleSystem::NewParticle() {
    // Returns a random number whose absolute value is not greater than `limit`.
    const auto randomUpTo = [this](float limit) { return random.Range(-limit, limit); };
    // Values are only ever reduced: a speed of 5 with a variation of 0.2 gives 4 to 5.
    const auto randomlyReduced = [this](float value) { return value * (1 - random.Range(0.0f, variation)); };
    // Particles always appear in a box, whatever the `shape` is. Its middle is at this system, or for any other shape
    // than `Box`, at the `shapeRenderer` if there is one.
    const bool isOnRenderer = shape != EmitterShape::Box && shapeRenderer;
    const Vector3 origin = isOnRenderer ? Node().InverseTransformPoint(shapeRenderer->Node().Position()) : Vector3();
    // `area` holds full side lengths, hence the division: 4 along x gives offsets from -2 to 2.
    return {.position = origin + Vector3{randomUpTo(area.x), randomUpTo(area.y), randomUpTo(area.z)} / 2,
            .velocity =
                Quaternion::AngleAxis(randomUpTo(spread), Vector3::Forward()) * Vector3{0, randomlyReduced(speed), 0},
            .spin = randomUpTo(spin),
            .lifetime = randomlyReduced(lifetime)};
}

} // namespace Engine

#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/gradient.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "runtime/random.h"

namespace Engine {

class MeshBuilder;
class Sprite;

/// Where particles are born: in `area` about the system's node, or about that of a renderer.
NAMED_ENUM(EmitterShape, Box, MeshRenderer, SkinnedMeshRenderer);

/// In the space of its system's node.
struct Particle {
    Vector3 position;
    Vector3 velocity;
    float degrees = 0;
    float spin = 0;
    float age = 0;
    float lifetime = 0;
};

/// Emits and moves particles. A `ParticleRenderer` on its node draws them in the world, and
/// `InterfaceParticles` at or above it on a canvas. "Children" are the systems beneath it.
class ParticleSystem final : public Component {
public:
    ParticleSystem();
    ~ParticleSystem() override;

    /// Goes on from a pause, or starts emitting afresh. Nothing while it is emitting or inactive.
    void Play(bool withChildren = true);
    /// The particles live out their lives.
    void Stop(bool withChildren = true);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    /// Nothing while it is inactive, when particles would not age.
    void Emit(int count);
    /// Skips ahead and leaves it paused.
    void Simulate(float seconds, bool withChildren = true, bool restart = true, bool fixedTimeStep = true);

    bool IsAlive(bool withChildren = true) const;
    bool IsPlaying() const { return !isPaused && IsAlive(false); }
    int ParticleCount() const { return static_cast<int>(particles.size()); }

    /// Adds a quad for each particle, placed by `toMesh` and lying along two axes of the mesh.
    void AddQuads(MeshBuilder& mesh, const Affine& toMesh, Vector3 right, Vector3 up, Color tint) const;

    static void Describe(Fields<ParticleSystem>& fields);

    bool playOnEnable = true;
    /// Seconds of emission, after which it stops or loops.
    float duration = 1;
    bool loop = false;

    bool isEmissionEnabled = true;
    /// Particles a second, and at the start of each pass.
    float rate = 10;
    int burst = 0;
    static constexpr int maxParticles = 200;

    EmitterShape shape = EmitterShape::Box;
    Handle<Component> shapeRenderer;
    Vector3 area;

    float lifetime = 1;
    float speed = 1;
    /// How far below their setting a particle's lifetime and speed may fall, as a fraction.
    float variation = 0.3f;
    /// They leave within `spread` degrees of the y axis, turned about z.
    float spread = 180;
    float gravity = 0;
    /// At most this many degrees a second, either way.
    float spin = 0;

    /// Without one, plain squares.
    Ref<Sprite> sprite;
    float size = 1;
    AnimationCurve sizeOverLife = AnimationCurve::Linear(0, 1, 1, 1);
    Gradient color;

    /// Particles die when they fall through the level of this node, which enables collisions.
    Handle<SceneNode> floor;
    bool sendsCollisions = false;
    SceneEvent<Handle<SceneNode>> onCollision{this};

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnUpdate() override;

    std::vector<Ref<ParticleSystem>> Family(bool withChildren) const;
    void StartEmitting();
    void Step(float seconds);
    void StepEmission(float seconds);
    void Collide();
    void AddParticles(int count);
    Particle NewParticle();

    std::vector<Particle> particles;
    /// Its own, so that effects do not use up the game's draws.
    Random random;
    float time = 0;
    float owedParticles = 0;
    bool isBurstDue = false;
    bool isEmitting = false;
    bool isPaused = false;
};

} // namespace Engine

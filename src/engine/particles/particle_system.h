#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/gradient.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "runtime/random.h"

namespace Engine {

class MeshBuilder;
class Sprite;

/// Chooses the node around which particles appear: the system's own node for `Box`, and otherwise the node of
/// `shapeRenderer`. The particles always appear in a box, whose size is `area`.
NAMED_ENUM(EmitterShape, Box, MeshRenderer, SkinnedMeshRenderer);

/// One particle. Its position and velocity are in the space of the system's node.
struct Particle {
    Vector3 position;
    Vector3 velocity;
    float degrees = 0;
    float spin = 0;
    float age = 0;
    float lifetime = 0;
};

/// Emits and moves particles. A `ParticleRenderer` draws them in the world, and an `InterfaceParticles` on a canvas. If
/// `withChildren` is true, the functions below also apply to the particle systems on the active nodes beneath its own.
class ParticleSystem final : public Component {
public:
    ParticleSystem();
    ~ParticleSystem() override;

    /// Resumes a paused system. Otherwise, starts a new emission, unless the system is already emitting or is inactive.
    void Play(bool withChildren = true);
    /// Stops the emission. Existing particles stay until their lifetime ends.
    void Stop(bool withChildren = true);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    /// Emits particles immediately. Does nothing if the system is inactive, because its particles would not age.
    void Emit(int count);
    /// Advances the system by a number of seconds, and pauses it afterwards. If `restart` is true, it begins without
    /// particles and with a new emission.
    void Simulate(float seconds, bool withChildren = true, bool restart = true, bool fixedTimeStep = true);

    bool IsAlive(bool withChildren = true) const;
    bool IsPlaying() const { return !isPaused && IsAlive(/*withChildren=*/false); }
    int ParticleCount() const { return static_cast<int>(particles.size()); }

    /// Adds a square for each particle to `mesh`. `toMesh` converts positions into the space of the mesh, and `right`
    /// and `up` are the directions of the square's sides there.
    void AddQuads(MeshBuilder& mesh, const Affine& toMesh, Vector3 right, Vector3 up, Color tint) const;

    static void Describe(Fields<ParticleSystem>& fields);

    bool playOnEnable = true;
    /// How long the system emits particles, in seconds. Then the emission stops, or starts again if `loop` is true.
    float duration = 1;
    bool loop = false;

    bool isEmissionEnabled = true;
    /// `rate` is the number of particles per second. `burst` is the number of additional particles each time that the
    /// emission starts or is repeated.
    float rate = 10;
    int burst = 0;
    static constexpr int maxParticles = 200;

    EmitterShape shape = EmitterShape::Box;
    Handle<Component> shapeRenderer;
    Vector3 area;

    float lifetime = 1;
    float speed = 1;
    /// The lifetime and the speed of each particle are reduced by a random fraction between 0 and this value.
    float variation = 0.3f;
    /// The largest angle, in degrees, between the y axis and the direction in which a particle starts. All directions
    /// are in the xy plane.
    float spread = 180;
    float gravity = 0;
    /// The highest speed at which a particle rotates, in degrees per second. The actual speed and direction are random.
    float spin = 0;

    /// The picture of each particle. If it is null, particles are plain squares.
    Ref<Sprite> sprite;
    float size = 1;
    AnimationCurve sizeOverLife = AnimationCurve::Linear(0, 1, 1, 1);
    Gradient color;

    /// A particle that falls below the height of this node disappears. This is called a collision. If the node is null,
    /// there are no collisions.
    Handle<SceneNode> floor;
    bool sendsCollisions = false;
    SceneEvent<Handle<SceneNode>> onCollision{this};

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnUpdate() override;

    std::vector<Ref<ParticleSystem>> AffectedSystems(bool withChildren) const;
    void StartEmitting();
    void Step(float seconds);
    void StepEmission(float seconds);
    void Collide();
    void AddParticles(int count);
    Particle NewParticle();

    std::vector<Particle> particles;
    /// A separate random number generator, so that effects don't change the random numbers that the game gets.
    Random random;
    float time = 0;
    float owedParticles = 0;
    bool isBurstDue = false;
    bool isEmitting = false;
    bool isPaused = false;
};

} // namespace Engine

#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Engine {

/// Which of a character's axes points the way: z on a ground plane, y in a flat world.
NAMED_ENUM(MoverOrientation, ZAxisForward, YAxisForward);

/// Walks its node to a destination in world space, turning it to face the way. It never asks for a
/// path itself.
class PathMover : public Component {
public:
    /// Straight there.
    void SetDestination(Vector3 position) { SetPath({position}); }
    /// By way of the corners, of which the last is the destination.
    void SetPath(std::vector<Vector3> corners);
    /// False without one.
    bool HasReachedDestination() const;

    /// With a destination, it walks on from there.
    void Teleport(Vector3 position) { Node().SetPosition(position); }

    /// The last step of every move, which puts the node in its place.
    virtual void FinishMovement(Vector3 position, Quaternion rotation);

    static void Describe(Fields<PathMover>& fields);

    /// Units a second.
    float maxSpeed = 3;
    /// The higher, the sooner it faces its heading; at 10, in about a quarter of a second.
    float rotationSpeed = 10;
    MoverOrientation orientation = MoverOrientation::ZAxisForward;
    bool isStopped = false;

private:
    void OnUpdate() override;

    Quaternion Facing(Vector3 direction) const;

    std::vector<Vector3> path;
    /// The corner that it is walking to.
    size_t next = 0;
};

} // namespace Engine

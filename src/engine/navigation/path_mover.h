#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Engine {

/// The axis of a character that points in the direction of movement: z if the character walks on a horizontal plane, y
/// if it moves in the xy plane.
NAMED_ENUM(MoverOrientation, ZAxisForward, YAxisForward);

/// Moves its node to a destination in world space, and turns it in the direction of movement. It doesn't search for a
/// path.
class PathMover : public Component {
public:
    /// Starts moving the node straight to a position.
    void SetDestination(Vector3 position) { SetPath({position}); }
    /// Starts moving the node along `corners`. The last corner is the destination.
    void SetPath(std::vector<Vector3> corners);
    /// Whether the node is at its destination. False if it has none.
    bool HasReachedDestination() const;

    /// Moves the node to a position at once. If the node has a destination, it continues its way from this position.
    void Teleport(Vector3 position) { Node().SetPosition(position); }

    /// Sets the position and the rotation of the node. Subclasses can override this to adjust the rotation in each step
    /// of the movement.
    virtual void MoveNodeTo(Vector3 position, Quaternion rotation);

    static void Describe(Fields<PathMover>& fields);

    /// In units per second.
    float maxSpeed = 3;
    /// How fast the node turns in the direction of movement. At 10, a turn takes about a quarter of a second.
    float rotationSpeed = 10;
    MoverOrientation orientation = MoverOrientation::ZAxisForward;
    bool isStopped = false;

private:
    void OnUpdate() override;

    Quaternion Facing(Vector3 direction) const;

    std::vector<Vector3> path;
    /// The index of the corner to which the node is moving.
    size_t nextCorner = 0;
};

} // namespace Engine

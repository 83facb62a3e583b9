#include "engine/navigation/path_mover.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

void PathMover::SetPath(std::vector<Vector3> corners) {
    path = std::move(corners);
    nextCorner = 0;
}

bool PathMover::HasReachedDestination() const {
    // A node that is this close to its destination has reached it. It may miss the exact position, because setting a
    // world position below a transformed parent involves rounding.
    constexpr float tolerance = 0.01f;
    return nextCorner + 1 == path.size() && Vector3::Distance(Node().Position(), path[nextCorner]) <= tolerance;
}

void PathMover::MoveNodeTo(Vector3 position, Quaternion rotation) {
    Node().SetPosition(position);
    Node().SetRotation(rotation);
}

void PathMover::Describe(Fields<PathMover>& fields) {
    fields.Add("maxSpeed", &PathMover::maxSpeed)
        .Add("rotationSpeed", &PathMover::rotationSpeed)
        .Add("orientation", &PathMover::orientation);
}

void PathMover::OnUpdate() {
    if (isStopped || path.empty() || HasReachedDestination())
        return;
    Vector3 position = Node().Position();
    float remainingStep = maxSpeed * Time::DeltaTime();
    // Passes all corners that the node reaches in this frame, except for the destination, where it stops.
    while (nextCorner + 1 < path.size() && Vector3::Distance(position, path[nextCorner]) <= remainingStep) {
        remainingStep -= Vector3::Distance(position, path[nextCorner]);
        position = path[nextCorner];
        ++nextCorner;
    }
    const Vector3 way = path[nextCorner] - position;
    const bool arrives = remainingStep >= way.Magnitude();
    position = arrives ? path[nextCorner] : position + way.Normalized() * remainingStep;
    const float turn = Clamp01(rotationSpeed * Time::DeltaTime());
    MoveNodeTo(position, Quaternion::Slerp(Node().Rotation(), Facing(way), turn));
}

Quaternion PathMover::Facing(Vector3 direction) const {
    if (orientation == MoverOrientation::ZAxisForward)
        return Quaternion::LookRotation(direction);
    return Quaternion::AngleAxis(std::atan2(-direction.x, direction.y) * radiansToDegrees, Vector3::Forward());
}

} // namespace Engine

#include "engine/navigation/path_mover.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

bool PathMover::HasReachedDestination() const {
    // A parent's transform keeps a world position from being met exactly.
    constexpr float tolerance = 0.01f;
    return destination && Vector3::Distance(Node().Position(), *destination) <= tolerance;
}

void PathMover::FinishMovement(Vector3 position, Quaternion rotation) {
    Node().SetPosition(position);
    Node().SetRotation(rotation);
}

void PathMover::Describe(Fields<PathMover>& fields) {
    fields.Add("maxSpeed", &PathMover::maxSpeed)
        .Add("rotationSpeed", &PathMover::rotationSpeed)
        .Add("orientation", &PathMover::orientation);
}

void PathMover::OnUpdate() {
    if (isStopped || !destination || HasReachedDestination())
        return;
    const Vector3 way = *destination - Node().Position();
    const float step = maxSpeed * Time::DeltaTime();
    const Vector3 position = step >= way.Magnitude() ? *destination : Node().Position() + way.Normalized() * step;
    const float turn = Clamp01(rotationSpeed * Time::DeltaTime());
    FinishMovement(position, Quaternion::Slerp(Node().Rotation(), Facing(way), turn));
}

Quaternion PathMover::Facing(Vector3 direction) const {
    if (orientation == MoverOrientation::ZAxisForward)
        return Quaternion::LookRotation(direction);
    return Quaternion::AngleAxis(std::atan2(-direction.x, direction.y) * radiansToDegrees, Vector3::Forward());
}

} // namespace Engine

#pragma once

#include "engine/frame/scheduler.h"
#include "engine/scene/component.h"

namespace Engine {

struct FoundPath {
    bool HasError() const { return corners.empty(); }
    float Length() const;
    /// Returns the rest of the path after its first `length` units. If the path isn't longer than that, only its last
    /// corner remains.
    FoundPath After(float length) const;

    /// The corners of the path in world space, from the start to the end. Empty if no path was found.
    std::vector<Vector3> corners;
};

/// A path that characters follow, such as a staircase. It applies to the characters beneath its node in the scene tree.
class Footway final : public Component {
public:
    /// Returns the part of the footway between the points nearest to `from` and `to`, in world space. It is empty if
    /// both are the same point.
    std::vector<Vector3> CornersBetween(Vector3 from, Vector3 to) const;

    static void Describe(Fields<Footway>& fields);

private:
    struct PointOnWay {
        /// How far along the footway this point is: the index of the corner before it, plus the fraction of the
        /// distance to the next corner.
        float cornerPosition = 0;
        Vector3 position;
    };

    PointOnWay NearestTo(Vector3 position) const;

    /// The corners of the footway, in the local space of the footway's node.
    std::vector<Vector3> corners;
};

/// Finds paths for the character on its node. They are straight lines, or follow a `Footway` if the character is
/// beneath one in the scene tree. They don't avoid obstacles.
class PathFinder final : public Component {
public:
    /// Finds a path and passes it to `onFound`, which runs only after this call has returned. A new request cancels the
    /// previous one.
    void FindPath(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> onFound);
    void CancelRequest();

    static void Describe(Fields<PathFinder>&) {}

private:
    FoundPath PathBetween(Vector3 from, Vector3 to) const;

    Handle<ScheduledCall> request;
};

} // namespace Engine

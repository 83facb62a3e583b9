#pragma once

#include "engine/frame/scheduler.h"
#include "engine/scene/component.h"

namespace Engine {

struct FoundPath {
    bool HasError() const { return corners.empty(); }
    float Length() const;
    /// What is left of it after that much; at its end, the last corner alone.
    FoundPath After(float length) const;

    /// In world space, from the start to the end.
    std::vector<Vector3> corners;
};

/// A way that every character beneath its node keeps to, such as a staircase. They take it from the point nearest to
/// them to the one nearest to where they are going.
class Footway final : public Component {
public:
    /// In world space; none for two places that are nearest to the same point of the way.
    std::vector<Vector3> CornersBetween(Vector3 from, Vector3 to) const;

    static void Describe(Fields<Footway>& fields);

private:
    struct Stop {
        /// The corner before it, and how far it is on the way to the next, from 0 to 1.
        float place = 0;
        Vector3 position;
    };

    Stop NearestTo(Vector3 position) const;

    /// In its node's space.
    std::vector<Vector3> corners;
};

/// Finds the way for one character. Nothing in a scene blocks it, so it goes straight, but for a `Footway`.
class PathFinder final : public Component {
public:
    /// Answers later, never inside the call. It replaces a request that is still open.
    void FindPath(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> onFound);
    void CancelRequest();

    static void Describe(Fields<PathFinder>&) {}

private:
    FoundPath PathBetween(Vector3 from, Vector3 to) const;

    Handle<ScheduledCall> request;
};

} // namespace Engine

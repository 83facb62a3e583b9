#pragma once

#include "engine/frame/scheduler.h"
#include "engine/scene/component.h"

namespace Engine {

struct FoundPath {
    bool HasError() const { return corners.empty(); }
    float Length() const;

    /// In world space, from the start to the end.
    std::vector<Vector3> corners;
};

/// Finds the way for one character. Nothing in a scene blocks it, so every path is a straight line.
class PathFinder final : public Component {
public:
    /// Answers later, never inside the call. It replaces a request that is still open.
    void FindPath(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> onFound);
    void CancelRequest();

    static void Describe(Fields<PathFinder>&) {}

private:
    Handle<ScheduledCall> request;
};

} // namespace Engine

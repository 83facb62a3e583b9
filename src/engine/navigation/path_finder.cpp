#include "engine/navigation/path_finder.h"

namespace Engine {

float FoundPath::Length() const {
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i)
        length += Vector3::Distance(corners[i - 1], corners[i]);
    return length;
}

void PathFinder::FindPath(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> onFound) {
    CancelRequest();
    const FoundPath path = std::isfinite(Vector3::Distance(from, to)) ? FoundPath{{from, to}} : FoundPath();
    request = Scheduler::After(0, {this, [path, onFound] { onFound(path); }});
}

void PathFinder::CancelRequest() {
    if (request)
        request->Cancel();
}

} // namespace Engine

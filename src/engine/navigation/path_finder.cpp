/*
 * Turns a start and a target into a list of corners and delivers it through the scheduler.
 * `FindPath` drops the pending request, builds the path at once with `PathBetween` and schedules
 * the callback. `PathBetween` joins both ends directly, or inserts the corners that a `Footway`
 * found through the parents supplies. The footway searches in its local space, but takes and
 * returns world positions.
 */
#include "engine/navigation/path_finder.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

float FoundPath::Length() const {
    float length = 0;
    // Starting at 1 pairs each corner with the one before it, so a path with one corner or none
    // has length 0.
    for (size_t i = 1; i < corners.size(); ++i)
        length += Vector3::Distance(corners[i - 1], corners[i]);
    return length;
}

FoundPath FoundPath::After(float length) const {
    for (size_t i = 1; i < corners.size(); ++i) {
        const float segment = Vector3::Distance(corners[i - 1], corners[i]);
        // For corners at 0, 3 and 7 on a line and a length of 5, the first segment leaves 2, which
        // is half of the second. The result starts at 5 and ends at 7. If `length` is at least 0,
        // this comparison also skips segments of length 0 before the division.
        if (length < segment) {
            FoundPath remainingPath{{Vector3::Lerp(corners[i - 1], corners[i], length / segment)}};
            remainingPath.corners.insert(remainingPath.corners.end(), corners.begin() + static_cast<std::ptrdiff_t>(i),
                                         corners.end());
            return remainingPath;
        }
        length -= segment;
    }
    // Throws if the path has no corners.
    return {{corners.at(corners.size() - 1)}};
}

Footway::PointOnWay Footway::NearestTo(Vector3 position) const {
    PointOnWay nearest{0, corners.at(0)};
    for (size_t i = 1; i < corners.size(); ++i) {
        const Vector3 segment = corners[i] - corners[i - 1];
        // Projects the position onto the segment. Clamping keeps the point between the two corners
        // when the position lies beyond an end.
        const float along = Clamp01((position - corners[i - 1]).Dot(segment) / segment.SqrMagnitude());
        const PointOnWay point{.cornerPosition = static_cast<float>(i - 1) + along,
                               .position = corners[i - 1] + segment * along};
        if (Vector3::Distance(position, point.position) < Vector3::Distance(position, nearest.position))
            nearest = point;
    }
    return nearest;
}

std::vector<Vector3> Footway::CornersBetween(Vector3 from, Vector3 to) const {
    const PointOnWay start = NearestTo(Node().InverseTransformPoint(from));
    const PointOnWay end = NearestTo(Node().InverseTransformPoint(to));
    // If both points are almost at the same place on the footway, the character walks straight to its target.
    if (Vector3::Distance(start.position, end.position) < 0.01f)
        return {};
    std::vector<Vector3> between{start.position};
    // Adds the corners between the two points. A `cornerPosition` of 2.5 is halfway between the corners 2 and 3.
    const auto first = static_cast<size_t>(std::floor(std::min(start.cornerPosition, end.cornerPosition))) + 1;
    // Positions 0.5 and 2.5 give `first` 1 and `last` 3, which adds the corners 1 and 2. A corner
    // that coincides with either end is left out, as the end itself is already in the list.
    const auto last = static_cast<size_t>(std::ceil(std::max(start.cornerPosition, end.cornerPosition)));
    for (size_t i = first; i < last; ++i)
        between.push_back(corners[i]);
    // The corners were collected in ascending order. When walking backwards they are reversed,
    // except for the start, which must stay first.
    if (start.cornerPosition > end.cornerPosition)
        std::reverse(between.begin() + 1, between.end());
    between.push_back(end.position);
    for (Vector3& corner : between)
        corner = Node().TransformPoint(corner);
    return between;
}

void Footway::Describe(Fields<Footway>& fields) {
    fields.Add("corners", &Footway::corners);
}

FoundPath PathFinder::PathBetween(Vector3 from, Vector3 to) const {
    // NaN or infinite coordinates give a path without corners, which `HasError` reports.
    if (!std::isfinite(Vector3::Distance(from, to)))
        return {};
    std::vector<Vector3> corners;
    if (const Handle<Footway> footway = GetComponentInParent<Footway>())
        corners = footway->CornersBetween(from, to);
    corners.insert(corners.begin(), from);
    corners.push_back(to);
    return {corners};
}

void PathFinder::FindPath(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> onFound) {
    CancelRequest();
    // The path is computed now and stored in the callback, so later movement doesn't affect it. A
    // failed path is delivered in the same way.
    request = Scheduler::After(0, {this, [path = PathBetween(from, to), onFound] { onFound(path); }});
}

void PathFinder::CancelRequest() {
    if (request)
        request->Cancel();
}

} // namespace Engine

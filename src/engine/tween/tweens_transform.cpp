/*
 * Starts tweens that move, scale, turn and shake scene nodes. Simple changes go through
 * `Property`, which mixes two values. The others give `Animate` a function that reads the state of
 * the node at the start and returns the function for each moment. Swings are calculated in advance
 * as a list of offsets from that state, and paths as a list of points with their distances from
 * the beginning.
 */
#include "engine/scene/scene_node.h"
#include "engine/tween/tweens.h"
#include "runtime/numeric.h"
#include "runtime/random.h"

#include <algorithm>

namespace Engine {
namespace {

Tween MoveLocalAxis(SceneNode& node, int axis, float to, float seconds) {
    const auto get = [axis](const SceneNode& moved) { return moved.LocalPosition()[axis]; };
    // Takes the other coordinates from the current position, so that tweens for different axes
    // don't undo each other's changes.
    const auto set = [axis](SceneNode& moved, float value) {
        Vector3 position = moved.LocalPosition();
        position[axis] = value;
        moved.SetLocalPosition(position);
    };
    return Tweens::Property(node, get, set, to, seconds);
}

/// Returns angles for the same rotation as `degrees`. Each of them differs from the angle in `reference` by no more
/// than half a turn.
Vector3 AnglesNear(Vector3 degrees, Vector3 reference) {
    // The remainder is between -180 and 180. If the angle is 350 and the reference is 10, the
    // remainder of 340 is -20, and the result is -10.
    for (int axis = 0; axis < 3; ++axis)
        degrees[axis] = reference[axis] + std::remainder(degrees[axis] - reference[axis], 360.0f);
    return degrees;
}

/// Returns the offsets for a shaking or swinging node. The first and the last one are 0. The others are the results of
/// `offsetOfSwing(index)`, which are reduced more and more.
template <class OffsetOfSwing>
std::vector<Vector3> Swings(int swingsPerSecond, float seconds, OffsetOfSwing offsetOfSwing) {
    // The last swing is the return to 0.
    const int count = std::max(FloorToInt(static_cast<float>(swingsPerSecond) * seconds) - 1, 1);
    std::vector<Vector3> offsets{Vector3::Zero()};
    // `count` is at least 1, so even a very short tween has one swing. With 10 swings per second
    // and 0.5 seconds, `count` is 4, and the factors are 1, 0.75, 0.5 and 0.25. Together with both
    // zeros, this gives 6 offsets.
    for (int i = 0; i < count; ++i)
        offsets.push_back(offsetOfSwing(i) * (1 - static_cast<float>(i) / static_cast<float>(count)));
    offsets.push_back(Vector3::Zero());
    return offsets;
}

Vector3 OffsetAt(const std::vector<Vector3>& offsets, float progress) {
    const float place = Clamp01(progress) * static_cast<float>(offsets.size() - 1);
    // Needs at least two offsets. With 6 offsets, progress 0.5 gives place 2.5, which is halfway
    // between the offsets 2 and 3. Progress 1 gives place 5, but the index stays at 4, so that
    // `index + 1` is still in the list.
    const size_t index = std::min(static_cast<size_t>(place), offsets.size() - 2);
    return Vector3::Lerp(offsets[index], offsets[index + 1], Eased(Ease::InOutSine, place - static_cast<float>(index)));
}

/// A Catmull-Rom curve, which is divided into short straight lines.
class SmoothPath {
public:
    // There must be at least one stop. A single stop gives a path that stays at this point.
    explicit SmoothPath(const std::vector<Vector3>& stops) {
        const int last = static_cast<int>(stops.size()) - 1;
        // The curve between two stops also depends on the stops before and after them. At both
        // ends of the path, the outermost stop is used again instead.
        const auto stop = [&](int index) { return stops[Clamp(index, 0, last)]; };
        for (int i = 0; i < last; ++i) {
            // Leaves out the end of each section, because the next section begins there. Only the
            // last stop must be added separately. So 4 stops give 31 points.
            for (int piece = 0; piece < piecesPerStop; ++piece)
                Add(Spline(stop(i - 1), stop(i), stop(i + 1), stop(i + 2), static_cast<float>(piece) / piecesPerStop));
        }
        Add(stops.back());
    }

    Vector3 At(float progress) const {
        const float distance = Clamp01(progress) * distances.back();
        // The first distance is 0 and `distance` isn't negative, so `next` is at least 1. Points
        // at the same place have equal distances, which `upper_bound` skips, so the two distances
        // used below differ. With the distances 0, 2 and 6, progress 0.5 gives distance 3, `next`
        // 2 and `t` 0.25.
        const size_t next = std::ranges::upper_bound(distances, distance) - distances.begin();
        if (next == points.size())
            return points.back();
        const float t = InverseLerp(distances[next - 1], distances[next], distance);
        return Vector3::Lerp(points[next - 1], points[next], t);
    }

private:
    static constexpr int piecesPerStop = 10;

    // Goes from `b` at `t` = 0 to `c` at `t` = 1. Its slope at `b` is half of `c - a`, and at `c`
    // half of `d - b`. Neighbouring sections thus have the same slope where they meet, and the
    // path has no kink.
    static Vector3 Spline(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
        return b + (c - a + (2 * a - 5 * b + 4 * c - d + (3 * (b - c) + d - a) * t) * t) * (t / 2);
    }

    void Add(Vector3 point) {
        // This must come before the point is added, because `points.back()` is still the previous
        // point here.
        distances.push_back(points.empty() ? 0 : distances.back() + Vector3::Distance(points.back(), point));
        points.push_back(point);
    }

    std::vector<Vector3> points;
    // The length of the path from its beginning to the point with the same index. The values never
    // decrease, which the search in `At` needs.
    std::vector<float> distances;
};

} // namespace

Tween Tweens::Move(SceneNode& node, Vector3 to, float seconds) {
    return Property(node, &SceneNode::Position, &SceneNode::SetPosition, to, seconds);
}

Tween Tweens::MoveLocal(SceneNode& node, Vector3 to, float seconds) {
    return Property(node, &SceneNode::LocalPosition, &SceneNode::SetLocalPosition, to, seconds);
}

Tween Tweens::MoveLocalX(SceneNode& node, float to, float seconds) {
    return MoveLocalAxis(node, 0, to, seconds);
}

Tween Tweens::MoveLocalY(SceneNode& node, float to, float seconds) {
    return MoveLocalAxis(node, 1, to, seconds);
}

Tween Tweens::Scale(SceneNode& node, Vector3 to, float seconds) {
    return Property(node, &SceneNode::LocalScale, &SceneNode::SetLocalScale, to, seconds);
}

Tween Tweens::Rotate(SceneNode& node, Vector3 degrees, float seconds) {
    // Shifts the start angles instead of the target, so the tween ends with exactly the requested
    // `degrees`.
    const auto get = [degrees](const SceneNode& turned) { return AnglesNear(turned.EulerAngles(), degrees); };
    return Property(node, get, &SceneNode::SetEulerAngles, degrees, seconds);
}

Tween Tweens::RotateLocal(SceneNode& node, Vector3 degrees, float seconds) {
    const auto get = [degrees](const SceneNode& turned) { return AnglesNear(turned.LocalEulerAngles(), degrees); };
    return Property(node, get, &SceneNode::SetLocalEulerAngles, degrees, seconds);
}

Tween Tweens::RotateLocal(SceneNode& node, Quaternion to, float seconds) {
    // For quaternions, `Property` picks the overload of `Mix` that uses `Slerp`.
    return Property(node, &SceneNode::LocalRotation, &SceneNode::SetLocalRotation, to, seconds);
}

Tween Tweens::LookAt(SceneNode& node, Vector3 point, float seconds) {
    const auto onStart = [&node, point]() -> ApplyProgress {
        // The node stays upright, so the height of the point doesn't matter.
        const Vector3 direction = point - node.Position();
        const Quaternion from = node.Rotation();
        const Quaternion to = Quaternion::LookRotation({direction.x, 0, direction.z});
        return [&node, from, to](float progress) { node.SetRotation(Mix(from, to, progress)); };
    };
    return Animate(&node, seconds, onStart);
}

Tween Tweens::PunchScale(SceneNode& node, Vector3 punch, float seconds, int vibrato, float elasticity) {
    // The scale swings by `punch` and back. `elasticity` says how far it then swings beyond its old value.
    const auto offsets = Swings(/*swingsPerSecond=*/vibrato, seconds, [&](int swing) {
        // The swings with even indices go towards `punch`. With 4 swings and an elasticity of 0.5,
        // the offsets are 1, -0.375, 0.5 and -0.125 times `punch`.
        const bool isBackward = swing % 2 == 1;
        return isBackward ? punch * -Clamp01(elasticity) : punch;
    });
    const auto onStart = [&node, offsets]() -> ApplyProgress {
        return [&node, offsets, rest = node.LocalScale()](float t) { node.SetLocalScale(rest + OffsetAt(offsets, t)); };
    };
    // `OffsetAt` already eases each swing. The default easing would also squeeze the swings
    // together at the beginning.
    return Animate(&node, seconds, onStart).WithEase(Ease::Linear);
}

Tween Tweens::Shake(SceneNode& node, float strength, float seconds, int vibrato, float randomDegrees) {
    float degrees = Random::Shared().Range(0.0f, 360.0f);
    const auto offsets = Swings(/*swingsPerSecond=*/vibrato, seconds, [&](int /*swing*/) {
        // `Swings` asks for the offsets in order, so each angle builds on the previous one. If
        // `randomDegrees` is 0, the node shakes along a straight line.
        degrees += 180 + Random::Shared().Range(-randomDegrees, randomDegrees);
        // A rotation about the forward axis keeps the offset in the x-y plane, with the length
        // `strength`.
        return Quaternion::AngleAxis(degrees, Vector3::Forward()) * Vector3{strength, 0, 0};
    });
    const auto onStart = [&node, offsets]() -> ApplyProgress {
        const Vector3 rest = node.LocalPosition();
        return [&node, offsets, rest](float t) { node.SetLocalPosition(rest + OffsetAt(offsets, t)); };
    };
    return Animate(&node, seconds, onStart).WithEase(Ease::Linear);
}

Tween Tweens::JumpLocal(SceneNode& node, Vector3 to, float height, int jumps, float seconds) {
    const auto onStart = [=, &node]() -> ApplyProgress {
        // With 2 jumps, `t` = 0.25 is the middle of the first jump, and the node is raised by the
        // full `height`. Fewer than 1 jump counts as 1.
        return [=, &node, from = node.LocalPosition()](float t) {
            // The height of each jump is a parabola. It is 0 at both ends of the jump, and `height` in the middle.
            const float jumpProgress = std::fmod(Clamp01(t) * static_cast<float>(std::max(jumps, 1)), 1.0f);
            // At the end, this avoids rounding errors.
            node.SetLocalPosition(
                t == 1 ? to : Mix(from, to, t) + Vector3::Up() * (4 * height * jumpProgress * (1 - jumpProgress)));
        };
    };
    return Animate(&node, seconds, onStart).WithEase(Ease::Linear);
}

Tween Tweens::MoveAlong(SceneNode& node, std::vector<Vector3> points, float seconds) {
    return Animate(&node, seconds, [&node, points = std::move(points)]() mutable -> ApplyProgress {
        // The start position becomes the first stop, so the path is valid even if `points` is
        // empty. `Show` keeps the returned function, so a successful start isn't repeated and the
        // position is inserted once.
        points.insert(points.begin(), node.Position());
        return [&node, path = SmoothPath(points)](float t) { node.SetPosition(path.At(t)); };
    });
}

} // namespace Engine

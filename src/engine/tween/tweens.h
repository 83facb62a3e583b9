#pragma once

#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "engine/math/rect.h"
#include "engine/tween/sequence.h"

namespace Engine {

class CanvasGroup;
class Graphic;
class Material;
class RectTransform;
class SceneNode;

/// Starts tweens, and finds them by their target or id. The target is the object that a tween changes. If a tween
/// passes its values to a callback, the target is the object to which the callback belongs. The tween is killed when
/// its target no longer exists. All durations are in seconds.
class Tweens {
public:
    // These tweens pass their values to the callback `set`.

    static Tween Between(float from, float to, float seconds, Callback<void(float)> set);
    static Tween Between(Vector3 from, Vector3 to, float seconds, Callback<void(Vector3)> set);
    static Tween Between(Color from, Color to, float seconds, Callback<void(Color)> set);

    /// Changes a property that is a number, a vector, a colour or a rotation. An example is `Tweens::Property(*bar,
    /// &Image::FillAmount, &Image::SetFillAmount, 1, 0.4f)`. This and the tweens below begin with the value that the
    /// property has when the tween starts.
    template <class T, class Get, class Set, class V = std::decay_t<std::invoke_result_t<Get, T&>>>
    static Tween Property(T& target, Get get, Set set, std::type_identity_t<V> to, float seconds) {
        return Animate(&target, seconds, [&target, get, set, to]() -> ApplyProgress {
            return [&target, set, to, from = V(std::invoke(get, target))](float progress) {
                std::invoke(set, target, progress == 1 ? to : Mix(from, to, progress));
            };
        });
    }

    // These tweens change the transform of a node.

    static Tween Move(SceneNode& node, Vector3 to, float seconds);
    static Tween MoveLocal(SceneNode& node, Vector3 to, float seconds);
    static Tween MoveLocalX(SceneNode& node, float to, float seconds);
    static Tween MoveLocalY(SceneNode& node, float to, float seconds);
    static Tween Scale(SceneNode& node, Vector3 to, float seconds);
    static Tween Scale(SceneNode& node, float to, float seconds) { return Scale(node, Vector3::One() * to, seconds); }
    /// Rotates the node to these angles. Each angle changes by no more than half a turn.
    static Tween Rotate(SceneNode& node, Vector3 degrees, float seconds);
    static Tween RotateLocal(SceneNode& node, Vector3 degrees, float seconds);
    static Tween RotateLocal(SceneNode& node, Quaternion to, float seconds);
    /// Turns the node around the vertical axis until it faces this point of the world. Movements of the node after the
    /// start are not considered.
    static Tween LookAt(SceneNode& node, Vector3 point, float seconds);

    /// Makes the scale swing around its current value, less and less far. The first swing changes it by `punch`. There
    /// are about `vibrato` swings per second. If `elasticity` is 1, the scale swings equally far to both sides. If it
    /// is 0, the scale swings only to one side.
    static Tween PunchScale(SceneNode& node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
    /// Shakes the node in x and y, less and less far. Each movement goes in the opposite direction of the previous one,
    /// with a random deviation of up to `randomDegrees`.
    static Tween Shake(SceneNode& node, float strength, float seconds, int vibrato = 10, float randomDegrees = 90);
    static Tween JumpLocal(SceneNode& node, Vector3 to, float height, int jumps, float seconds);
    /// Moves the node along a smooth curve from its position through these points of the world. Its speed doesn't
    /// depend on the distances between the points.
    static Tween MoveAlong(SceneNode& node, std::vector<Vector3> points, float seconds);

    // These tweens change the user interface. For `KillAllOf`, a `RectTransform` and its node are the same target.

    static Tween MoveAnchored(RectTransform& rect, Vector2 to, float seconds);
    static Tween MoveAnchoredX(RectTransform& rect, float to, float seconds);
    static Tween MoveAnchoredY(RectTransform& rect, float to, float seconds);
    static Tween Resize(RectTransform& rect, Vector2 sizeDelta, float seconds);
    static Tween Fade(CanvasGroup& group, float alpha, float seconds);
    static Tween Fade(Graphic& graphic, float alpha, float seconds);
    static Tween Recolor(Graphic& graphic, Color to, float seconds);
    static Tween Recolor(Material& material, Color to, float seconds);

    // Sequences and delayed callbacks.

    static Sequence NewSequence() { return Sequence::Start(); }
    /// Runs a callback after this time. The result can be completed and killed like any other tween.
    static Tween After(float seconds, Callback<> call, TimeBase base = TimeBase::Game);

    // These functions return the number of tweens that they have found. They ignore the steps of sequences.

    static int KillAllOf(const Object& target, Completing completing = Completing::No);
    static int KillById(std::string_view id, Completing completing = Completing::No);
    static int CompleteById(std::string_view id);
    static int Count();

    /// Ends all tweens without running any callback. A restart of the game uses this.
    static void Clear();

private:
    /// Shows a moment of the animation. `progress` normally goes from 0 to 1, but an easing can exceed this range.
    using ApplyProgress = std::function<void(float progress)>;
    class Animation;

    /// Creates a tween that changes `subject`. `begin` runs when the tween starts, and returns the function that then
    /// shows each moment of the animation. Neither of the two functions runs when `subject` no longer exists.
    static Tween Animate(Handle<Object> subject, float seconds, std::function<ApplyProgress()> begin);

    template <class V>
    static Tween Interpolate(V from, V to, float seconds, Callback<void(V)> set);

    template <class V>
    static V Mix(V from, V to, float t) {
        return from + (to - from) * t;
    }
    static Quaternion Mix(Quaternion from, Quaternion to, float t) { return Quaternion::Slerp(from, to, t); }
};

} // namespace Engine

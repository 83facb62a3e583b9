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

/// Starts tweens, and finds them again. A tween's target is the object that it is given, or its
/// setter's owner; it is killed when that is gone or destroyed. Lengths are in seconds.
class Tweens {
public:
    // Values, handed to a setter

    static Tween Between(float from, float to, float seconds, Callback<void(float)> set);
    static Tween Between(Vector3 from, Vector3 to, float seconds, Callback<void(Vector3)> set);
    static Tween Between(Color from, Color to, float seconds, Callback<void(Color)> set);

    /// Any property of those types, from the value that it has when the tween starts, as do all below:
    /// `Tweens::Property(*bar, &Image::FillAmount, &Image::SetFillAmount, 1, 0.4f)`.
    template <class T, class Get, class Set, class V = std::decay_t<std::invoke_result_t<Get, T&>>>
    static Tween Property(T& target, Get get, Set set, std::type_identity_t<V> to, float seconds) {
        return Animate(&target, seconds, [&target, get, set, to]() -> Apply {
            return [&target, set, to, from = V(std::invoke(get, target))](float progress) {
                std::invoke(set, target, progress == 1 ? to : Mix(from, to, progress));
            };
        });
    }

    // Transforms

    static Tween Move(SceneNode& node, Vector3 to, float seconds);
    static Tween MoveLocal(SceneNode& node, Vector3 to, float seconds);
    static Tween MoveLocalX(SceneNode& node, float to, float seconds);
    static Tween MoveLocalY(SceneNode& node, float to, float seconds);
    static Tween Scale(SceneNode& node, Vector3 to, float seconds);
    static Tween Scale(SceneNode& node, float to, float seconds) { return Scale(node, Vector3::One() * to, seconds); }
    /// The shorter way round.
    static Tween Rotate(SceneNode& node, Vector3 degrees, float seconds);
    static Tween RotateLocal(SceneNode& node, Vector3 degrees, float seconds);
    static Tween RotateLocal(SceneNode& node, Quaternion to, float seconds);
    /// About the vertical axis alone, until it faces a world point as seen from where it is when the tween starts.
    static Tween LookAt(SceneNode& node, Vector3 point, float seconds);

    /// Out by `punch` and back, swinging `vibrato` times a second; `elasticity`, from 0 to 1, is how
    /// far it swings past the start.
    static Tween PunchScale(SceneNode& node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
    /// About its local position in x and y, fading out. Each jolt is up to `randomDegrees` off the
    /// opposite of the last.
    static Tween Shake(SceneNode& node, float strength, float seconds, int vibrato = 10, float randomDegrees = 90);
    static Tween JumpLocal(SceneNode& node, Vector3 to, float height, int jumps, float seconds);
    /// On a smooth curve through world points, at an even speed.
    static Tween MoveAlong(SceneNode& node, std::vector<Vector3> points, float seconds);

    // The interface. A rectangle and its node count as one target.

    static Tween MoveAnchored(RectTransform& rect, Vector2 to, float seconds);
    static Tween MoveAnchoredX(RectTransform& rect, float to, float seconds);
    static Tween MoveAnchoredY(RectTransform& rect, float to, float seconds);
    static Tween Resize(RectTransform& rect, Vector2 sizeDelta, float seconds);
    static Tween Fade(CanvasGroup& group, float alpha, float seconds);
    static Tween Fade(Graphic& graphic, float alpha, float seconds);
    static Tween Recolor(Graphic& graphic, Color to, float seconds);
    static Tween Recolor(Material& material, Color to, float seconds);

    // Timing

    static Sequence NewSequence() { return Sequence::Start(); }
    /// A delayed call that can be completed, killed and kept like any tween.
    static Tween After(float seconds, Callback<> call, TimeBase base = TimeBase::Game);

    // These find tweens that are not steps of a sequence, and return how many they found.

    static int KillAllOf(const Object& target, Completing completing = Completing::No);
    static int KillById(std::string_view id, Completing completing = Completing::No);
    static int CompleteById(std::string_view id);
    static int Count();

    /// Drops every tween without a callback, as a restart needs.
    static void Clear();

private:
    /// Shows an eased progress, which may leave the range from 0 to 1.
    using Apply = std::function<void(float progress)>;
    class Animation;

    /// `begin` is called when the tween starts. Neither it nor its result is called once `subject` is gone.
    static Tween Animate(Handle<Object> subject, float seconds, std::function<Apply()> begin);

    template <class V>
    static Tween Interpolate(V from, V to, float seconds, Callback<void(V)> set);

    template <class V>
    static V Mix(V from, V to, float t) {
        return from + (to - from) * t;
    }
    static Quaternion Mix(Quaternion from, Quaternion to, float t) { return Quaternion::Slerp(from, to, t); }
};

} // namespace Engine

/*
 * Builds tweens from a duration and a start function, and finds playable ones by target or id.
 * `Animate` stores the start function in a timeline. When the timeline first shows a moment, it
 * calls this function and keeps the function that it returns, which then applies each progress.
 * The queries share one loop, which counts the matching tweens and runs an action on each.
 */
#include "engine/tween/tweens.h"

#include "engine/tween/timeline.h"
#include "engine/tween/tween_player.h"
#include "runtime/console.h"

namespace Engine {
namespace {

template <class Matches, class Action>
int ForEachPlayable(Matches matches, Action action) {
    int count = 0;
    for (const Ref<Timeline>& timeline : TweenPlayer::All()) {
        if (TweenPlayer::IsPlayable(*timeline) && matches(*timeline)) {
            // Counts before the action, because the action may end the tween. A tween that an
            // earlier action has ended is no longer playable, so it isn't counted.
            ++count;
            action(*timeline);
        }
    }
    return count;
}

auto HasTarget(const Object& target) {
    return [&target](const Timeline& timeline) { return timeline.HasTarget(target); };
}

auto HasId(std::string_view id) {
    // An empty id finds nothing. Otherwise, it would match each tween whose own id is empty.
    return [id](const Timeline& timeline) { return !id.empty() && timeline.id == id; };
}

} // namespace

class Tweens::Animation final : public Timeline {
public:
    Animation(Handle<Object> animated, float seconds, std::function<ApplyProgress()> begin)
        : subject(std::move(animated)), begin(std::move(begin)) {
        // `fmax` also turns NaN into 0, so the length is never negative or NaN.
        repetitionLength = std::fmax(seconds, 0.0f);
        if (subject)
            SetTarget(*subject);
    }

    // A null subject counts as gone only if its handle has an identity. A handle without one
    // doesn't end the tween.
    bool IsTargetGone() const override { return Timeline::IsTargetGone() || (subject.Identity() && !subject); }

private:
    void Show(float progress, Motion) override {
        if (IsTargetGone())
            return Kill();
        // A setter may complete its own tween, which calls this function again with the same progress. Without this
        // check, the setter and this function would call each other without end.
        if (std::exchange(progressBeingApplied, progress) == progress)
            return;
        // Keeps the subject alive until the setter has returned, even if the setter removes the
        // last other reference to it.
        const Ref<Object> keptSubject = subject;
        const bool succeeded = RunAndLogErrors(keptSubject.Get(), [&] {
            if (!apply)
                apply = begin();
            apply(progress);
        });
        progressBeingApplied.reset();
        // If `begin` or `apply` has thrown, the tween ends. Otherwise, the error would occur again in each frame.
        if (!succeeded)
            Kill();
    }

    Handle<Object> subject;
    std::function<ApplyProgress()> begin;
    ApplyProgress apply;
    // Has a value only while `Show` runs. For example, a setter that completes its tween at 0.5
    // causes a nested call with 1. If it completes the tween again there, the third call finds 1
    // and returns.
    std::optional<float> progressBeingApplied;
};

Tween Tweens::Animate(Handle<Object> subject, float seconds, std::function<ApplyProgress()> begin) {
    // This easing is the default. Callers that need another one replace it on the result.
    return Tween(New<Animation>(std::move(subject), seconds, std::move(begin))).WithEase(Ease::OutQuad);
}

template <class V>
Tween Tweens::Interpolate(V from, V to, float seconds, Callback<void(V)> set) {
    return Animate(set.Owner(), seconds, [=]() -> ApplyProgress {
        // `Mix` may miss `to` by a rounding error, so the end passes `to` itself.
        return [=](float progress) { set(progress == 1 ? to : Mix(from, to, progress)); };
    });
}

Tween Tweens::Between(float from, float to, float seconds, Callback<void(float)> set) {
    return Interpolate(from, to, seconds, std::move(set));
}

Tween Tweens::Between(Vector3 from, Vector3 to, float seconds, Callback<void(Vector3)> set) {
    return Interpolate(from, to, seconds, std::move(set));
}

Tween Tweens::Between(Color from, Color to, float seconds, Callback<void(Color)> set) {
    return Interpolate(from, to, seconds, std::move(set));
}

Tween Tweens::After(float seconds, Callback<> call, TimeBase base) {
    const Tween sequence = NewSequence().InsertCallback(seconds, call);
    // Without an owner, the sequence has no target, and `KillAllOf` can't find it.
    if (const Ref<Object> owner = call.Owner())
        sequence.WithTarget(*owner);
    return base == TimeBase::Real ? sequence.InRealTime() : sequence;
}

int Tweens::KillAllOf(const Object& target, Completing completing) {
    return ForEachPlayable(HasTarget(target), [=](Timeline& timeline) { timeline.Kill(completing); });
}

int Tweens::KillById(std::string_view id, Completing completing) {
    return ForEachPlayable(HasId(id), [=](Timeline& timeline) { timeline.Kill(completing); });
}

int Tweens::CompleteById(std::string_view id) {
    return ForEachPlayable(HasId(id), std::mem_fn(&Timeline::Complete));
}

int Tweens::Count() {
    return ForEachPlayable([](const Timeline&) { return true; }, [](Timeline&) {});
}

void Tweens::Clear() {
    TweenPlayer::Clear();
}

} // namespace Engine

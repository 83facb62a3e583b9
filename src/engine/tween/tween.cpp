/*
 * Lets callers configure and control a running animation through a light handle. The setters write
 * straight into the shared `Timeline`, so every copy of a `Tween` sees the change, and they return
 * a copy for chaining. Once the handle no longer resolves, setters do nothing and the getters
 * return 0.
 */
#include "engine/tween/tween.h"

#include "engine/tween/timeline.h"
#include "engine/tween/tween_player.h"

#include <cmath>

namespace Engine {

// The player's list holds a `Ref` and this object only a `Handle`, so dropping the `Tween` doesn't
// stop the animation.
Tween::Tween(const Ref<Timeline>& started) : timeline(started) {
    TweenPlayer::Add(started);
}

Tween Tween::WithEase(Ease ease, float overshoot) const {
    if (timeline)
        timeline->ease = [=](float t) { return Eased(ease, t, overshoot); };
    return *this;
}

Tween Tween::WithEase(const AnimationCurve& curve) const {
    // Progress is scaled to the curve's own time: with a duration of 2, a progress of 0.25 reads
    // the curve at 0.5. An empty curve leaves the earlier easing in place.
    if (timeline && !curve.IsEmpty())
        timeline->ease = [curve](float t) { return curve.Evaluate(t * curve.Duration()); };
    return *this;
}

Tween Tween::WithDelay(float seconds) const {
    // `Timeline::Advance` counts a delay below 0 as time already played, so without the clamp -0.5
    // would start the tween half a second in.
    if (timeline)
        timeline->delay = std::fmax(seconds, 0.0f);
    return *this;
}

Tween Tween::WithLoops(int repetitions, LoopType type) const {
    if (timeline) {
        // Any negative count is stored as `forever`, the one value that `IsEndless` checks for,
        // and 0 becomes 1.
        timeline->repetitions = repetitions < 0 ? forever : std::max(repetitions, 1);
        timeline->loopType = type;
    }
    return *this;
}

Tween Tween::WithId(std::string id) const {
    if (timeline)
        timeline->id = std::move(id);
    return *this;
}

Tween Tween::WithTarget(const Object& target) const {
    if (timeline)
        timeline->SetTarget(target);
    return *this;
}

Tween Tween::InRealTime() const {
    if (timeline)
        timeline->timeBase = TimeBase::Real;
    return *this;
}

Tween Tween::OnStart(Callback<> callback) const {
    if (timeline)
        timeline->onStart = std::move(callback);
    return *this;
}

Tween Tween::OnUpdate(Callback<> callback) const {
    if (timeline)
        timeline->onUpdate = std::move(callback);
    return *this;
}

Tween Tween::OnLoop(Callback<> callback) const {
    if (timeline)
        timeline->onLoop = std::move(callback);
    return *this;
}

Tween Tween::OnComplete(Callback<> callback) const {
    if (timeline)
        timeline->onComplete = std::move(callback);
    return *this;
}

Tween Tween::OnKill(Callback<> callback) const {
    if (timeline)
        timeline->onKill = std::move(callback);
    return *this;
}

Tween Tween::Play() const {
    if (timeline)
        timeline->isPaused = false;
    return *this;
}

Tween Tween::Pause() const {
    if (timeline)
        timeline->isPaused = true;
    return *this;
}

// The functions below run callbacks, which may change or destroy this `Tween`. So they don't use it after that.

Tween Tween::GoTo(double seconds) const {
    const Tween self = *this;
    if (const Ref<Timeline> keptTimeline = timeline.Lock())
        keptTimeline->GoTo(seconds);
    return self;
}

void Tween::Complete() const {
    // The `Ref` keeps the timeline alive until the call returns, even if a callback releases the
    // others.
    if (const Ref<Timeline> keptTimeline = timeline.Lock())
        keptTimeline->Complete();
}

void Tween::Kill(Completing completing) const {
    if (const Ref<Timeline> keptTimeline = timeline.Lock())
        keptTimeline->Kill(completing);
}

float Tween::Duration() const {
    return timeline ? static_cast<float>(timeline->Length()) : 0;
}

float Tween::Elapsed() const {
    return timeline ? static_cast<float>(timeline->Elapsed()) : 0;
}

} // namespace Engine

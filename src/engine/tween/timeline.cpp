#include "engine/tween/timeline.h"

#include "engine/canvas/rect_transform.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

/// Returns the object that counts as the target of a tween. For a rectangle, this is its node, because the two share a
/// transform.
const Object& TargetFor(const Object& object) {
    const auto* rect = dynamic_cast<const RectTransform*>(&object);
    return rect && rect->HasNode() ? rect->Node() : object;
}

} // namespace

double Timeline::Length() const {
    return IsEndless() ? std::numeric_limits<double>::infinity() : passLength * passes;
}

void Timeline::SetTarget(const Object& object) {
    target = &TargetFor(object);
}

bool Timeline::HasTarget(const Object& object) const {
    return target == &TargetFor(object);
}

bool Timeline::IsOrphaned() const {
    const bool hadTarget = target.Identity() != nullptr;
    return hadTarget && !target;
}

void Timeline::Advance() {
    if (IsOrphaned())
        return Kill();
    if (isPaused)
        return;
    delay -= timeBase == TimeBase::Game ? Time::DeltaTime() : Time::UnscaledDeltaTime();
    if (delay > slack)
        return;
    // This is the part of the frame after the delay. Without a delay, `delay` was 0, so this is the whole frame.
    const double playedSeconds = std::fmax(-delay, 0.0);
    delay = 0;
    Seek(Elapsed() + playedSeconds, Motion::Play);
}

void Timeline::GoTo(double time) {
    if (isStep)
        return;
    delay = 0;
    Seek(std::fmax(time, 0.0), Motion::Scrub);
}

void Timeline::Complete() {
    if (!isStep && !IsEndless() && !isComplete)
        Seek(Length(), Motion::Play);
}

void Timeline::Kill(Completing completing) {
    if (completing == Completing::Yes)
        Complete();
    if (!IsAlive())
        return;
    // The callbacks of the steps must already find this animation dead.
    Expire();
    ++revision;
    // `Discard` removes all callbacks.
    const Callback<> killCallback = onKill;
    KillSteps();
    Discard();
    Call(killCallback);
}

void Timeline::Discard() {
    Expire();
    ++revision;
    onStart = onUpdate = onLoop = onComplete = onKill = nullptr;
}

void Timeline::Seek(double time, Motion motion) {
    if (!IsAlive() || IsOrphaned())
        return Kill();
    const uint32_t revisionAtStart = ++revision;
    const bool isAtEnd = time + slack >= Length();
    elapsed = isAtEnd ? Length() : time;
    if (!isAtEnd)
        isComplete = false;
    if (!hasStarted) {
        hasStarted = true;
        Call(onStart);
    }
    // If the revision has changed, a callback has moved or ended the animation.
    if (revision != revisionAtStart)
        return;

    const int64_t wantedPass = PassAt(elapsed);
    if (motion == Motion::Play && !PlayPassesUpTo(wantedPass))
        return;
    currentPass = wantedPass;
    const bool isPassOver = isAtEnd || passLength <= 0;
    const double passProgress = isPassOver ? 1 : elapsed / passLength - static_cast<double>(currentPass);
    ShowPass(passProgress, motion);
    // If `onUpdate` itself moves the animation, it isn't called again.
    if (revision == revisionAtStart && !isInUpdate) {
        isInUpdate = true;
        Call(onUpdate);
        isInUpdate = false;
    }
    if (revision == revisionAtStart && isAtEnd && motion == Motion::Play && !isComplete)
        Finish();
}

void Timeline::ReturnToStart() {
    if (!IsAlive() || IsOrphaned())
        return Kill();
    ++revision;
    elapsed = -1;
    currentPass = 0;
    isComplete = false;
    Rewind();
}

void Timeline::Call(const Callback<>& callback) const {
    RunLogged(nullptr, [&] { callback.InvokeIfSet(); });
}

int64_t Timeline::PassAt(double time) const {
    const int64_t last = IsEndless() ? INT64_MAX : passes - 1;
    if (passLength <= slack)
        return IsEndless() ? 0 : last;
    return std::min(SaturatingCast<int64_t>((time + slack) / passLength), last);
}

void Timeline::ShowPass(double fraction, Motion motion) {
    const bool isBackward = loopType == LoopType::Yoyo && currentPass % 2 == 1;
    const float t = Clamp01(static_cast<float>(isBackward ? 1 - fraction : fraction));
    Show(ease ? ease(t) : t, motion);
}

bool Timeline::PlayPassesUpTo(int64_t wantedPass) {
    const uint32_t revisionAtStart = revision;
    while (currentPass < wantedPass && revision == revisionAtStart) {
        ShowPass(/*fraction=*/1, Motion::Play);
        if (revision != revisionAtStart)
            break;
        ++currentPass;
        // With `Yoyo`, every second pass goes backward, from where the previous one has ended. Before any other pass,
        // `Rewind` resets the steps of a sequence, so that they run again.
        const bool goesForward = loopType == LoopType::Restart || currentPass % 2 == 0;
        if (goesForward)
            Rewind();
        Call(onLoop);
    }
    return revision == revisionAtStart;
}

void Timeline::Finish() {
    isComplete = true;
    // The end of the last pass counts as a loop, too.
    Call(onLoop);
    Call(onComplete);
    // `isComplete` is false again if a callback has moved the animation back.
    if (!isStep && isComplete)
        Kill();
}

} // namespace Engine

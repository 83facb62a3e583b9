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
    return IsEndless() ? std::numeric_limits<double>::infinity() : repetitionLength * repetitions;
}

void Timeline::SetTarget(const Object& object) {
    target = &TargetFor(object);
}

bool Timeline::HasTarget(const Object& object) const {
    return target == &TargetFor(object);
}

bool Timeline::IsTargetGone() const {
    const bool hadTarget = target.Identity() != nullptr;
    return hadTarget && !target;
}

void Timeline::Advance() {
    if (IsTargetGone())
        return Kill();
    if (isPaused)
        return;
    delay -= timeBase == TimeBase::Game ? Time::DeltaTime() : Time::UnscaledDeltaTime();
    if (delay > roundingTolerance)
        return;
    // This is the part of the frame after the delay. Without a delay, `delay` was 0, so this is the whole frame.
    const double playedSeconds = std::fmax(-delay, 0.0);
    delay = 0;
    Seek(Elapsed() + playedSeconds, Motion::Play);
}

void Timeline::GoTo(double time) {
    if (isPartOfSequence)
        return;
    delay = 0;
    Seek(std::fmax(time, 0.0), Motion::Scrub);
}

void Timeline::Complete() {
    if (!isPartOfSequence && !IsEndless() && !isComplete)
        Seek(Length(), Motion::Play);
}

void Timeline::Kill(Completing completing) {
    if (completing == Completing::Yes)
        Complete();
    if (!IsAlive())
        return;
    // The callbacks of the steps must already find this animation dead. A `Seek` may still be running, because its
    // callbacks can kill the animation, too.
    Expire();
    InterruptSeek();
    // `Discard` removes all callbacks, even `onKill`.
    const Callback<> killCallback = onKill;
    KillSteps();
    Discard();
    Call(killCallback);
}

void Timeline::Discard() {
    Expire();
    InterruptSeek();
    onStart = onUpdate = onLoop = onComplete = onKill = nullptr;
}

void Timeline::Seek(double time, Motion motion) {
    if (!IsAlive() || IsTargetGone())
        return Kill();
    const uint32_t revisionAtStart = ++revision;
    const bool isAtEnd = time + roundingTolerance >= Length();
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

    const int64_t wantedRepetition = RepetitionAt(elapsed);
    const bool wasInterrupted = motion == Motion::Play && !PlayRepetitionsUpTo(wantedRepetition);
    if (wasInterrupted)
        return;
    currentRepetition = wantedRepetition;
    const bool isRepetitionOver = isAtEnd || repetitionLength <= 0;
    const double repetitionProgress =
        isRepetitionOver ? 1 : elapsed / repetitionLength - static_cast<double>(currentRepetition);
    ShowRepetition(repetitionProgress, motion);
    // If `onUpdate` itself moves the animation, it isn't called again for that.
    if (revision == revisionAtStart && !isInUpdate) {
        isInUpdate = true;
        Call(onUpdate);
        isInUpdate = false;
    }
    if (revision == revisionAtStart && isAtEnd && motion == Motion::Play && !isComplete)
        Finish();
}

void Timeline::ReturnToStart() {
    if (!IsAlive() || IsTargetGone())
        return Kill();
    // The animation's own `Seek` is still running if one of its callbacks has moved the whole sequence back.
    InterruptSeek();
    elapsed = beforeStart;
    currentRepetition = 0;
    isComplete = false;
    UndoChanges();
}

void Timeline::Call(const Callback<>& callback) const {
    RunAndLogErrors(/*context=*/nullptr, [&] { callback.InvokeIfSet(); });
}

int64_t Timeline::RepetitionAt(double time) const {
    const int64_t last = IsEndless() ? INT64_MAX : repetitions - 1;
    if (repetitionLength <= roundingTolerance)
        return IsEndless() ? 0 : last;
    return std::min(SaturatingCast<int64_t>((time + roundingTolerance) / repetitionLength), last);
}

void Timeline::ShowRepetition(double elapsedFraction, Motion motion) {
    const bool isBackward = loopType == LoopType::Yoyo && currentRepetition % 2 == 1;
    const float t = Clamp01(static_cast<float>(isBackward ? 1 - elapsedFraction : elapsedFraction));
    Show(ease ? ease(t) : t, motion);
}

bool Timeline::PlayRepetitionsUpTo(int64_t wantedRepetition) {
    // If a callback moves or ends the animation, `revision` changes.
    const uint32_t revisionAtStart = revision;
    while (currentRepetition < wantedRepetition && revision == revisionAtStart) {
        ShowRepetition(/*elapsedFraction=*/1, Motion::Play);
        if (revision != revisionAtStart)
            break;
        ++currentRepetition;
        // With `Yoyo`, every second repetition goes backward, from where the previous one has ended. Before one that
        // goes forward, `UndoChanges` shows the first moment, or resets the steps of a sequence, so that they run
        // again.
        const bool goesForward = loopType == LoopType::Restart || currentRepetition % 2 == 0;
        if (goesForward)
            UndoChanges();
        Call(onLoop);
    }
    return revision == revisionAtStart;
}

void Timeline::Finish() {
    isComplete = true;
    // The end of the last repetition counts as a loop, too.
    Call(onLoop);
    Call(onComplete);
    // `isComplete` is false again if a callback has moved the animation back.
    if (!isPartOfSequence && isComplete)
        Kill();
}

} // namespace Engine

/*
 * Animates a node towards one of two states. UpdateTransition tests the condition and passes the
 * result to PlayTransition, which other code can call too. Each call first stops the tweens of the
 * previous call, and then creates one for each property that has a track. The tweens are kept in
 * storedTweens for the next call.
 */
#include "ui/widgets/display/transition_widget.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Nuvo {

void TransitionTrack::Describe(Fields<TransitionTrack>& fields) {
    fields.Add("start", &TransitionTrack::start)
        .Add("end", &TransitionTrack::end)
        .Add("duration", &TransitionTrack::duration)
        .Add("curve", &TransitionTrack::curve);
}

void TransitionWidget::Setup(const ListRef&) {
    ObserveCondition<&TransitionWidget::UpdateTransition>(activateTransitionDataKey);
}

void TransitionWidget::PlayTransition(bool towardsEnd) {
    // Without this, an old tween could still pull the same property towards the opposite goal. The
    // list is emptied even if there is no target.
    for (const Tween& tween : std::exchange(storedTweens, {}))
        tween.Kill();
    if (!targetObject)
        return;
    // A missing goal is not an error. For example, a scale track without `start` goes back to 1 in
    // width and height, and a position track without `start` goes to 0.
    const auto goalOf = [&](const TransitionTrack& track, Vector3 defaultGoal = {}) {
        return (towardsEnd ? track.end : track.start).value_or(defaultGoal);
    };
    // Views are flat, so a depth in the track is ignored. For the same reason, a scale of 0 in the depth does no harm.
    const auto withoutDepth = [](Vector3 vector) { return Vector3{vector.x, vector.y, 0}; };
    // A tween that is not stored here could not be stopped when the direction changes.
    const auto addTween = [&](const Tween& tween, const TransitionTrack& track) {
        storedTweens.push_back(tween.WithEase(track.curve));
    };
    if (positionTrack)
        addTween(Tweens::MoveLocal(*targetObject, withoutDepth(goalOf(*positionTrack)), positionTrack->duration),
                 *positionTrack);
    if (scaleTrack)
        addTween(Tweens::Scale(*targetObject, withoutDepth(goalOf(*scaleTrack, Vector3::One())), scaleTrack->duration),
                 *scaleTrack);
    // The rotation keeps its z value, because a turn around the z axis is the one that turns a
    // flat view within its plane.
    if (rotationTrack)
        addTween(Tweens::RotateLocal(*targetObject, goalOf(*rotationTrack), rotationTrack->duration), *rotationTrack);
}

void TransitionWidget::Describe(Fields<TransitionWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &TransitionWidget::activateTransitionDataKey)
        .Add("target", &TransitionWidget::targetObject)
        .Add("position", &TransitionWidget::positionTrack)
        .Add("scale", &TransitionWidget::scaleTrack)
        .Add("rotation", &TransitionWidget::rotationTrack);
}

void TransitionWidget::Wire(TransitionWidget& widget) {
    // A target from the fields is kept, so the widget can sit on one node and animate another.
    if (!widget.targetObject)
        widget.targetObject = &widget.Node();
}

void TransitionWidget::UpdateTransition() {
    // Without a key there is nothing to test, and the node moves only when other code calls
    // PlayTransition.
    if (!activateTransitionDataKey.IsEmpty())
        PlayTransition(TestCondition(/*nameInLog=*/"TransitionWidget", activateTransitionDataKey));
}

} // namespace Nuvo

#include "ui/widgets/display/transition_widget.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Nuvo {

template <class T>
void TransitionWidget::Track<T>::Describe(Fields<Track>& fields) {
    fields.Add("start", &Track::start)
        .Add("end", &Track::end)
        .Add("duration", &Track::duration)
        .Add("curve", &Track::curve);
}

void TransitionWidget::Setup(const ValueList&) {
    ObserveCondition<&TransitionWidget::UpdateTransition>(activateTransitionDataKey);
}

void TransitionWidget::PlayTransition(bool towardsEnd) {
    for (const Tween& tween : std::exchange(storedTweens, {}))
        tween.Kill();
    if (!targetObject)
        return;
    const auto goal = [&](const auto& track) { return towardsEnd ? track->end : track->start; };
    SceneNode& node = *targetObject;
    if (position) {
        const Vector3 to = Vector3::FromXY(goal(position), 0);
        storedTweens.push_back(Tweens::MoveLocal(node, to, position->duration).WithEase(position->curve));
    }
    if (scale) {
        // A depth of 0 would leave the node without an inverse, and so impossible to tap.
        const Vector3 to = Vector3::FromXY(goal(scale), 1);
        storedTweens.push_back(Tweens::Scale(node, to, scale->duration).WithEase(scale->curve));
    }
    if (rotation)
        storedTweens.push_back(Tweens::RotateLocal(node, goal(rotation), rotation->duration).WithEase(rotation->curve));
}

void TransitionWidget::Describe(Fields<TransitionWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &TransitionWidget::activateTransitionDataKey)
        .Add("target", &TransitionWidget::targetObject)
        .Add("position", &TransitionWidget::position)
        .Add("scale", &TransitionWidget::scale)
        .Add("rotation", &TransitionWidget::rotation);
}

void TransitionWidget::Wire(TransitionWidget& widget) {
    if (!widget.targetObject)
        widget.targetObject = &widget.Node();
}

void TransitionWidget::UpdateTransition() {
    if (!activateTransitionDataKey.IsEmpty())
        PlayTransition(TestCondition("TransitionWidget", activateTransitionDataKey));
}

} // namespace Nuvo

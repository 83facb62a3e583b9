/*
 * Ties the names used in an animator's data to the members of its states and of the tracks and
 * events nested in them.
 */
#include "engine/animation/animator_state.h"

#include "runtime/fields.h"

namespace Engine {

void AnimationTrack::Describe(Fields<AnimationTrack>& fields) {
    fields.Add("node", &AnimationTrack::node)
        .Add("property", &AnimationTrack::property)
        .Add("by", &AnimationTrack::by)
        .Add("curve", &AnimationTrack::curve);
}

void AnimationEvent::Describe(Fields<AnimationEvent>& fields) {
    fields.Add("time", &AnimationEvent::time)
        .Add("method", &AnimationEvent::method)
        .Add("text", &AnimationEvent::text)
        .Add("number", &AnimationEvent::number);
}

void AnimatorState::Describe(Fields<AnimatorState>& fields) {
    // The name in the data is `on`, but the member is `startCondition`, so `on="Jump"` fills
    // `startCondition` with "Jump". Existing data depends on these strings, so a member can be
    // renamed freely, but a string can't.
    fields.Add("name", &AnimatorState::name)
        .Add("length", &AnimatorState::length)
        .Add("loop", &AnimatorState::loop)
        .Add("on", &AnimatorState::startCondition)
        .Add("next", &AnimatorState::next)
        .Add("fade", &AnimatorState::fade)
        .Add("offset", &AnimatorState::offset)
        .Add("tracks", &AnimatorState::tracks)
        .Add("events", &AnimatorState::events);
}

} // namespace Engine

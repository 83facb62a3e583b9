/*
 * Gives one character a booked position and an animation through its task, fades it, and tracks
 * whether the partners of its meeting have arrived. The place and the booking id belong together:
 * a successful booking sets both, and ClearLocation returns the position and resets both. A new
 * target or a teardown therefore starts with ClearLocation.
 */
#include "game/home/scene/agents/home_agent_tracker.h"

#include "engine/tween/tweens.h"
#include "foundation/collections/list_extension.h"

#include <algorithm>

namespace Pellory {

void HomeAgentTracker::SetTarget(Ref<HomeCharacterAgentTask> newTask, HomeAgentSlotLocation& newLocation) {
    // The old position must be returned first, because the next booking overwrites the id that
    // this needs.
    ClearLocation();
    task = std::move(newTask);
    locationBookingId = newLocation.BookOpenPosition();
    if (!locationBookingId) {
        // No position is free, so the character goes to a position that another character has booked.
        task->targetPosition = newLocation.GetAnyRandomPosition();
        return;
    }
    location = &newLocation;
    // `GetOpenPosition` returns the booked position, and `GetAnimationType` a random animation.
    task->targetPosition = location->GetOpenPosition(*locationBookingId);
    task->targetAnimationType = location->isExitLocation ? HomeCharacterAnimationType::Idle : config.GetAnimationType();
}

void HomeAgentTracker::ClearLocation() {
    if (location)
        location->ReturnOpenPosition(*locationBookingId);
    location = nullptr;
    locationBookingId.reset();
    arrivedToLocation = false;
}

void HomeAgentTracker::Fade(float from, float to, float duration, Callback<> onComplete) {
    fade.Kill();
    agent->SetAlpha(from);
    fade = Tweens::Between(from, to, duration, {agent, &CharacterAgent::SetAlpha}).OnComplete(std::move(onComplete));
}

void HomeAgentTracker::TearDown() {
    ClearLocation();
    agent->TearDown();
    agent->Node().Destroy();
}

std::vector<Handle<HomeAgentTracker>> HomeAgentTracker::BeginAppointment() const {
    // Ignores whether this character itself has arrived. Without partners, all_of is true and the
    // returned copy is empty, just as while a partner is still on the way.
    if (std::ranges::all_of(appointmentAgents, [](const auto& partner) { return partner->HasArrived(); }))
        return appointmentAgents;
    return {};
}

/// Turns this character towards one of those whom it meets.
void HomeAgentTracker::FaceAppointmentAgent() {
    constexpr float seconds = 0.15f;
    const Handle<HomeAgentTracker> partner = ListExtension::GetRandomElement(appointmentAgents);
    SceneNode& node = agent->Node();
    const Vector3 toPartner = partner->agent->Node().LocalPosition() - node.LocalPosition();
    const Vector3 up = node.LocalRotation() * Vector3::Up();
    Tweens::RotateLocal(node, Quaternion::LookRotation(toPartner, up), seconds);
}

void HomeAgentTracker::FinishAppointment() {
    appointmentAgents.clear();
    // The booking stays, so the position remains taken until ClearLocation runs.
    arrivedToLocation = false;
}

} // namespace Pellory

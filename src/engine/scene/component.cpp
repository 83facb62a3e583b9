/*
 * Manages the life of a component and its routines. `Destroy` hands `DestroyImmediately` to
 * `Lifecycle` for the end of the frame, and that method detaches the component from its node
 * before `EndLife` stops the routines and clears what the component refers to.
 */
#include "engine/scene/component.h"

#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_event.h"
#include "runtime/console.h"
#include "runtime/fields.h"

namespace Engine {

void Component::ThrowNoNode() const {
    throw NullReferenceError(ShortTypeName(typeid(*this)) + (IsDestroyed() ? " was destroyed" : " is on no node"));
}

void Component::SetEnabled(bool enabled) {
    // Setting the same value again does nothing, so `Lifecycle` hears only of real changes.
    if (std::exchange(isEnabled, enabled) != enabled)
        Lifecycle::EnableOrDisable(*this);
}

void Component::Destroy() {
    Lifecycle::DestroyAtEndOfFrame({this, &Component::DestroyImmediately});
}

void Component::DestroyImmediately() {
    // Detaching may drop the last other reference, and `EndLife` still needs the object
    // afterwards.
    const Ref<Component> keptAlive = this;
    if (!Lifecycle::TryBeginDestruction(*this))
        return;
    if (node)
        node->Detach(*this);
    EndLife();
}

/// Ends the life of the component. Handles to it become null, but a `Ref` still keeps its memory.
void Component::EndLife() {
    // Makes a second call harmless.
    if (IsDestroyed())
        return;
    isBeingDestroyed = true;
    Expire();
    StopAllRoutines();
    // Subclasses drop references here that may lead back to the component and keep it alive.
    RunAndLogErrors(/*context=*/nullptr, [&] { DropReferences(); });
    for (SceneEventBase* event : events)
        event->Reset();
    node = nullptr;
}

Ref<RunningRoutine> Component::StartRoutine(Routine routine) {
    if (!node || !node->IsActiveInHierarchy()) {
        Console::LogError("A routine cannot start on an inactive node", this);
        return nullptr;
    }
    // Finished routines are removed only here, so the list doesn't grow with each start.
    std::erase_if(routines, [](const Ref<RunningRoutine>& each) { return each->IsDone(); });
    // This is a copy of the reference, because the routine may change `routines` while `Begin`
    // runs it.
    const Ref<RunningRoutine> started = routines.emplace_back(New<RunningRoutine>(this, std::move(routine)));
    started->Begin();
    return started;
}

void Component::StopRoutine(const Ref<RunningRoutine>& routine) {
    if (routine)
        routine->Stop();
}

void Component::StopAllRoutines() {
    // The list is emptied first, so a routine that starts or stops others while it ends can't
    // disturb this loop.
    for (const Ref<RunningRoutine>& routine : std::exchange(routines, {}))
        routine->Stop();
}

void Component::InvalidatePicture() const {
    if (node)
        node->InvalidatePicture();
}

std::string Component::ToString() const {
    return ShortTypeName(typeid(*this)) + (node ? " on " + node->Path() : "");
}

void Component::Describe(Fields<Component>& fields) {
    fields.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
}

} // namespace Engine

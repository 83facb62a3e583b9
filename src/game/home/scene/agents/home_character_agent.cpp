/*
 * Keeps a character's animator in step with its movement and its task. Each update picks one
 * animation and raises its flag in the animator, while the other flags are lowered. An animation
 * requested from outside is stored in the task, because the next update would otherwise replace
 * it. After setup, body and shadow parts get separate sorting orders.
 */
#include "game/home/scene/agents/home_character_agent.h"

#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "game/common/characters/flat_figure.h"
#include "runtime/fields.h"
#include "ui/utility/alpha_material_controller.h"

namespace Pellory {
namespace {

using enum HomeCharacterAnimationType;

constexpr KeyValue<HomeCharacterAnimationType, const char*> ANIMATION_TYPE_TO_HASH[]{
    {Idle, "Idle"}, {Walk, "Walk"}, {Drama, "Drama"}, {Collab, "Collab"}, {Gather, "Gather"}, {Dance, "Dance"}};

} // namespace

void HomeCharacterAgent::SetAnimationType(HomeCharacterAnimationType type) {
    if (!animator)
        return;
    // Writes all six parameters, so that the flag of the previous animation is cleared too.
    for (const auto& [each, parameter] : ANIMATION_TYPE_TO_HASH)
        animator->SetBool(parameter, each == type);
}

void HomeCharacterAgent::SetTargetAnimationType(HomeCharacterAnimationType type) {
    if (const auto homeTask = task.As<HomeCharacterAgentTask>()) {
        homeTask->targetAnimationType = type;
        // Shows the animation without waiting for the next update. If the character is moving,
        // that update returns to Walk, and the stored type appears when it stops.
        SetAnimationType(type);
    }
}

void HomeCharacterAgent::OnUpdate() {
    CharacterAgent::OnUpdate();
    const auto homeTask = task.As<HomeCharacterAgentTask>();
    // With Dance in the task, a moving character walks and a standing one dances. Without a task
    // or a target type, it stands idle.
    SetAnimationType(IsMoving() ? Walk : homeTask ? homeTask->targetAnimationType.value_or(Idle) : Idle);
}

void HomeCharacterAgent::FinishCharacterSetup() {
    CharacterAgent::FinishCharacterSetup();
    if (!alphaGroup)
        return;
    for (const Handle<AlphaMaterialController>& part : alphaGroup->alphaMaterialControllers) {
        const bool isBody = static_cast<bool>(part->GetComponentInParent<FlatFigure>());
        part->materialRenderer->SetSortingOrder(isBody ? characterRenderSortingOrder : shadowRenderSortingOrder);
    }
}

void HomeCharacterAgent::Describe(Fields<HomeCharacterAgent>& fields) {
    fields.Inherit<CharacterAgent>()
        .Add("characterRenderSortingOrder", &HomeCharacterAgent::characterRenderSortingOrder)
        .Add("shadowRenderSortingOrder", &HomeCharacterAgent::shadowRenderSortingOrder);
}

} // namespace Pellory

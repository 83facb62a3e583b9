/*
 * Chooses the animation of a character inside a building and sorts the pictures of its model.
 * Every update selects `Walk` while the character moves, and otherwise the animation stored in its
 * task, or `Idle` if there is none. Because this choice is repeated, an animation set directly
 * through `SetAnimationType` is replaced at the next update, and a lasting one has to be stored in
 * the task.
 */
#include "game/common/characters/interior_character_agent.h"

#include "engine/animation/animator.h"
#include "engine/data/type_registry.h"
#include "engine/render/renderer.h"
#include "game/common/characters/flat_figure.h"
#include "runtime/fields.h"
#include "ui/utility/alpha_material_controller.h"

namespace Pellory {
namespace {

using enum InteriorCharacterAnimationType;

// Each animation needs a row here. A type without one would switch off all the listed parameters
// and switch on none.
constexpr KeyValue<InteriorCharacterAnimationType, const char*> ANIMATION_TYPE_TO_HASH[]{
    {Idle, "Idle"}, {Walk, "Walk"}, {Drama, "Drama"}, {Collab, "Collab"}, {Gather, "Gather"}, {Dance, "Dance"}};

} // namespace

void InteriorCharacterAgent::SetAnimationType(InteriorCharacterAnimationType type) {
    if (!animator)
        return;
    // Writes every parameter, not just the new one, so exactly one is true afterwards: `Dance`
    // sets "Dance" and clears the other five.
    for (const auto& [parameterType, parameter] : ANIMATION_TYPE_TO_HASH)
        animator->SetBool(parameter, parameterType == type);
}

void InteriorCharacterAgent::SetTargetAnimationType(InteriorCharacterAnimationType type) {
    // Without an interior task there is nowhere to store the type, and the request is ignored.
    if (const auto interiorTask = task.As<InteriorCharacterAgentTask>()) {
        interiorTask->targetAnimationType = type;
        // Shows the change at once. If the character is still moving, the next update returns to
        // `Walk`, and the stored type appears when it stops.
        SetAnimationType(type);
    }
}

void InteriorCharacterAgent::OnUpdate() {
    CharacterAgent::OnUpdate();
    const auto interiorTask = task.As<InteriorCharacterAgentTask>();
    const InteriorCharacterAnimationType typeAtTarget =
        interiorTask ? interiorTask->targetAnimationType.value_or(Idle) : Idle;
    SetAnimationType(IsMoving() ? Walk : typeAtTarget);
}

void InteriorCharacterAgent::FinishCharacterSetup() {
    CharacterAgent::FinishCharacterSetup();
    if (!alphaGroup)
        return;
    for (const Handle<AlphaMaterialController>& part : alphaGroup->alphaMaterialControllers) {
        // Parts below a `FlatFigure` count as the body and get order 120 by default. All others in
        // the group are treated as shadow and get 110.
        const bool isBody = static_cast<bool>(part->GetComponentInParent<FlatFigure>());
        part->materialRenderer->SetSortingOrder(isBody ? characterRenderSortingOrder : shadowRenderSortingOrder);
    }
}

void InteriorCharacterAgent::Describe(Fields<InteriorCharacterAgent>& fields) {
    fields.Inherit<CharacterAgent>()
        .Add("characterRenderSortingOrder", &InteriorCharacterAgent::characterRenderSortingOrder)
        .Add("shadowRenderSortingOrder", &InteriorCharacterAgent::shadowRenderSortingOrder);
}

const Registration interiorCharacterAgent([](TypeRegistry& types) { types.Add<InteriorCharacterAgent>(); });

} // namespace Pellory

/*
 * Turns a reward card over through its animator and fades its back through a material.
 * `MultiRewardCardAnimator` drives both.
 */
#include "game/inventory/scene/reward_flipping_card_controller.h"

#include "engine/animation/animator.h"
#include "engine/canvas/graphic.h"
#include "engine/data/type_registry.h"
#include "engine/render/material.h"
#include "runtime/fields.h"

namespace Pellory {

// Each card creates its own material, so fading one card leaves the others unchanged.
RewardFlippingCardController::RewardFlippingCardController() : alphaMaterialPropertyBlock(New<Material>()) {}
// Defined here because the header only declares `Material`, without its definition.
RewardFlippingCardController::~RewardFlippingCardController() = default;

void RewardFlippingCardController::Flip() {
    animator->Play("Flip");
}

void RewardFlippingCardController::Reset() {
    animator->Play("Idle");
}

void RewardFlippingCardController::SetAlpha(float alpha) {
    const bool isOpaque = alpha >= 1;
    alphaMaterialPropertyBlock->SetColor(Material::colorProperty, Color::White().WithAlpha(alpha));
    // An alpha of 0.5 uses the card's own material; 1 or more removes it, so the graphic no longer
    // depends on it.
    materialRenderer->SetMaterial(isOpaque ? nullptr : alphaMaterialPropertyBlock);
}

void RewardFlippingCardController::Describe(Fields<RewardFlippingCardController>& fields) {
    // `Wire` can look up a missing animator, but not the back, so "back" must be set in the data.
    fields.Add("animator", &RewardFlippingCardController::animator)
        .Add("back", &RewardFlippingCardController::materialRenderer);
}

void RewardFlippingCardController::Wire(RewardFlippingCardController& card) {
    if (!card.animator)
        card.animator = card.GetComponentInChildren<Animator>(Inactive::Include);
}

const Registration rewardFlippingCardController([](TypeRegistry& types) {
    types.Add<RewardFlippingCardController>().Wire(&RewardFlippingCardController::Wire);
});

} // namespace Pellory

#include "game/inventory/scene/reward_box_controller.h"

#include "engine/animation/animator.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/utility/alpha_material_controller.h"

namespace Pellory {

void RewardBoxController::Idle() {
    animator->Play("FurniBox_Idle");
}

void RewardBoxController::Open() {
    animator->Play("Open");
}

void RewardBoxController::Jump() {
    animator->Play("Jump");
}

// A closed chest stays hidden until its animation begins. In the later views of a reveal, for example, it is already
// open.
void RewardBoxController::Reset(bool isClosed) {
    if (isClosed) {
        Hide();
        animator->Play("Idle");
    } else {
        Show();
        // Begins at the end of the animation, where the chest is open.
        animator->Play("Open", /*fraction=*/1);
    }
}

void RewardBoxController::Hide() {
    alphaMaterialGroup->SetAlpha(0);
}

void RewardBoxController::Show() {
    alphaMaterialGroup->SetAlpha(1);
}

Tween RewardBoxController::Fade(float from, float to, float seconds) {
    return Tweens::Between(from, to, seconds, {alphaMaterialGroup, &AlphaMaterialGroup::SetAlpha});
}

void RewardBoxController::Describe(Fields<RewardBoxController>& fields) {
    fields.Add("animator", &RewardBoxController::animator)
        .Add("alphaMaterialGroup", &RewardBoxController::alphaMaterialGroup);
}

void RewardBoxController::Wire(RewardBoxController& chest) {
    if (!chest.animator)
        chest.animator = chest.GetComponentInChildren<Animator>(Inactive::Include);
    if (!chest.alphaMaterialGroup)
        chest.alphaMaterialGroup = chest.GetComponentInChildren<AlphaMaterialGroup>(Inactive::Include);
}

const Registration rewardBoxController([](TypeRegistry& types) {
    types.Add<RewardBoxController>().Wire(&RewardBoxController::Wire);
});

} // namespace Pellory

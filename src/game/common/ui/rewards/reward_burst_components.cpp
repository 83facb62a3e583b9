/*
 * Lets rewards find the place they fly to, and fills in what is shown on the way. A target is
 * listed in the `RewardBurstController` while it is enabled, and the controller picks the first
 * listed one whose view is visible. The controller also fills the pooled cells of rewards that
 * aren't currencies.
 */
#include "game/common/ui/rewards/reward_burst_components.h"

#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/layout/aspect_ratio_fitter.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "ui/views/view_manager.h"

namespace Pellory {

bool RewardBurstTarget::IsOnScreen() const {
    // A view that is set explicitly wins over the one found among the parents. Without either, the
    // target counts as not visible.
    const Handle<ViewController> view = viewController ? viewController : GetComponentInParent<ViewController>();
    return view && ViewManager::Instance().IsViewVisibleOnScreen(view->viewHash);
}

void RewardBurstTarget::Describe(Fields<RewardBurstTarget>& fields) {
    fields.Add("viewController", &RewardBurstTarget::viewController)
        .Add("rewardType", &RewardBurstTarget::rewardType)
        .Add("rewardId", &RewardBurstTarget::rewardId);
}

void RewardBurstTarget::OnEnable() {
    if (RewardBurstController* controller = RewardBurstController::TryInstance())
        controller->SetRewardBurstTarget(rewardType, rewardId, *this);
}

// The controller looks the target up by type and id, so these must not change while it is enabled.
void RewardBurstTarget::OnDisable() {
    if (RewardBurstController* controller = RewardBurstController::TryInstance())
        controller->RemoveRewardBurstTarget(rewardType, rewardId, *this);
}

void RewardBurstGenericReward::SetupText(int64_t amount) {
    amountText->SetText(Format("<size=16>X</size>{0}", amount));
}

// The controller passes null first, so a reused cell doesn't show its previous picture while the
// new sprite loads.
void RewardBurstGenericReward::SetupImage(const Ref<Sprite>& image) {
    iconImage->SetSprite(image && image->Name() == HUD_POWER_ICON_NEW ? hudPowerSprite : image);
    iconImage->SetEnabled(image != nullptr);
}

void RewardBurstGenericReward::Describe(Fields<RewardBurstGenericReward>& fields) {
    fields.Inherit<PoolableObject>()
        .Add("amountText", &RewardBurstGenericReward::amountText)
        .Add("iconImage", &RewardBurstGenericReward::iconImage)
        .Add("hudPowerSprite", &RewardBurstGenericReward::hudPowerSprite);
}

void ScreenFillerRectController::FillScreen() {
    const Vector2 size = image->GetSprite()->Size();
    // Width divided by height, so a sprite of 1920 x 1080 gives about 1.78.
    fitter->SetAspectRatio(size.x / size.y);
}

void ScreenFillerRectController::Describe(Fields<ScreenFillerRectController>& fields) {
    fields.Add("fitter", &ScreenFillerRectController::fitter).Add("image", &ScreenFillerRectController::image);
}

const Registration rewardBurstComponents([](TypeRegistry& types) {
    types.Add<RewardBurstTarget>().Add<RewardBurstGenericReward>().Add<ScreenFillerRectController>();
});

} // namespace Pellory

#include "game/inventory/ui/rewards/multi_reward_reveal_view_populator.h"

#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/inventory/scene/multi_reward_card_animator.h"
#include "game/inventory/ui/rewards/reward_card_widget.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

using Self = MultiRewardRevealViewPopulator;

bool HasCell(const Ref<Reward>& reward) {
    return ICloneableRewardInfoExtensions::ShouldDisplay(*reward) && ICloneableRewardInfoExtensions::GetDetail(*reward);
}

} // namespace

void Self::RuntimeInitialize() {
    BaseRewardRevealViewPopulator::RuntimeInitialize();
    AddCallback("hero_cell_present_view", &ViewPresentorUtility::PresentView);
    AddCallback(RewardCardWidget::ON_ITEM_INSTANTIATED, &Self::OnItemInstantiated);
}

void Self::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, rewards);
    requiresTapToOpen = false;
    totalVisibleRewards = static_cast<int>(std::ranges::count_if(rewards, HasCell));
    BaseRewardRevealViewPopulator::RuntimeSetup(args);
}

void Self::PopulateContentDetails() {
    BaseRewardRevealViewPopulator::PopulateContentDetails();
    widgetData["reward_grid"] = RewardGridChildPopulator::PopulateWidgetData(rewards);
}

void Self::OnItemInstantiated(const Handle<MultiRewardCardAnimator>& card) {
    rewardCards.push_back(card);
    if (card && isAnimationFinished)
        card->SnapToFinish();
    if (ssize(rewardCards) == totalVisibleRewards)
        StartRoutine(PlayIntroAnimation());
}

void Self::OnContinue() {
    if (isReadyToOpen)
        BaseRewardRevealViewPopulator::OnContinue();
}

Routine Self::PlayContentAnimation() {
    if (isAnimationFinished)
        co_return;
    float delay = 0;
    for (const Handle<MultiRewardCardAnimator>& card : rewardCards) {
        if (card)
            Play(card->PlayAnimation(cardStartPosition, Node(), delay));
        delay += individualCardMovementDelay;
    }
    co_await Seconds(delay);
    isAnimationFinished = true;
}

void Self::SkipToFinish() {
    EndTweens(Completing::Yes);
    BaseRewardRevealViewPopulator::SkipToFinish();
    for (const Handle<MultiRewardCardAnimator>& card : rewardCards) {
        if (card)
            card->SnapToFinish();
    }
}

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<BaseRewardRevealViewPopulator>()
        .Add("cardStartPosition", &Self::cardStartPosition)
        .Add("individualCardMovementDelay", &Self::individualCardMovementDelay);
}

} // namespace Pellory

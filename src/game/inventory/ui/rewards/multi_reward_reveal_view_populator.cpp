#include "engine/data/type_registry.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/inventory/scene/multi_reward_card_animator.h"
#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"
#include "game/inventory/ui/rewards/reward_card_widget.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Reveals several rewards as cards, which fly out of the chest one after another. The animation begins when no card is
/// loading any more.
class MultiRewardRevealViewPopulator final : public BaseRewardRevealViewPopulator {
public:
    static void Describe(Fields<MultiRewardRevealViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void PopulateContentDetails() override;
    void OnContinue() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;

private:
    void OnItemInstantiated(const Handle<MultiRewardCardAnimator>& card);

    /// The position from which the cards fly, relative to the node of this view.
    Vector3 cardStartPosition;
    float individualCardMovementDelay = 0.1f;

    std::vector<Ref<Reward>> rewards;
    int totalVisibleRewards = 0;
    /// The cards that have been loaded. Contains null for a reward whose card couldn't be loaded.
    std::vector<Handle<MultiRewardCardAnimator>> rewardCards;
};

bool HasCell(const Ref<Reward>& reward) {
    return ICloneableRewardInfoExtensions::ShouldDisplay(*reward) && ICloneableRewardInfoExtensions::GetDetail(*reward);
}

} // namespace

void MultiRewardRevealViewPopulator::RuntimeInitialize() {
    BaseRewardRevealViewPopulator::RuntimeInitialize();
    AddCallback("hero_cell_present_view", [](const ListRef& args) { ViewPresentorUtility::PresentView(args); });
    AddCallback(RewardCardWidget::ON_ITEM_INSTANTIATED, &MultiRewardRevealViewPopulator::OnItemInstantiated);
}

void MultiRewardRevealViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, rewards);
    requiresTapToOpen = false;
    totalVisibleRewards = static_cast<int>(std::ranges::count_if(rewards, HasCell));
    BaseRewardRevealViewPopulator::RuntimeSetup(args);
}

void MultiRewardRevealViewPopulator::PopulateContentDetails() {
    BaseRewardRevealViewPopulator::PopulateContentDetails();
    widgetData["reward_grid"] = RewardGridChildPopulator::PopulateWidgetData(rewards);
}

void MultiRewardRevealViewPopulator::OnItemInstantiated(const Handle<MultiRewardCardAnimator>& card) {
    rewardCards.push_back(card);
    if (card && isAnimationFinished)
        card->SnapToFinish();
    if (ssize(rewardCards) == totalVisibleRewards)
        StartRoutine(PlayIntroAnimation());
}

void MultiRewardRevealViewPopulator::OnContinue() {
    if (isReadyToOpen)
        BaseRewardRevealViewPopulator::OnContinue();
}

Routine MultiRewardRevealViewPopulator::PlayContentAnimation() {
    if (isAnimationFinished)
        co_return;
    float delay = 0;
    for (const Handle<MultiRewardCardAnimator>& card : rewardCards) {
        if (card)
            Play(card->PlayAnimation(cardStartPosition, /*startPositionSpace=*/Node(), delay));
        delay += individualCardMovementDelay;
    }
    co_await Seconds(delay);
    // All cards have started to move. A tap leads on even if the last ones are still moving.
    isAnimationFinished = true;
}

void MultiRewardRevealViewPopulator::SkipToFinish() {
    EndTweens(Completing::Yes);
    BaseRewardRevealViewPopulator::SkipToFinish();
    for (const Handle<MultiRewardCardAnimator>& card : rewardCards) {
        if (card)
            card->SnapToFinish();
    }
}

void MultiRewardRevealViewPopulator::Describe(Fields<MultiRewardRevealViewPopulator>& fields) {
    fields.Inherit<BaseRewardRevealViewPopulator>()
        .Add("cardStartPosition", &MultiRewardRevealViewPopulator::cardStartPosition)
        .Add("individualCardMovementDelay", &MultiRewardRevealViewPopulator::individualCardMovementDelay);
}

const Registration multiRewardRevealViewPopulator([](TypeRegistry& types) {
    types.Add<MultiRewardRevealViewPopulator>();
});

} // namespace Pellory

#pragma once

#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"

namespace Pellory {

class MultiRewardCardAnimator;

/// Shows several rewards as cards that fly out of the chest one after another. It begins once every one has its card.
class MultiRewardRevealViewPopulator final : public BaseRewardRevealViewPopulator {
public:
    static void Describe(Fields<MultiRewardRevealViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void PopulateContentDetails() override;
    void OnContinue() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;

private:
    void OnItemInstantiated(const Handle<MultiRewardCardAnimator>& card);

    /// In the view's own space.
    Vector3 cardStartPosition;
    float individualCardMovementDelay = 0.1f;

    std::vector<Ref<Reward>> rewards;
    int totalVisibleRewards = 0;
    /// Null for a reward that has to do without one.
    std::vector<Handle<MultiRewardCardAnimator>> rewardCards;
};

} // namespace Pellory

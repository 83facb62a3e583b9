#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/ui/rewards/reward_reveal_factories.h"

namespace Pellory {

/// Lists the rewards that the player has just received. This view is shown alone, or as the last view when a chest is
/// opened.
class SummaryRewardRevealViewPopulator : public ViewWidgetPopulator {
public:
    static ListRef GetViewArgs(const std::vector<Ref<Reward>>& rewards, const RevealContinuation& onNext);

    static void Describe(Fields<SummaryRewardRevealViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnContinue();
    void OpenHeroList();
    void OnHeroCellPresentView(const ListRef& viewParams);

    ViewLayerPair heroListView;
    std::vector<Ref<Reward>> rewards;
    RevealContinuation onNext;
};

} // namespace Pellory

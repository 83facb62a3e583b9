#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Celebrates that a hero has gained a tier, and shows what it unlocks.
class HeroTierUpgradeResultsPopulator final : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view, which compares `heroTier` with `previousTier`. If `previousTier` is not set,
    /// the view uses the tier below `heroTier`.
    static ListRef BuildArgs(int heroType, int heroTier, std::optional<int> previousTier = {}) {
        return {heroType, heroTier, previousTier};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    int heroType = 0;
    int heroTier = 0;
    int prevHeroTier = 0;
};

} // namespace Pellory

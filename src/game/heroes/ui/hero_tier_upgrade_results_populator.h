#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Celebrates a tier-up.
class HeroTierUpgradeResultsPopulator final : public ViewWidgetPopulator {
public:
    /// If `previousTier` is not set, the tier below `heroTier` is used.
    static ValueList BuildArgs(int heroType, int heroTier, std::optional<int> previousTier = {}) {
        return {heroType, heroTier, previousTier};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    int heroType = 0;
    int heroTier = 0;
    int prevHeroTier = 0;
};

} // namespace Pellory

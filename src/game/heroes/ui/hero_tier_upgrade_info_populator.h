/*
 * Declares the view that shows which skills a hero gains at which tier. The hero type and current
 * tier arrive as arguments, and the popup for a skill is a described field.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Lists a hero's tiers with the skills that each tier adds.
class HeroTierUpgradeInfoPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(int heroType, int currentTier, int currentRank) {
        return {heroType, currentTier, currentRank};
    }

    static void Describe(Fields<HeroTierUpgradeInfoPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    // Reads the arguments in the order in which `BuildArgs` packs them. The rank is passed but not
    // kept.
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, heroType, currentTier, std::ignore); }
    void StartRuntimePopulating() override;

private:
    std::string abilityDetailView;

    int heroType = 0;
    int currentTier = 0;
};

} // namespace Pellory

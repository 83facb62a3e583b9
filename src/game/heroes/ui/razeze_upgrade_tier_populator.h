/*
 * Fills a tab of the upgrade view through a HeroTierUp, which is handed this populator and the
 * inherited widgetData, and which is told through OnHidden when populating stops.
 */
#pragma once

#include "game/heroes/ui/hero_tier_up.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {

/// The tab on which a hero's tier is raised.
class RazezeUpgradeTierPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeTierPopulator() : RazezeUpgradeLevelBasePopulator(1, RazezeMaxedAttributeType::Star) {}

protected:
    void RuntimeInitialize() override;
    void StopRuntimePopulating() override { tierUp.OnHidden(); }
    bool UpdateData(const UserHero& hero) override;

private:
    HeroTierUp tierUp{*this, widgetData};
};

} // namespace Pellory

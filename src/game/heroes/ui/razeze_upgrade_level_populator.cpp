/*
 * Supplies the level tab's buttons and data. The base class decides when the tab is selected, sets
 * `heroType` and then calls `UpdateData`, whose result drives the celebration.
 */
#include "engine/data/type_registry.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_level_up.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {
namespace {

/// The tab on which a hero's level is raised.
class RazezeUpgradeLevelPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeLevelPopulator() : RazezeUpgradeLevelBasePopulator(/*tabIndex=*/0, RazezeMaxedAttributeType::Level) {}

protected:
    void RuntimeInitialize() override;
    bool UpdateData(const UserHero& hero) override;
};

} // namespace

void RazezeUpgradeLevelPopulator::RuntimeInitialize() {
    // The base adds the handler for "on_maxed_attribute", which would be missing without this
    // call.
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    // The lambdas capture `this` and read `heroType` at the tap, so callbacks added once act on
    // the hero of the latest selection.
    AddCallback("upgrade_1", [this] { HeroLevelUp::UpgradeOneLevel(heroType); });
    AddCallback("upgrade_max", [this] { HeroLevelUp::UpgradeToMax(heroType); });
    AddCallback("on_power_breakdown", [this] { detailData->ViewPowerBreakdown(heroType); });
}

bool RazezeUpgradeLevelPopulator::UpdateData(const UserHero& hero) {
    // The level cap of a lower rank doesn't count as the maximum, so reaching it starts no
    // celebration.
    const bool isMaxed = UserHeroExtension::AtMaxLevelOfMaxRank(hero);
    HeroLevelUp::Populate(widgetData, hero, isMaxed, /*shortenNumbers=*/false);
    return isMaxed;
}

const Registration razezeUpgradeLevelPopulator([](TypeRegistry& types) { types.Add<RazezeUpgradeLevelPopulator>(); });

} // namespace Pellory

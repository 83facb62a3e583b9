/*
 * Supplies the tier tab, leaving most of the work to a `HeroTierUp` member that lives as long as
 * the tab. The base class calls `UpdateData` on selection, which passes the hero to that member.
 * The member is told when populating stops.
 */
#include "engine/data/type_registry.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_tier_up.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {
namespace {

/// The tab on which a hero's tier is raised.
class RazezeUpgradeTierPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeTierPopulator() : RazezeUpgradeLevelBasePopulator(/*tabIndex=*/1, RazezeMaxedAttributeType::Star) {}

protected:
    void RuntimeInitialize() override;
    void StopRuntimePopulating() override { tierUp.OnHidden(); }
    bool UpdateData(const UserHero& hero) override;

private:
    // `widgetData` is inherited, so it already exists when this initializer runs.
    HeroTierUp tierUp{*this, widgetData};
};

} // namespace

void RazezeUpgradeTierPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    // Starting and speeding up need only the hero type, which is read at the tap, and don't go
    // through `tierUp`.
    AddCallback("tier_up", [this] { HeroTierUp::Start(heroType); });
    AddCallback("speedup_tier_up", [this] { HeroTierUp::BuySpeedup(heroType); });
    AddCallback("on_tier_up_info", [this] { detailData->ViewTierInfo(heroType); });
    AddCallback("on_requirement_clicked", &HeroTierUp::ViewRequirement);
}

bool RazezeUpgradeTierPopulator::UpdateData(const UserHero& hero) {
    // No widget data is passed here, because `tierUp` received it on construction.
    tierUp.Populate(hero, *detailData);
    return UserHeroExtension::AtMaxTier(hero);
}

const Registration razezeUpgradeTierPopulator([](TypeRegistry& types) { types.Add<RazezeUpgradeTierPopulator>(); });

} // namespace Pellory

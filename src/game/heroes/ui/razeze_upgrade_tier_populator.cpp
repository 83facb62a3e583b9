#include "game/heroes/ui/razeze_upgrade_tier_populator.h"

#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/razeze_detail_data.h"

namespace Pellory {

void RazezeUpgradeTierPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    AddCallback("tier_up", [this] { HeroTierUp::Start(heroType); });
    AddCallback("speedup_tier_up", [this] { HeroTierUp::Finish(heroType); });
    AddCallback("on_tier_up_info", [this] { detail->ViewTierInfo(heroType); });
    AddCallback("on_requirement_clicked", &HeroTierUp::ViewRequirement);
}

bool RazezeUpgradeTierPopulator::UpdateData(const UserHero& hero) {
    tierUp.Populate(hero, *detail);
    return UserHeroExtension::AtMaxTier(hero);
}

} // namespace Pellory

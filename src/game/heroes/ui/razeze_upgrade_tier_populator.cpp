#include "game/heroes/ui/razeze_upgrade_tier_populator.h"

#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_tier_up.h"
#include "runtime/fields.h"

namespace Pellory {

void RazezeUpgradeTierPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    AddCallback("tier_up", [this] { HeroTierUp::Start(heroType); });
    AddCallback("speedup_tier_up", [this] { HeroTierUp::Finish(heroType); });
    AddCallback("on_tier_up_info", [this] { HeroTierUp::ViewInfo(heroType, tierUpInfoViewLayerPair); });
}

bool RazezeUpgradeTierPopulator::UpdateData(const UserHero& hero) {
    HeroTierUp::Populate(widgetData, hero);
    return UserHeroExtension::AtMaxTier(hero);
}

void RazezeUpgradeTierPopulator::Describe(Fields<RazezeUpgradeTierPopulator>& fields) {
    fields.Inherit<RazezeUpgradeLevelBasePopulator>().Add("tierUpInfo",
                                                          &RazezeUpgradeTierPopulator::tierUpInfoViewLayerPair);
}

} // namespace Pellory

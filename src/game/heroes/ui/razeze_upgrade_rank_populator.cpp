#include "game/heroes/ui/razeze_upgrade_rank_populator.h"

#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_rank_up.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Pellory {

void RazezeUpgradeRankPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    AddCallback("on_upgrade", [this] { HeroRankUp::Start(heroType, skillUpgradeSuccessMessageFormat); });
    AddCallback("on_ability_detail", [this](const ValueList& params) {
        detail->ViewAbility(params, *GetComponentInParent<ViewController>());
    });
}

bool RazezeUpgradeRankPopulator::UpdateData(const UserHero& hero) {
    HeroWidgetDataFactory::PopulateHeroDetailData(widgetData, hero);
    return !HeroRankUp::Populate(widgetData, hero, unlockInfoFormat, false) || UserHeroExtension::AtMaxRank(hero);
}

void RazezeUpgradeRankPopulator::Describe(Fields<RazezeUpgradeRankPopulator>& fields) {
    fields.Inherit<RazezeUpgradeLevelBasePopulator>()
        .Add("unlockInfo", &RazezeUpgradeRankPopulator::unlockInfoFormat)
        .Add("successMessage", &RazezeUpgradeRankPopulator::skillUpgradeSuccessMessageFormat);
}

} // namespace Pellory

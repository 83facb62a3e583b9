#include "game/heroes/ui/razeze_power_breakdown_populator.h"

#include "engine/data/type_registry.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {

void RazezePowerBreakdownPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, heroType, isOwned, isPveHero, Optional(heroTier, 1), Optional(heroLevel, 1));
}

void RazezePowerBreakdownPopulator::StartRuntimePopulating() {
    HeroWidgetDataFactory::PopulateHeroPreviewData(widgetData, heroType, isPveHero);
    const auto statsWith = [this](bool otherSources) {
        return isPveHero ? WorldPveHeroStats::GetAllStats(heroType)
                         : UserHeroStats::GetAllStats(heroType, heroTier, heroLevel, {}, otherSources, otherSources);
    };
    HeroWidgetDataFactory::PopulateHeroStatsData(widgetData, statsWith(false), statsWith(isOwned));
    // The preview's power is that of the player's own hero.
    if (!isOwned && !isPveHero)
        widgetData["power_number"] =
            UserHeroStats::GetTotalInfluenceStat(heroType, heroTier, heroLevel, /*includeEquipmentSources=*/false,
                                                 /*includeNonHeroSources=*/false);
    SetDirty();
}

const Registration razezePowerBreakdownPopulator([](TypeRegistry& types) {
    types.Add<RazezePowerBreakdownPopulator>();
});

} // namespace Pellory

/*
 * Fills the view with a hero's preview and stats, computed from the hero type, tier and level in
 * the arguments. Stats are computed without bonuses first, and a second time with them for an
 * owned hero. For another player's hero, the values in the passed record take precedence over the
 * computed ones.
 */
#include "game/heroes/ui/razeze_power_breakdown_populator.h"

#include "engine/data/type_registry.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/records/world_pve.h"

namespace Pellory {

void RazezePowerBreakdownPopulator::RuntimeSetup(const ListRef& args) {
    // `BuildArgs` passes only three values for a hero that the game controls, so tier and level
    // fall back to 1 there.
    ReadArguments(args, heroType, isOwned, isPveHero, Optional(heroTier, 1), Optional(heroLevel, 1), othersHero);
}

void RazezePowerBreakdownPopulator::StartRuntimePopulating() {
    HeroWidgetDataFactory::PopulateHeroPreviewData(widgetData, heroType, isPveHero);
    // `includeBonuses` has no effect for a PvE hero, whose stats depend on the hero type alone.
    const auto computeStats = [this](bool includeBonuses) {
        return isPveHero ? WorldPveHeroStats::GetAllStats(heroType)
                         : UserHeroStats::GetAllStats(heroType, heroTier, heroLevel, /*contexts=*/{},
                                                      /*includeEquipmentSources=*/includeBonuses,
                                                      /*includeNonHeroSources=*/includeBonuses);
    };
    HeroStatValues baseStats = computeStats(/*includeBonuses=*/false);
    if (othersHero) {
        // The client can't calculate the stats of another player's hero correctly, so this replaces them with the stats
        // that the server has sent.
        for (const auto& [stat, value] : othersHero->statsMap)
            baseStats[stat] = value;
        widgetData["power_number"] = UserHeroShallowExtension::GetTotalInfluenceStat(*othersHero);
    }
    // A hero who isn't owned gets the same values twice, so the two sets show no difference.
    HeroWidgetDataFactory::PopulateHeroStatsData(widgetData, baseStats,
                                                 isOwned ? computeStats(/*includeBonuses=*/true) : baseStats);
    SetDirty();
}

const Registration razezePowerBreakdownPopulator([](TypeRegistry& types) {
    types.Add<RazezePowerBreakdownPopulator>();
});

} // namespace Pellory

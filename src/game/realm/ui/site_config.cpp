/*
 * Chooses the view for a site by its type, and for a home also by its owner. The candidates are
 * fields of the asset, which Describe binds to string keys. The pairs for empty tiles, buildings
 * with several floors and building previews are bound in the same way, but GetViewForSite doesn't
 * return them.
 */
#include "game/realm/ui/site_config.h"

#include "engine/data/type_registry.h"
#include "game/realm/records/site.h"
#include "runtime/fields.h"

namespace Pellory {

std::optional<ViewLayerPair> SiteConfig::GetViewForSite(const Site& site) const {
    switch (site.GetSiteType()) {
    case SiteType::USER_CITY:
        return site.OwnedByMe() ? currentPlayerSiteSelectionViewPair : playerSiteSelectionViewPair;
    case SiteType::WORLD_PVE: return pveSiteSelectionViewPair;
    case SiteType::RESOURCE_NODE: return resourceNodeViewPair;
    case SiteType::REWARD_DUMP: return rewardDumpViewPair;
    case SiteType::LOBBY: return lobbySiteViewPair;
    // A type without a case ends here, also one that is added to the enum later, so callers must
    // handle a null result.
    default: return std::nullopt;
    }
}

void SiteConfig::Describe(Fields<SiteConfig>& fields) {
    // The keys differ from the member names, so renaming a member doesn't change its key.
    fields.Add("pveSite", &SiteConfig::pveSiteSelectionViewPair)
        .Add("resourceNode", &SiteConfig::resourceNodeViewPair)
        .Add("playerSite", &SiteConfig::playerSiteSelectionViewPair)
        .Add("currentPlayerSite", &SiteConfig::currentPlayerSiteSelectionViewPair)
        .Add("emptyTile", &SiteConfig::emptyTileViewPair)
        .Add("multiSite", &SiteConfig::multiSiteViewPair)
        .Add("lobbySite", &SiteConfig::lobbySiteViewPair)
        .Add("buildingPreview", &SiteConfig::buildingPreviewViewPair)
        .Add("rewardDump", &SiteConfig::rewardDumpViewPair);
}

const Registration siteConfig([](TypeRegistry& types) { types.Add<SiteConfig>(); });

} // namespace Pellory

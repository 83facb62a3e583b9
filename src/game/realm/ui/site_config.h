#pragma once

#include "engine/assets/asset.h"
#include "ui/views/view_layer_pair.h"

#include <optional>

namespace Pellory {

struct Site;

/// Defines which view opens for which type of site.
struct SiteConfig final : Asset {
    ViewLayerPair pveSiteSelectionViewPair;
    ViewLayerPair resourceNodeViewPair;
    ViewLayerPair playerSiteSelectionViewPair;
    ViewLayerPair currentPlayerSiteSelectionViewPair;
    ViewLayerPair emptyTileViewPair;
    /// The view for a building with several floors, if there is no scene that shows this type of building from inside.
    ViewLayerPair multiSiteViewPair;
    ViewLayerPair lobbySiteViewPair;
    ViewLayerPair buildingPreviewViewPair;
    ViewLayerPair rewardDumpViewPair;

    /// Returns the view that opens for the site. Null if this type of site has no view.
    std::optional<ViewLayerPair> GetViewForSite(const Site& site) const;

    static void Describe(Fields<SiteConfig>& fields);
};

} // namespace Pellory

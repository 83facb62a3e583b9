#pragma once

#include "engine/assets/asset.h"
#include "ui/views/view_layer_pair.h"

#include <optional>

namespace Pellory {

struct Site;

/// Which view opens for which kind of place in the city.
struct SiteConfig final : Asset {
    ViewLayerPair pveSiteSelectionViewPair;
    ViewLayerPair resourceNodeViewPair;
    ViewLayerPair playerSiteSelectionViewPair;
    ViewLayerPair currentPlayerSiteSelectionViewPair;
    ViewLayerPair emptyTileViewPair;
    /// A building of several floors without a scene of its own.
    ViewLayerPair multiSiteViewPair;
    ViewLayerPair lobbySiteViewPair;
    ViewLayerPair buildingPreviewViewPair;
    ViewLayerPair rewardDumpViewPair;

    /// Nothing for a kind that has no view.
    std::optional<ViewLayerPair> GetViewForSite(const Site& site) const;

    static void Describe(Fields<SiteConfig>& fields);
};

} // namespace Pellory

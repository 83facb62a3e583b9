#pragma once

#include "runtime/callback.h"
#include "runtime/ref.h"

namespace Pellory {

struct March;
struct SiteConfig;

/// Moves the camera to a march, or takes the player to the building that the march is in.
class MarchUtility {
public:
    /// Moves the camera to the march. If the realm scene isn't running and the march is in a building with several
    /// floors, the player enters the building instead.
    static void GoToMarch(const Ref<March>& march, const Ref<SiteConfig>& siteConfig);
    /// Moves the camera to the march's destination. If the march is the player's own and is in a building with several
    /// floors there, the player enters the building.
    static void GoToMarchInRealm(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                 const Callback<>& onSiteListDismissed = {});
    /// Enters the building at the march's destination, and shows the march there. Does nothing unless the tile has
    /// several sites.
    static void GoToMarchInBuilding(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                    const Callback<>& onSiteListDismissed = {});
};

} // namespace Pellory

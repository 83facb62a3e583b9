#pragma once

#include "runtime/callback.h"
#include "runtime/ref.h"

namespace Pellory {

struct March;
struct SiteConfig;

/// Brings the player's view to a march.
class MarchUtility {
public:
    /// From outside the realm, one that is in a building is shown inside it.
    static void GoToMarch(const Ref<March>& march, const Ref<SiteConfig>& siteConfig);
    /// To its destination, and on into the building if it is the player's own and there already.
    static void GoToMarchInRealm(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                 const Callback<>& dismissAction = {});
    /// Does nothing unless its destination has several floors.
    static void GoToMarchInBuilding(const Ref<March>& march, const Ref<SiteConfig>& siteConfig,
                                    const Callback<>& dismissAction = {});
};

} // namespace Pellory

#pragma once

#include "engine/assets/asset.h"
#include "runtime/callback.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct March;
struct SiteConfig;

/// The question that is asked before a march breaks the player's shield.
struct MarchDisplaySetting : Asset {
    enum class ShieldBreakType { DRAMA, DEFEND, SCOUT };

    std::string title = "Break Shield?";
    std::string dramaMessage =
        "Causing drama while shielded will break your shield! Are you sure you want to continue?";
    std::string defendMessage = "Defending while shielded will break your shield! Are you sure you want to continue?";
    std::string scoutMessage = "Scouting while shielded will break your shield! Are you sure you want to continue?";
    std::string confirmText = "Continue";

    /// Without a shield it goes ahead at once.
    void ConfirmIfShieldBreak(const Completion<>& onConfirm, ShieldBreakType type = ShieldBreakType::DRAMA) const;

    static void Describe(Fields<MarchDisplaySetting>& fields);
};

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

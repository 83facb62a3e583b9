#pragma once

#include "engine/assets/asset.h"
#include "game/common/ui/asset_reference_address_pair.h"

namespace Pellory {

struct Activity;
struct March;

/// The icons that show the purpose of a march or an activity. They are set in `data/settings/overlay_icon_config.xml`.
struct OverlayIconConfig : Asset {
    using Icon = AssetReferenceAddressPair;

    std::optional<Icon> GetActivityOverlayIconReference(const Activity& activity) const;
    std::optional<Icon> GetMarchOverlayIconReference(const March& march) const;

    static void Describe(Fields<OverlayIconConfig>& fields);

    /// The icon for working together with a rival. The next icon is for fights.
    Icon collabAttackOverlayIconReference;
    Icon dramaAttackOverlayIconReference;
    Icon scoutOverlayIconReference;
    Icon teleportOverlayIconReference;
    Icon defendOverlayIconReference;
    Icon giftingOverlayIconReference;
    Icon lootOverlayIconReference;
    Icon idleOverlayIconReference;
    Icon rallyOverlayIconReference;
    Icon dumpingOverlayIconReference;
};

} // namespace Pellory

#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// The looks of contests that bring none of their own, and when the HUD shows them.
struct CompetitionDisplaySetting final : Asset {
    std::string defaultDetailImage;
    std::string defaultListImage;
    std::string defaultBorderImage;
    LocalizedString defaultBorderText;
    /// Of a band of ranks.
    std::string defaultLeaderboardIcon;
    /// Of a group of ways to earn points.
    std::string defaultActionSetIcon;
    LocalizedString inviteNotFoundAlertTitle = "Coming soon!";
    LocalizedString inviteNotFoundAlertMessage = "This invite is not yet available. Check again later!";

    /// How long before its start the HUD shows a contest, in seconds.
    float startingWarningDuration = 0;
    /// How long before its end a contest comes first in the HUD.
    float endingWarningDuration = 0;
    /// How many ticks the HUD stays with one contest.
    float rotationDuration = 300;

    static void Describe(Fields<CompetitionDisplaySetting>& fields);
};

} // namespace Pellory

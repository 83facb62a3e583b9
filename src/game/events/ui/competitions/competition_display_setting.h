#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// Settings for how competitions are shown. They contain default pictures and texts for competitions without their own,
/// and the times at which the HUD shows a competition.
struct CompetitionDisplaySetting final : Asset {
    std::string defaultDetailImage;
    std::string defaultListImage;
    std::string defaultBorderImage;
    LocalizedString defaultBorderText;
    /// The default icon of the rewards for a rank on the leaderboard.
    std::string defaultLeaderboardIcon;
    /// Shown for a `CompetitionActionGroupSet` without an icon.
    std::string defaultActionSetIcon;
    LocalizedString inviteNotFoundAlertTitle = "Coming soon!";
    LocalizedString inviteNotFoundAlertMessage = "This invite is not yet available. Check again later!";

    /// How many seconds before its start a competition appears on the HUD.
    float startingWarningDuration = 0;
    /// The HUD shows one competition after the other. Those that end within this number of seconds come before those
    /// with more time left.
    float endingWarningDuration = 0;
    /// About how many seconds the HUD shows one competition before it changes to the next one.
    float rotationDuration = 300;

    static void Describe(Fields<CompetitionDisplaySetting>& fields);
};

} // namespace Pellory

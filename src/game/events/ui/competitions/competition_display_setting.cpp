/*
 * Makes the display settings for competitions known to the type registry by describing each field
 * under a text key, so that their values can come from data.
 */
#include "game/events/ui/competitions/competition_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void CompetitionDisplaySetting::Describe(Fields<CompetitionDisplaySetting>& fields) {
    using Self = CompetitionDisplaySetting;
    // Each key is tied to a member pointer. A renamed member keeps its key, whereas a changed key
    // no longer matches values that were stored under the old one.
    fields.Add("defaultDetailImage", &Self::defaultDetailImage)
        .Add("defaultListImage", &Self::defaultListImage)
        .Add("defaultBorderImage", &Self::defaultBorderImage)
        .Add("defaultBorderText", &Self::defaultBorderText)
        .Add("defaultLeaderboardIcon", &Self::defaultLeaderboardIcon)
        .Add("defaultActionSetIcon", &Self::defaultActionSetIcon)
        .Add("inviteNotFoundAlertTitle", &Self::inviteNotFoundAlertTitle)
        .Add("inviteNotFoundAlertMessage", &Self::inviteNotFoundAlertMessage)
        .Add("startingWarningDuration", &Self::startingWarningDuration)
        .Add("endingWarningDuration", &Self::endingWarningDuration)
        .Add("rotationDuration", &Self::rotationDuration);
}

const Registration competitionDisplaySetting([](TypeRegistry& types) { types.Add<CompetitionDisplaySetting>(); });

} // namespace Pellory

#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Explains the player's score on the leaderboard of status.
class StatusLeaderboardInfoPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<StatusLeaderboardInfoPopulator>& fields);

protected:
    void StartRuntimePopulating() override;

private:
    LocalizedString totalPointsFormat = "You have {0} House Points";
    LocalizedString statusBreakdownFormat = "You have {0} Followers and {1} Influence";
};

} // namespace Pellory

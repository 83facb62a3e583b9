/*
 * Pairs the wire names of a competition and of its base points per action with the members that
 * hold them. Each `Describe` only fills the `Fields` object it is given and reads no record.
 */
#include "game/events/records/competition.h"

#include "game/events/records/competition_properties.h"
#include "game/events/records/competition_reward.h"
#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void CompetitionScoreType::Describe(Fields<CompetitionScoreType>& fields) {
    fields.Add("score_type", &CompetitionScoreType::scoreType)
        .Add("points", &CompetitionScoreType::points)
        .Add("progress_id", &CompetitionScoreType::progressId)
        .Add("active", &CompetitionScoreType::active);
}

// `score_views` alone goes through `WithoutNulls`; `rewards` holds references too, but is added
// plainly.
void Competition::Describe(Fields<Competition>& fields) {
    fields.Add("id", &Competition::id)
        .Add("title", &Competition::title)
        .Add("description", &Competition::description)
        .Add("leaderboard_ascending", &Competition::leaderboardAscending)
        .Add("league_season_configuration_id", &Competition::leagueSeasonConfigurationId)
        .Add<WithoutNulls>("score_views", &Competition::scoreViews)
        .Add("rewards", &Competition::rewards)
        .Add("properties", &Competition::properties);
}

} // namespace Pellory

#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

struct CompetitionProperties;
struct CompetitionReward;

/// The base points of one kind of action.
struct CompetitionScoreType : SharedRecord {
    int scoreType = 0;
    int points = 0;
    std::optional<int> progressId;
    bool active = false;

    static void Describe(Fields<CompetitionScoreType>& fields);
};

/// The definition of a timed contest for points, with star tiers and leaderboards.
struct Competition : SharedRecord {
    int id = 0;
    std::string title;
    std::string description;
    bool leaderboardAscending = false;
    int leagueSeasonConfigurationId = 0;
    /// By action hook type.
    Dictionary<int, Ref<CompetitionScoreType>> scoreViews;
    /// By class id.
    Dictionary<int, std::vector<Ref<CompetitionReward>>> rewards;
    Ref<CompetitionProperties> properties;

    static void Describe(Fields<Competition>& fields);
};

} // namespace Pellory

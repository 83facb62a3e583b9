#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

struct CompetitionProperties;
struct CompetitionReward;

/// How many base points one type of action earns in a competition. They are multiplied by `CompetitionAction::points`.
struct CompetitionScoreType : SharedRecord {
    int scoreType = 0;
    int points = 0;
    std::optional<int> progressId;
    bool active = false;

    static void Describe(Fields<CompetitionScoreType>& fields);
};

/// The definition of a competition. Players, crews or whole worlds compete for points, and receive rewards for their
/// score and for their rank.
struct Competition : SharedRecord {
    int id = 0;
    std::string title;
    std::string description;
    bool leaderboardAscending = false;
    int leagueSeasonConfigurationId = 0;
    /// The keys are the values of `CompetitionAction::actionHookType`.
    Dictionary<int, Ref<CompetitionScoreType>> scoreViews;
    /// Maps each class of players to its rewards. The server assigns a class to each player; see
    /// `UserCompetition::classId`.
    Dictionary<int, std::vector<Ref<CompetitionReward>>> rewards;
    Ref<CompetitionProperties> properties;

    static void Describe(Fields<Competition>& fields);
};

} // namespace Pellory

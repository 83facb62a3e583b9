#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

enum class ParticipantContributionScopeType { USER };

/// A player or a group on a leaderboard.
struct CompetitionLeaderboardParticipant : Object {
    int participantId = 0;
    double score = 0;
    int rank = 0;
    /// The player, or the player's group.
    bool isOwnParticipant = false;
    std::string participantName;
    std::optional<int> groupId;
    std::string groupTag;
    std::optional<int> avatarType;
    std::optional<int> avatarId;

    static void Describe(Fields<CompetitionLeaderboardParticipant>& fields);
};

struct CompetitionLeaderboard : Object {
    int classId = 0;
    int divisionId = 0;
    std::vector<Ref<CompetitionLeaderboardParticipant>> leaderboard;
    int totalNumParticipants = 0;

    static void Describe(Fields<CompetitionLeaderboard>& fields);
};

/// What one member added to a group's score.
struct ParticipantContributionLeaderboardItem : Object {
    /// The member's user id.
    int contributionId = 0;
    double amount = 0;
    int rank = 0;
    std::string name;
    std::optional<int> groupId;
    std::string groupTag;
    std::optional<int> avatarType;
    std::optional<int> avatarId;
    bool isOwnContribution = false;

    static void Describe(Fields<ParticipantContributionLeaderboardItem>& fields);
};

struct ParticipantContributionLeaderboard : Object {
    int64_t competitionInstanceId = 0;
    int participantId = 0;
    ParticipantContributionScopeType contributionScope{};
    std::vector<Ref<ParticipantContributionLeaderboardItem>> leaderboard;
    int totalNumContributions = 0;

    static void Describe(Fields<ParticipantContributionLeaderboard>& fields);
};

} // namespace Pellory

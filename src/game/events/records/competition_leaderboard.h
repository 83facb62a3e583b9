#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

enum class ParticipantContributionScopeType { USER };

/// A participant on the leaderboard of a competition, such as a player or a crew.
struct CompetitionLeaderboardParticipant : Object {
    int participantId = 0;
    double score = 0;
    int rank = 0;
    /// Whether this is the player, or the player's crew.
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

/// How much one player has contributed to the score of a participant, such as their crew.
struct ParticipantContributionLeaderboardItem : Object {
    /// The user id of the player who has contributed.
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

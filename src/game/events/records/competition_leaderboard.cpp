/*
 * Ties names to members for two kinds of ranking: the participants of a competition, and the
 * players who contributed to one participant. Each ranking is a list record that holds references
 * to its row records, plus a total count. A contribution ranking names its competition instance
 * and participant itself, while a participant ranking carries only class and division.
 */
#include "game/events/records/competition_leaderboard.h"

#include "game/events/records/score.h"
#include "runtime/fields.h"

namespace Pellory {

// `group_id`, `avatar_type` and `avatar_id` are optional, so a row without them differs from one
// whose value is 0. `group_tag` is plain text and is merely empty in that case.
void CompetitionLeaderboardParticipant::Describe(Fields<CompetitionLeaderboardParticipant>& fields) {
    fields.Add("participant_id", &CompetitionLeaderboardParticipant::participantId)
        .Add<ScoreConverter>("score", &CompetitionLeaderboardParticipant::score)
        .Add("rank", &CompetitionLeaderboardParticipant::rank)
        .Add("is_own_participant", &CompetitionLeaderboardParticipant::isOwnParticipant)
        .Add("participant_name", &CompetitionLeaderboardParticipant::participantName)
        .Add("group_id", &CompetitionLeaderboardParticipant::groupId)
        .Add("group_tag", &CompetitionLeaderboardParticipant::groupTag)
        .Add("avatar_type", &CompetitionLeaderboardParticipant::avatarType)
        .Add("avatar_id", &CompetitionLeaderboardParticipant::avatarId);
}

// The total is a member of its own and isn't computed from the length of `leaderboard`, so code
// that needs the number of rows at hand must ask the list.
void CompetitionLeaderboard::Describe(Fields<CompetitionLeaderboard>& fields) {
    fields.Add("class_id", &CompetitionLeaderboard::classId)
        .Add("division_id", &CompetitionLeaderboard::divisionId)
        .Add("leaderboard", &CompetitionLeaderboard::leaderboard)
        .Add("total_num_participants", &CompetitionLeaderboard::totalNumParticipants);
}

// The row resembles that of a participant, but three names differ: `amount`, `name` and
// `is_own_contribution` stand in for `score`, `participant_name` and `is_own_participant`. The two
// descriptions therefore can't be merged.
void ParticipantContributionLeaderboardItem::Describe(Fields<ParticipantContributionLeaderboardItem>& fields) {
    fields.Add("contribution_id", &ParticipantContributionLeaderboardItem::contributionId)
        .Add<ScoreConverter>("amount", &ParticipantContributionLeaderboardItem::amount)
        .Add("rank", &ParticipantContributionLeaderboardItem::rank)
        .Add("name", &ParticipantContributionLeaderboardItem::name)
        .Add("group_id", &ParticipantContributionLeaderboardItem::groupId)
        .Add("group_tag", &ParticipantContributionLeaderboardItem::groupTag)
        .Add("avatar_type", &ParticipantContributionLeaderboardItem::avatarType)
        .Add("avatar_id", &ParticipantContributionLeaderboardItem::avatarId)
        .Add("is_own_contribution", &ParticipantContributionLeaderboardItem::isOwnContribution);
}

void ParticipantContributionLeaderboard::Describe(Fields<ParticipantContributionLeaderboard>& fields) {
    fields.Add("competition_instance_id", &ParticipantContributionLeaderboard::competitionInstanceId)
        .Add("participant_id", &ParticipantContributionLeaderboard::participantId)
        .Add("contribution_scope", &ParticipantContributionLeaderboard::contributionScope)
        .Add("leaderboard", &ParticipantContributionLeaderboard::leaderboard)
        .Add("total_num_contributions", &ParticipantContributionLeaderboard::totalNumContributions);
}

} // namespace Pellory

/*
 * Turns each competition request into a named parameter dictionary and hands it to `Call` with its
 * endpoint path. Nothing is returned directly: the result arrives through the success or failure
 * callback. The `retry` flag of the caller goes into the `OverSocket` options.
 */
#include "game/events/model/competitions/competition_api.h"

#include "game/common/records/reward_collecting_packet.h"

namespace Pellory {

void CompetitionAPI::GetLeaderboard(int64_t competitionInstanceId, int classId, int divisionId, int leaderboardType,
                                    RemoteSuccessCallback<Ref<LeaderboardResponse>> success,
                                    RemoteFailureCallback<> failure, bool retry) {
    Call("game/competition/get_leaderboard/",
         {{"competition_instance_id", competitionInstanceId},
          {"class_id", classId},
          {"division_id", divisionId},
          {"leaderboard_type", leaderboardType}},
         success, failure, OverSocket(retry));
}

void CompetitionAPI::CollectRewards(int64_t competitionInstanceId, int participantId, std::optional<int> level,
                                    RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                    RemoteFailureCallback<> failure, bool retry) {
    DictionaryRef parameters{{"competition_instance_id", competitionInstanceId}, {"participant_id", participantId}};
    // The key is left out when no level is given, which asks for all reached levels at once. The
    // test is on the optional and not on its value, so a level of 0 would still be sent as a
    // single level.
    if (level)
        parameters.Set("level", *level);
    Call("game/competition/collect_rewards/", parameters, success, failure, OverSocket(retry));
}

void CompetitionAPI::GetParticipantContributions(int64_t competitionInstanceId, int participantId,
                                                 int contributionScope,
                                                 RemoteSuccessCallback<Ref<ParticipantContributionLeaderboard>> success,
                                                 RemoteFailureCallback<> failure, bool retry) {
    // The participant is identified by the same pair of ids as in `CollectRewards`.
    Call("game/competition/get_participant_contributions/",
         {{"competition_instance_id", competitionInstanceId},
          {"participant_id", participantId},
          {"contribution_scope", contributionScope}},
         success, failure, OverSocket(retry));
}

} // namespace Pellory

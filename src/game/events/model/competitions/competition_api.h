/*
 * Declares the server calls for reading competition leaderboards, reading the contributions behind
 * one participant's score, and collecting rewards. All are static and asynchronous, so callers
 * keep no API object and continue in the callbacks.
 */
#pragma once

#include "game/events/records/competition_leaderboard.h"
#include "net/base_api.h"

namespace Pellory {

// A forward declaration is enough, because the type is only named inside callback parameters here.
// Code that uses the packet's fields must include its record.
struct RewardCollectingPacket;

class CompetitionAPI : public BaseAPI {
public:
    using LeaderboardResponse = ResponsePacket<Ref<CompetitionLeaderboard>>;

    // The leaderboard arrives inside a `ResponsePacket`, so callers have to unwrap it.
    static void GetLeaderboard(int64_t competitionInstanceId, int classId, int divisionId, int leaderboardType,
                               RemoteSuccessCallback<Ref<LeaderboardResponse>> success, RemoteFailureCallback<> failure,
                               bool retry);
    /// Collects the rewards of one reward level. If `level` isn't set, collects the rewards of all levels that have
    /// been reached.
    static void CollectRewards(int64_t competitionInstanceId, int participantId, std::optional<int> level,
                               RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                               RemoteFailureCallback<> failure, bool retry);
    static void GetParticipantContributions(int64_t competitionInstanceId, int participantId, int contributionScope,
                                            RemoteSuccessCallback<Ref<ParticipantContributionLeaderboard>> success,
                                            RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory

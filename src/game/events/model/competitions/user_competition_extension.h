#pragma once

#include "game/events/records/competition_instance.h"
#include "game/events/records/competition_reward.h"

namespace Pellory {

struct Competition;

class UserCompetitionExtension {
public:
    /// Of the star tiers that no group lists.
    static constexpr int DEFAULT_REWARD_GROUP_ID = -1;

    struct CompetitionRewardGroupData {
        /// Null for the default group.
        Ref<CompetitionRewardGroup> rewardGroup;
        std::vector<Ref<CompetitionReward>> rewards;
    };

    /// The player's place on the ladder of rewards. A fixed level is a star tier, which a score reaches.
    struct ParticipantRewardData {
        int maxFixedLevelScore = 0;
        /// Ordered by their first levels. None is empty.
        std::vector<CompetitionRewardGroupData> fixedLevelGroups;
        std::vector<Ref<CompetitionReward>> leaderboardLevels;
        /// By level number. The groups are climbed in order, up to the first level that is out of reach.
        Dictionary<int, Ref<CompetitionReward>> completedFixedLevels;
        Ref<CompetitionReward> highestCompletedFixedLevel;
        std::optional<CompetitionRewardGroupData> highestCompletedFixedLevelGroupData;
        Ref<CompetitionReward> lowestIncompleteFixedLevel;
        std::optional<CompetitionRewardGroupData> lowestIncompleteFixedLevelGroupData;
        bool isAtMaxFixedLevel = false;
    };

    /// These two may be null.
    static Ref<CompetitionInstance> GetCompetitionInstance(const UserCompetition& standing);
    static Ref<Competition> GetCompetition(const UserCompetition& standing);

    static bool CanCollect(const UserCompetition& standing) { return !standing.uncollectedLevels.empty(); }
    /// Whether there is a premium unlock still to buy.
    static bool CanUnlock(const UserCompetition& standing);
    /// One with something to collect comes first.
    static int CompareByCanCollect(const UserCompetition& a, const UserCompetition& b) {
        return CanCollect(b) - CanCollect(a);
    }

    static ParticipantRewardData GetParticipantRewardData(const UserCompetition& standing);
};

} // namespace Pellory

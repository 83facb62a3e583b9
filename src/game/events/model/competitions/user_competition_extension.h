#pragma once

#include "game/events/records/competition_instance.h"
#include "game/events/records/competition_reward.h"

namespace Pellory {

struct Competition;

class UserCompetitionExtension {
public:
    /// The id of the reward group for star tiers that belong to no group in the tables.
    static constexpr int DEFAULT_REWARD_GROUP_ID = -1;

    struct CompetitionRewardGroupData {
        /// The group to which the star tiers in `rewards` belong. Null if they belong to no group in the tables.
        Ref<CompetitionRewardGroup> rewardGroup;
        std::vector<Ref<CompetitionReward>> rewards;
    };

    /// The reward levels of a competition, and which of them the player has reached. "Fixed levels" are star tiers,
    /// which the player reaches with a score. Leaderboard levels are reached with a rank.
    struct ParticipantRewardData {
        int maxFixedLevelScore = 0;
        /// The star tiers, in the groups in which screens show them. The groups are sorted by the score that their
        /// first tier requires. No group is empty.
        std::vector<CompetitionRewardGroupData> fixedLevelGroups;
        std::vector<Ref<CompetitionReward>> leaderboardLevels;
        /// Maps levels to the star tiers that the player has reached, in the order of `fixedLevelGroups`. Leaves out
        /// all tiers after the first one that the player hasn't reached.
        Dictionary<int, Ref<CompetitionReward>> completedFixedLevels;
        Ref<CompetitionReward> highestCompletedFixedLevel;
        std::optional<CompetitionRewardGroupData> highestCompletedFixedLevelGroupData;
        Ref<CompetitionReward> lowestIncompleteFixedLevel;
        std::optional<CompetitionRewardGroupData> lowestIncompleteFixedLevelGroupData;
        bool isAtMaxFixedLevel = false;
    };

    /// Returns the run of the competition to which the player's progress `userCompetition` belongs, or null if the
    /// store lacks it. The next function returns the competition itself, or null if the run or the competition is
    /// missing.
    static Ref<CompetitionInstance> GetCompetitionInstance(const UserCompetition& userCompetition);
    static Ref<Competition> GetCompetition(const UserCompetition& userCompetition);

    static bool CanCollect(const UserCompetition& userCompetition) {
        return !userCompetition.uncollectedLevels.empty();
    }
    /// Whether the competition has a product that unlocks its rewards, and the rewards are still locked for the player.
    static bool CanUnlock(const UserCompetition& userCompetition);
    /// Sorts competitions whose rewards the player can collect before the others.
    static int CompareByCanCollect(const UserCompetition& a, const UserCompetition& b) {
        return CanCollect(b) - CanCollect(a);
    }

    static ParticipantRewardData GetParticipantRewardData(const UserCompetition& userCompetition);
};

} // namespace Pellory

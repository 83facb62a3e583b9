#include "game/events/model/competitions/user_competition_extension.h"

#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/records/competition.h"
#include "game/events/records/competition_properties.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using TierGroup = UserCompetitionExtension::CompetitionRewardGroupData;
using Rewards = std::vector<Ref<CompetitionReward>>;

int CompareRewards(const Ref<CompetitionReward>& a, const Ref<CompetitionReward>& b) {
    return a->CompareTo(*b);
}

Rewards RewardsOfType(const Competition& competition, int playerClassId, CompetitionThresholdType type) {
    Rewards rewards = competition.rewards.Get(playerClassId);
    std::erase_if(rewards,
                  [type](const Ref<CompetitionReward>& reward) { return !reward || reward->thresholdType != type; });
    Sort(rewards, CompareRewards);
    return rewards;
}

/// The server puts each player into a class. Each class has its own star tiers, and they are shown in groups.
std::vector<TierGroup> GroupStarTiers(const Competition& competition, int playerClassId) {
    Dictionary<int, TierGroup> groupsById;
    Dictionary<int, int> groupIdsByLevel;
    if (competition.properties) {
        for (const Ref<CompetitionRewardGroup>& definition : competition.properties->rewardGroups.Get(playerClassId)) {
            groupsById[definition->id].rewardGroup = definition;
            for (const int level : definition->levels)
                groupIdsByLevel.Set(level, definition->id);
        }
    }
    // A star tier is a reward for reaching a score. `level` is its number.
    const auto starTiers = RewardsOfType(competition, playerClassId, CompetitionThresholdType::SCORE_ABSOLUTE);
    for (const Ref<CompetitionReward>& tier : starTiers) {
        const int groupId = groupIdsByLevel.Get(tier->level, UserCompetitionExtension::DEFAULT_REWARD_GROUP_ID);
        groupsById[groupId].rewards.push_back(tier);
    }

    std::vector<TierGroup> nonEmptyGroups = groupsById.Values();
    std::erase_if(nonEmptyGroups, [](const TierGroup& group) { return group.rewards.empty(); });
    Sort(nonEmptyGroups,
         [](const TierGroup& a, const TierGroup& b) { return CompareRewards(a.rewards[0], b.rewards[0]); });
    return nonEmptyGroups;
}

/// Fills in the star tiers up to and including the first one that this score doesn't reach. The groups are sorted by
/// the score that their first tier requires. `ParticipantRewardData` calls star tiers "fixed levels".
void SplitStarTiersAtScore(UserCompetitionExtension::ParticipantRewardData& rewardData, double score) {
    for (const TierGroup& group : rewardData.fixedLevelGroups) {
        for (const Ref<CompetitionReward>& tier : group.rewards) {
            if (tier->thresholdMin > score) {
                rewardData.lowestIncompleteFixedLevel = tier;
                rewardData.lowestIncompleteFixedLevelGroupData = group;
                return;
            }
            rewardData.completedFixedLevels.Set(tier->level, tier);
            rewardData.highestCompletedFixedLevel = tier;
            rewardData.highestCompletedFixedLevelGroupData = group;
        }
    }
}

} // namespace

Ref<CompetitionInstance> UserCompetitionExtension::GetCompetitionInstance(const UserCompetition& userCompetition) {
    return CompetitionStore::Instance().competitionInstances.Get(userCompetition.competitionInstanceId);
}

Ref<Competition> UserCompetitionExtension::GetCompetition(const UserCompetition& userCompetition) {
    const Ref<CompetitionInstance> instance = GetCompetitionInstance(userCompetition);
    return instance ? CompetitionInstanceExtension::GetCompetition(*instance) : nullptr;
}

bool UserCompetitionExtension::CanUnlock(const UserCompetition& userCompetition) {
    const Ref<Competition> competition = GetCompetition(userCompetition);
    return competition && competition->properties && competition->properties->unlockProductId &&
           !userCompetition.globalCollectUnlocked;
}

UserCompetitionExtension::ParticipantRewardData
UserCompetitionExtension::GetParticipantRewardData(const UserCompetition& userCompetition) {
    ParticipantRewardData rewardData;
    const Ref<Competition> competition = GetCompetition(userCompetition);
    const int playerClassId = userCompetition.classId; // Each class of players has its own rewards.
    // "Fixed levels" are the star tiers. Without any rewards for the player, there is no next tier.
    if (!competition || !competition->rewards.Contains(playerClassId)) {
        rewardData.isAtMaxFixedLevel = true;
        return rewardData;
    }
    rewardData.leaderboardLevels = RewardsOfType(*competition, playerClassId, CompetitionThresholdType::RANK);
    rewardData.fixedLevelGroups = GroupStarTiers(*competition, playerClassId);
    for (const TierGroup& group : rewardData.fixedLevelGroups) {
        const Ref<CompetitionReward>& highestTier = group.rewards.back();
        rewardData.maxFixedLevelScore = std::max(rewardData.maxFixedLevelScore, highestTier->thresholdMin);
    }

    const double score = userCompetition.progress ? userCompetition.progress->score : 0;
    rewardData.isAtMaxFixedLevel = score >= rewardData.maxFixedLevelScore;
    SplitStarTiersAtScore(rewardData, score);
    return rewardData;
}

} // namespace Pellory

#include "game/events/model/competitions/user_competition_extension.h"

#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/records/competition.h"
#include "game/events/records/competition_properties.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using GroupData = UserCompetitionExtension::CompetitionRewardGroupData;
using Levels = std::vector<Ref<CompetitionReward>>;

int CompareLevels(const Ref<CompetitionReward>& a, const Ref<CompetitionReward>& b) {
    return a->CompareTo(*b);
}

Levels LevelsOfType(const Competition& competition, int classId, CompetitionThresholdType type) {
    Levels levels = competition.rewards.Get(classId);
    std::erase_if(levels,
                  [type](const Ref<CompetitionReward>& level) { return !level || level->thresholdType != type; });
    Sort(levels, CompareLevels);
    return levels;
}

std::vector<GroupData> GroupStarTiers(const Competition& competition, int classId) {
    Dictionary<int, GroupData> groups;
    Dictionary<int, int> groupIdsByLevel;
    if (competition.properties) {
        for (const Ref<CompetitionRewardGroup>& group : competition.properties->rewardGroups.Get(classId)) {
            groups[group->id].rewardGroup = group;
            for (const int level : group->levels)
                groupIdsByLevel.Set(level, group->id);
        }
    }
    for (const auto& tier : LevelsOfType(competition, classId, CompetitionThresholdType::SCORE_ABSOLUTE))
        groups[groupIdsByLevel.Get(tier->level, UserCompetitionExtension::DEFAULT_REWARD_GROUP_ID)].rewards.push_back(
            tier);

    std::vector<GroupData> ordered = groups.Values();
    std::erase_if(ordered, [](const GroupData& group) { return group.rewards.empty(); });
    Sort(ordered, [](const GroupData& a, const GroupData& b) { return CompareLevels(a.rewards[0], b.rewards[0]); });
    return ordered;
}

void Climb(UserCompetitionExtension::ParticipantRewardData& ladder, double score) {
    for (const GroupData& group : ladder.fixedLevelGroups) {
        for (const Ref<CompetitionReward>& tier : group.rewards) {
            if (tier->thresholdMin > score) {
                ladder.lowestIncompleteFixedLevel = tier;
                ladder.lowestIncompleteFixedLevelGroupData = group;
                return;
            }
            ladder.completedFixedLevels.Set(tier->level, tier);
            ladder.highestCompletedFixedLevel = tier;
            ladder.highestCompletedFixedLevelGroupData = group;
        }
    }
}

} // namespace

Ref<CompetitionInstance> UserCompetitionExtension::GetCompetitionInstance(const UserCompetition& standing) {
    return CompetitionStore::Instance().competitionInstances.Get(standing.competitionInstanceId);
}

Ref<Competition> UserCompetitionExtension::GetCompetition(const UserCompetition& standing) {
    const Ref<CompetitionInstance> instance = GetCompetitionInstance(standing);
    return instance ? CompetitionInstanceExtension::GetCompetition(*instance) : nullptr;
}

bool UserCompetitionExtension::CanUnlock(const UserCompetition& standing) {
    const Ref<Competition> competition = GetCompetition(standing);
    return competition && competition->properties && competition->properties->unlockProductId &&
           !standing.globalCollectUnlocked;
}

UserCompetitionExtension::ParticipantRewardData
UserCompetitionExtension::GetParticipantRewardData(const UserCompetition& standing) {
    ParticipantRewardData ladder;
    const Ref<Competition> competition = GetCompetition(standing);
    if (!competition || !competition->rewards.Contains(standing.classId)) {
        ladder.isAtMaxFixedLevel = true;
        return ladder;
    }
    ladder.leaderboardLevels = LevelsOfType(*competition, standing.classId, CompetitionThresholdType::RANK);
    ladder.fixedLevelGroups = GroupStarTiers(*competition, standing.classId);
    for (const GroupData& group : ladder.fixedLevelGroups)
        ladder.maxFixedLevelScore = std::max(ladder.maxFixedLevelScore, group.rewards.back()->thresholdMin);

    const double score = standing.progress ? standing.progress->score : 0;
    ladder.isAtMaxFixedLevel = score >= ladder.maxFixedLevelScore;
    Climb(ladder, score);
    return ladder;
}

} // namespace Pellory

#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Reward;

NAMED_ENUM(CompetitionThresholdType, SCORE_ABSOLUTE = 1, RANK = 2);
NAMED_ENUM(CompetitionCollectableMode, NOT_USER_COLLECTABLE, USER_COLLECTABLE_POST_EVENT, USER_COLLECTABLE_ANYTIME);

/// The texts and the icon of a reward level. If one of them is empty, the screens use a default or show none.
struct CompetitionRewardProperties : SharedRecord {
    std::string title;
    std::string subtitle;
    std::string icon;

    static void Describe(Fields<CompetitionRewardProperties>& fields);
};

/// One reward level of a competition. It is reached either with a score (a star tier), or with a rank on the
/// leaderboard.
struct CompetitionReward : SharedRecord {
    using ThresholdType = CompetitionThresholdType;
    using CollectableMode = CompetitionCollectableMode;

    int classId = 0;
    int level = 0;
    ThresholdType thresholdType{};
    /// For a star tier, the score that it requires. For a reward level that depends on the rank, the best rank that
    /// gets the rewards.
    int thresholdMin = 0;
    /// The worst rank that gets the rewards. If it is empty, only the rank `thresholdMin` gets them.
    std::optional<int> thresholdMax;
    CollectableMode collectableMode{};
    Ref<CompetitionRewardProperties> properties;
    std::vector<Ref<Reward>> rewards;

    /// Compares by `thresholdMin`. If two star tiers have the same `thresholdMin`, the one with the higher
    /// `thresholdMax` comes first.
    int CompareTo(const CompetitionReward& other) const;

    static void Describe(Fields<CompetitionReward>& fields);
};

/// Several star tiers that are shown together. A star tier is a reward level that is reached with a score.
struct CompetitionRewardGroup : SharedRecord {
    int id = 0;
    std::string name;
    std::string description;
    std::string bannerAsset;
    std::string progressBarAsset;
    std::vector<int> levels;

    static void Describe(Fields<CompetitionRewardGroup>& fields);
};

} // namespace Pellory

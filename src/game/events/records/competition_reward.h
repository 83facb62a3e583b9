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

/// Where one of these is empty, the screens make their own.
struct CompetitionRewardProperties : SharedRecord {
    std::string title;
    std::string subtitle;
    std::string icon;

    static void Describe(Fields<CompetitionRewardProperties>& fields);
};

/// One reward level: a star tier that a score reaches, or a band of leaderboard ranks.
struct CompetitionReward : SharedRecord {
    using ThresholdType = CompetitionThresholdType;
    using CollectableMode = CompetitionCollectableMode;

    int classId = 0;
    int level = 0;
    ThresholdType thresholdType{};
    /// The score to reach, or the band's best rank.
    int thresholdMin = 0;
    /// The band's worst rank; none for a single rank.
    std::optional<int> thresholdMax;
    CollectableMode collectableMode{};
    Ref<CompetitionRewardProperties> properties;
    std::vector<Ref<Reward>> rewards;

    /// By rising minimum; score levels with the same one, by falling maximum.
    int CompareTo(const CompetitionReward& other) const;

    static void Describe(Fields<CompetitionReward>& fields);
};

/// Star tiers that are shown together.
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

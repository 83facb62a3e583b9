#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

struct CompetitionRewardGroup;

NAMED_ENUM(CompetitionLeaderboardKind, TOP);
NAMED_ENUM(ContributionScope, USER);

struct CompetitionLeaderboardType : SharedRecord {
    using Type = CompetitionLeaderboardKind;

    Type type = Type::TOP;
    std::string name;

    static void Describe(Fields<CompetitionLeaderboardType>& fields);
};

struct ContributionTypeInfo : SharedRecord {
    ContributionScope scope = ContributionScope::USER;
    std::string name;

    static void Describe(Fields<ContributionTypeInfo>& fields);
};

/// One way to earn points.
struct CompetitionAction : SharedRecord {
    /// None for every class.
    std::optional<int> classId;
    std::optional<int> actionGroupId;
    int sortRank = 0;
    /// The game event that is counted.
    int actionHookType = 0;
    std::string description;
    /// The multiplier of the base points: an integer, as text.
    std::string points;
    /// Where the player submits a score, the name of an attribute group.
    Value actionTargetId;

    /// By sort rank, then by points and description as texts.
    int CompareTo(const CompetitionAction& other) const;

    static void Describe(Fields<CompetitionAction>& fields);
};

/// Ways to earn points that are shown together.
struct CompetitionActionGroupSet : SharedRecord {
    std::string title;
    std::string icon;
    std::vector<std::optional<int>> actionGroupIds;

    static void Describe(Fields<CompetitionActionGroupSet>& fields);
};

/// A competition's rules and looks. An empty image or text means the screen's default.
struct CompetitionProperties : SharedRecord {
    struct ParticipantType {
        static constexpr const char* USER = "user";
        static constexpr const char* GROUP = "group";
        static constexpr const char* WORLD = "world";
    };

    struct UIType {
        /// The player submits the score.
        static constexpr const char* LAND_EQUIPMENT = "land_equipment";
    };

    /// Who competes: a `ParticipantType`.
    std::string participantFn;
    std::vector<Ref<CompetitionLeaderboardType>> leaderboards;
    std::vector<Ref<ContributionTypeInfo>> contributions;
    std::vector<Ref<CompetitionAction>> actionsDescription;
    /// By class id.
    Dictionary<int, std::vector<Ref<CompetitionRewardGroup>>> rewardGroups;
    std::string unlockBackgroundAsset;
    std::string unlockIconAsset;
    /// The store product that unlocks the rewards.
    std::optional<std::string> unlockProductId;
    /// Higher is shown first.
    std::optional<int> sortRank;
    std::string listImage;
    std::string detailImage;
    std::string npcImage;
    std::string borderImage;
    std::string borderText;
    std::vector<Ref<CompetitionActionGroupSet>> actionsDescriptionSets;
    std::string uiType;
    /// The attribute groups whose values make up a submitted score.
    std::vector<std::string> snapshotAttributeGroups;

    static void Describe(Fields<CompetitionProperties>& fields);
};

} // namespace Pellory

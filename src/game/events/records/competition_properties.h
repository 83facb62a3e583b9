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

/// One way to earn points in a competition.
struct CompetitionAction : SharedRecord {
    /// Only players of this class earn points with the action. If it is empty, all players do. The server assigns a
    /// class to each player; see `UserCompetition::classId`.
    std::optional<int> classId;
    std::optional<int> actionGroupId;
    int sortRank = 0;
    /// The server's number for the kind of action in the game, such as starting research. It is the key in
    /// `Competition::scoreViews`.
    int actionHookType = 0;
    std::string description;
    /// The factor by which the base points in `CompetitionScoreType::points` are multiplied: a whole number, as text.
    std::string points;
    /// The name of an attribute group, such as "status". Only used in competitions in which the player submits a score.
    /// The value of the attribute group, multiplied by the points of this action, is a part of the score.
    Value actionTargetId;

    /// Compares by sort rank, then by points, then by description. Points and descriptions are compared as texts.
    int CompareTo(const CompetitionAction& other) const;

    static void Describe(Fields<CompetitionAction>& fields);
};

/// A group of ways to earn points, which the screens show together.
struct CompetitionActionGroupSet : SharedRecord {
    std::string title;
    std::string icon;
    std::vector<std::optional<int>> actionGroupIds;

    static void Describe(Fields<CompetitionActionGroupSet>& fields);
};

/// The rules and the appearance of a competition. If an image or a text is empty, the screens use a default or show
/// none.
struct CompetitionProperties : SharedRecord {
    struct ParticipantType {
        static constexpr const char* USER = "user";
        static constexpr const char* GROUP = "group";
        static constexpr const char* WORLD = "world";
    };

    struct UIType {
        /// In a competition of this type, the player submits a score, which is computed from the attributes of their
        /// home. In all other competitions, actions such as starting research earn points.
        static constexpr const char* LAND_EQUIPMENT = "land_equipment";
    };

    /// Says who competes. The value is one of the constants in `ParticipantType`.
    std::string participantFn;
    std::vector<Ref<CompetitionLeaderboardType>> leaderboards;
    std::vector<Ref<ContributionTypeInfo>> contributions;
    std::vector<Ref<CompetitionAction>> actionsDescription;
    /// Maps each class of players to its groups of star tiers. The server assigns a class to each player; see
    /// `UserCompetition::classId`.
    Dictionary<int, std::vector<Ref<CompetitionRewardGroup>>> rewardGroups;
    std::string unlockBackgroundAsset;
    std::string unlockIconAsset;
    /// The product in the shop that unlocks the rewards.
    std::optional<std::string> unlockProductId;
    /// Among the running competitions, those with a higher value come first in the list. The same applies to upcoming
    /// and to ended ones.
    std::optional<int> sortRank;
    std::string listImage;
    std::string detailImage;
    std::string npcImage;
    std::string borderImage;
    std::string borderText;
    std::vector<Ref<CompetitionActionGroupSet>> actionsDescriptionSets;
    std::string uiType;
    /// For competitions in which the player submits a score: the names of the attribute groups from whose values the
    /// score is computed.
    std::vector<std::string> snapshotAttributeGroups;

    static void Describe(Fields<CompetitionProperties>& fields);
};

} // namespace Pellory

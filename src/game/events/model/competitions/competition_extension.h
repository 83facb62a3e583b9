#pragma once

#include "game/events/records/competition.h"
#include "game/events/records/competition_properties.h"

namespace Pellory {

struct CompetitionLeaderboardParticipant;
struct ParticipantContributionLeaderboardItem;
struct User;

class CompetitionExtension {
public:
    enum class ParticipantType { USER, GROUP, WORLD };

    static constexpr const char* PARTICIPANT_FN_USER = CompetitionProperties::ParticipantType::USER;
    static constexpr const char* PARTICIPANT_FN_GROUP = CompetitionProperties::ParticipantType::GROUP;
    static constexpr const char* PARTICIPANT_FN_WORLD = CompetitionProperties::ParticipantType::WORLD;

    static ParticipantType GetParticipantType(const Competition& competition);
    static bool HasLeaderboards(const Ref<Competition>& competition);
};

class CompetitionPropertiesExtension {
public:
    static bool IsParticipantTypeGroup(const CompetitionProperties& properties);
    static bool CanSubmitScore(const CompetitionProperties& properties);
};

class CompetitionActionExtension {
public:
    /// Returns how many points the action earns: the base points of its type, multiplied by the action's own factor. If
    /// one of the two is missing or can't be parsed, it counts as 1 and an error is logged.
    static int GetPoints(const CompetitionAction& action, const Competition& competition);
};

class CompetitionLeaderboardParticipantExtension {
public:
    static Ref<User> ToUser(const CompetitionLeaderboardParticipant& participant);
};

class ParticipantContributionLeaderboardItemExtension {
public:
    static Ref<User> ToUser(const ParticipantContributionLeaderboardItem& item);
};

} // namespace Pellory

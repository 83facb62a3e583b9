#include "game/events/model/competitions/competition_extension.h"

#include "foundation/logging/logging.h"
#include "game/core/records/user.h"
#include "game/events/records/competition_leaderboard.h"
#include "runtime/numeric.h"
#include "runtime/text.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Parses a whole number in the various forms in which designers write it, such as " +1,000 ", "2.00", or "5-" for -5.
std::optional<int> ParseMultiplier(std::string_view text) {
    std::string number(Trim(text));
    // Moves a sign at the end to the front.
    if (number.ends_with('-') || number.ends_with('+'))
        std::ranges::rotate(number, number.end() - 1);
    if (const size_t point = number.find('.'); point != std::string::npos) {
        const bool isWholeNumber = number.find_first_not_of('0', point + 1) == std::string::npos;
        if (!isWholeNumber)
            return std::nullopt;
        number.resize(point);
    }
    std::erase(number, ',');
    return TryParse<int>(number);
}

/// The type of a player's avatar if the server hasn't sent one.
constexpr int defaultAvatarType = 1;

template <class LeaderboardEntry>
Ref<User> CreateUser(int userId, const std::string& username, const LeaderboardEntry& entry) {
    const Ref<User> user = New<User>();
    user->userId = userId;
    user->username = username;
    user->groupId = entry.groupId;
    user->groupTag = entry.groupTag;
    user->avatarId = entry.avatarId.value_or(0);
    user->avatarType = entry.avatarType.value_or(defaultAvatarType);
    return user;
}

} // namespace

CompetitionExtension::ParticipantType CompetitionExtension::GetParticipantType(const Competition& competition) {
    const std::string participant = competition.properties ? competition.properties->participantFn : "";
    if (participant == PARTICIPANT_FN_WORLD)
        return ParticipantType::WORLD;
    return participant == PARTICIPANT_FN_GROUP ? ParticipantType::GROUP : ParticipantType::USER;
}

bool CompetitionExtension::HasLeaderboards(const Ref<Competition>& competition) {
    return competition && competition->properties && !competition->properties->leaderboards.empty();
}

bool CompetitionPropertiesExtension::IsParticipantTypeGroup(const CompetitionProperties& properties) {
    return properties.participantFn == CompetitionProperties::ParticipantType::GROUP;
}

bool CompetitionPropertiesExtension::CanSubmitScore(const CompetitionProperties& properties) {
    return properties.uiType == CompetitionProperties::UIType::LAND_EQUIPMENT;
}

int CompetitionActionExtension::GetPoints(const CompetitionAction& action, const Competition& competition) {
    // `actionHookType` is the server's number for what the player does, and `scoreViews` has the base points for it.
    // `action.points` is the factor by which they are multiplied, as text.
    const Ref<CompetitionScoreType> scoreType = competition.scoreViews.Get(action.actionHookType);
    if (!scoreType) {
        Logging::LogError("Could not find competition score type for action hook type {0} for competition {1}",
                          action.actionHookType, competition.id);
    }
    const std::optional<int> multiplier = ParseMultiplier(action.points);
    if (!multiplier) {
        Logging::LogError("Could not parse action hook multiplier for action hook type {0} for competition {1}",
                          action.actionHookType, competition.id);
    }
    // An overflow can only come from wrong tables, and must not be undefined behaviour.
    return WrappingMultiply(scoreType ? scoreType->points : 1, multiplier.value_or(1));
}

Ref<User> CompetitionLeaderboardParticipantExtension::ToUser(const CompetitionLeaderboardParticipant& participant) {
    return CreateUser(participant.participantId, participant.participantName, participant);
}

Ref<User> ParticipantContributionLeaderboardItemExtension::ToUser(const ParticipantContributionLeaderboardItem& item) {
    return CreateUser(item.contributionId, item.name, item);
}

} // namespace Pellory

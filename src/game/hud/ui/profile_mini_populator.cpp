/*
 * Builds the argument lists with which a player's profile opens. Position carries the meaning:
 * first the user id, then the user record or null, then a dictionary of prefilled widget values or
 * null, and last a boxed coordinate.
 */
#include "game/hud/ui/profile_mini_populator.h"

#include "game/chat/model/announcement_extension.h"
#include "game/chat/records/chat_message.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/realm/records/march.h"

namespace Pellory {
namespace {

// Both avatar entries are built from the same id, so the two pictures can't show different
// avatars.
ValueDictionary Prefill(const std::string& username, const std::optional<std::string>& groupTag, int avatarId) {
    return {{"username_text", username},
            {"group_name_text", ""},
            {"group_tag_text", groupTag},
            {"avatar", AvatarWidgetPopulator::PopulateWidgetData(avatarId)},
            {"avatar_half_body", HalfBodyAvatarWidgetPopulator::PopulateWidgetData(avatarId)}};
}

} // namespace

ValueList ProfileMiniPopulator::BuildArgs(const Ref<User>& user, RealmCoordinate coordinate) {
    return {user->userId, user, nullptr, Value::Box(coordinate)};
}

ValueList ProfileMiniPopulator::BuildArgs(const March& march) {
    // A march without avatar info gets the id of a default `AvatarInfo`.
    const int avatarId = march.InitiatorAvatarInfo().value_or(AvatarInfo()).avatarId;
    return {march.ownerUserId, nullptr, Prefill(march.ownerUsername, march.ownerGroupName, avatarId)};
}

ValueList ProfileMiniPopulator::BuildArgs(const ChatMessage& message) {
    const bool isAnnouncement = ChatMessageExtension::IsAnnouncement(message);
    // The name and the user id below must be chosen by the same test. Otherwise an announcement
    // would pair one player's name with another's id.
    const auto [groupTag, username] = UserExtension::SplitTagAndUsername(
        isAnnouncement ? AnnouncementExtension::GetAnnouncementUsername(message) : message.username);
    const int avatarId = ChatMessageExtension::GetUserAvatarId(message, /*useCache=*/true).value_or(0);
    return {isAnnouncement ? AnnouncementExtension::GetAnnouncementUserId(message) : message.userId, nullptr,
            Prefill(username, groupTag, avatarId)};
}

} // namespace Pellory

/*
 * Sorts the announcements in chat messages into categories, and works out which player each one is
 * about. `FindSubject` makes that choice from the type of the message's object data, and the
 * getters for id, name and avatar each return one field of its result. They therefore describe the
 * same player, except that the avatar id may come from a cache instead of the message.
 */
#include "game/chat/model/announcement_extension.h"

#include "game/chat/model/chat_store_utils.h"
#include "game/chat/records/announcement.h"
#include "game/chat/records/chat_message.h"

namespace Pellory {
namespace {

struct AnnouncementSubject {
    std::optional<int> userId;
    std::string username;
    std::optional<int> avatarType;
    std::optional<int> avatarId;
};

AnnouncementSubject FindSubject(const ChatMessage& message) {
    if (const Ref<MemberAnnouncement> member = message.ObjectData().As<MemberAnnouncement>())
        return {member->userId, member->username, member->avatarType, member->avatarId};
    const Ref<RallyAnnouncement> rally = message.ObjectData().As<RallyAnnouncement>();
    // The other announcements aren't about a player, so they have no profile to open.
    if (!rally)
        return {std::nullopt, message.username, message.userAvatarType, std::nullopt};
    // The subject is the player on the crew's own side. If the initiator has id 7 and the target
    // id 12, a `TARGET` message yields 12, and any other message type yields 7.
    const bool isOwnCrewAttacked = rally->messageType == RallyAnnouncement::MessageType::TARGET;
    if (isOwnCrewAttacked)
        return {rally->targetId, rally->targetName, rally->targetAvatarType, rally->targetAvatarId};
    return {rally->initiatorId, rally->initiatorName, rally->initiatorAvatarType, rally->initiatorAvatarId};
}

} // namespace

// The object type alone doesn't decide the category: a wonder or titan announcement gets a
// different one in each channel. Messages without a listed type, such as ordinary chat, yield
// null.
std::optional<AnnouncementCategory> AnnouncementExtension::GetAnnouncementCategory(const ChatMessage& message,
                                                                                   bool global) {
    // The names are irregular: `WONDER` is a global category, but `TITAN` isn't.
    switch (message.ObjectType()) {
    case ChatObjectType::RAID_ANNOUNCEMENT: return Category::RAID;
    case ChatObjectType::RALLY_ANNOUNCEMENT: return Category::RALLY;
    case ChatObjectType::WONDER_ANNOUNCEMENT: return global ? Category::WONDER : Category::WONDER_GROUP;
    case ChatObjectType::TITAN_ANNOUNCEMENT: return global ? Category::TITAN_GLOBAL : Category::TITAN;
    case ChatObjectType::GROUP_MEMBER_CHANGE: return Category::GROUP_MEMBER_CHANGE;
    case ChatObjectType::GROUP_TOPIC_ANNOUNCEMENT: return Category::GROUP_TOPIC;
    default: return std::nullopt;
    }
}

// Call this only for messages with object data, because the data is dereferenced directly.
std::string AnnouncementExtension::GetAnnouncementMessage(const ChatMessage& message) {
    return message.ObjectData()->message;
}

bool AnnouncementExtension::AnnouncementAvatarIsUserAvatar(const ChatMessage& message) {
    return message.ObjectData().Is<MemberAnnouncement>();
}

std::optional<int> AnnouncementExtension::GetAnnouncementUserId(const ChatMessage& message) {
    return FindSubject(message).userId;
}

std::string AnnouncementExtension::GetAnnouncementUsername(const ChatMessage& message) {
    return FindSubject(message).username;
}

std::optional<int> AnnouncementExtension::GetAnnouncementAvatarType(const ChatMessage& message) {
    return FindSubject(message).avatarType;
}

std::optional<int> AnnouncementExtension::GetAnnouncementAvatarId(const ChatMessage& message, bool useCache) {
    const AnnouncementSubject subject = FindSubject(message);
    // The crew member may have changed their avatar since the announcement.
    if (useCache && AnnouncementAvatarIsUserAvatar(message)) {
        if (const std::optional<int> cached = ChatStoreUtils::GetCachedUserAvatarId(subject.userId))
            return cached;
    }
    return subject.avatarId;
}

} // namespace Pellory

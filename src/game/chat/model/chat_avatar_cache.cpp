#include "game/chat/model/chat_avatar_cache.h"

#include "game/chat/model/announcement_extension.h"
#include "game/chat/records/chat_message.h"
#include "game/core/stores/user_store.h"

namespace Pellory {

std::optional<int> ChatAvatarCache::GetAvatarId(int userId) const {
    const ChatAvatarInfo* known = avatars.Find(userId);
    return known ? std::optional(known->userAvatarId) : std::nullopt;
}

void ChatAvatarCache::UpdateUserAvatarMapping(const ChatMessage& message) {
    if (!ChatMessageExtension::IsAnnouncement(message)) {
        Record(message.userId, message.userAvatarType, message.userAvatarId, message.timestamp);
    } else if (AnnouncementExtension::AnnouncementAvatarIsUserAvatar(message)) {
        Record(AnnouncementExtension::GetAnnouncementUserId(message),
               AnnouncementExtension::GetAnnouncementAvatarType(message),
               AnnouncementExtension::GetAnnouncementAvatarId(message, false), message.timestamp);
    }
}

void ChatAvatarCache::DecrementUserAvatarReferenceCount(std::optional<int> userId) {
    ChatAvatarInfo* known = userId ? avatars.Find(*userId) : nullptr;
    if (known && --known->count == 0)
        avatars.Remove(*userId);
}

void ChatAvatarCache::Record(std::optional<int> userId, std::optional<int> avatarType, std::optional<int> avatarId,
                             int64_t timestamp) {
    if (!userId || !avatarType || !avatarId || userId == UserStore::Instance().UserId())
        return;
    ChatAvatarInfo& known = avatars[*userId];
    const bool differs = known.userAvatarId != avatarId || known.userAvatarType != avatarType;
    if (known.count == 0 || (differs && timestamp > known.lastChangedTimestamp))
        known = {*avatarId, *avatarType, timestamp, known.count};
    ++known.count;
}

} // namespace Pellory

/*
 * Keeps one entry for each other player, with their latest known avatar and a count of their
 * messages. New messages raise the count and removed ones lower it, and at 0 the entry is dropped.
 */
#include "game/chat/model/chat_avatar_cache.h"

#include "game/chat/model/announcement_extension.h"
#include "game/chat/records/chat_message.h"
#include "game/core/stores/user_store.h"

namespace Pellory {

std::optional<int> ChatAvatarCache::GetAvatarId(int userId) const {
    const ChatAvatarInfo* info = avatars.Find(userId);
    return info ? std::optional(info->userAvatarId) : std::nullopt;
}

// An ordinary message counts for its sender, and a member announcement for the member it is about.
// Other announcements, such as rallies, aren't counted.
void ChatAvatarCache::UpdateUserAvatarMapping(const ChatMessage& message) {
    if (!ChatMessageExtension::IsAnnouncement(message)) {
        RecordAvatar(message.userId, message.userAvatarType, message.userAvatarId, message.timestamp);
    } else if (AnnouncementExtension::AnnouncementAvatarIsUserAvatar(message)) {
        RecordAvatar(AnnouncementExtension::GetAnnouncementUserId(message),
                     AnnouncementExtension::GetAnnouncementAvatarType(message),
                     AnnouncementExtension::GetAnnouncementAvatarId(message, /*useCache=*/false), message.timestamp);
    }
}

void ChatAvatarCache::DecrementUserAvatarReferenceCount(std::optional<int> userId) {
    ChatAvatarInfo* info = userId ? avatars.Find(*userId) : nullptr;
    // A count of 2 falls to 1 and the entry stays; the next call removes it. Players without an
    // entry are ignored.
    if (info && --info->count == 0)
        avatars.Remove(*userId);
}

void ChatAvatarCache::RecordAvatar(std::optional<int> userId, std::optional<int> avatarType,
                                   std::optional<int> avatarId, int64_t timestamp) {
    // The player's own avatar is in `UserStore`.
    if (!userId || !avatarType || !avatarId || userId == UserStore::Instance().UserId())
        return;
    // Creates an empty entry if there is none. Its count of 0 then marks the player as new.
    ChatAvatarInfo& info = avatars[*userId];
    const bool isNew = info.count == 0;
    const bool isOtherAvatar = info.userAvatarId != avatarId || info.userAvatarType != avatarType;
    // Messages can arrive out of order, so only a later one may replace the avatar. If it last
    // changed at 100, a different avatar from 90 is ignored, and one from 110 is stored. The count
    // is carried over.
    if (isNew || (isOtherAvatar && timestamp > info.lastChangedTimestamp))
        info = {*avatarId, *avatarType, timestamp, info.count};
    // Counts the message. `DecrementUserAvatarReferenceCount` forgets the avatar when this count is 0.
    ++info.count;
}

} // namespace Pellory

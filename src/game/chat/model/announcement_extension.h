#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

struct ChatMessage;

/// The kinds of announcements in the chat. `NONE` isn't a kind: in the settings of the chat, it stands for all
/// announcements together. `ChatStore` has a list for each value, but the one for `NONE` stays empty.
NAMED_ENUM(AnnouncementCategory, NONE, RALLY, WONDER, TITAN, GROUP_TOPIC, RAID, GROUP_MEMBER_CHANGE, WONDER_GROUP, TITAN_GLOBAL);

/// Values derived from a chat message whose text contains an announcement.
class AnnouncementExtension {
public:
    using Category = AnnouncementCategory;

    /// Returns true if announcements of this category belong to the channel of the player's city, and false if they
    /// belong to the crew's channel.
    static bool IsGlobal(Category category) {
        return category == Category::WONDER || category == Category::TITAN_GLOBAL;
    }
    /// Returns the category of the announcement in the message, or null if there is none. `global` must be true if the
    /// message belongs to the city's channel, and false if it belongs to the crew's.
    static std::optional<Category> GetAnnouncementCategory(const ChatMessage& message, bool global);

    static std::string GetAnnouncementMessage(const ChatMessage& message);

    /// Whether the announcement is about a crew member. If so, the member's latest known avatar can replace the one in
    /// the announcement.
    static bool AnnouncementAvatarIsUserAvatar(const ChatMessage& message);

    /// This and the next three functions describe whom the announcement is about: a crew member, or one side of a
    /// rally. For other announcements, the name and the avatar type are the sender's, and both ids are null.
    static std::optional<int> GetAnnouncementUserId(const ChatMessage& message);
    static std::string GetAnnouncementUsername(const ChatMessage& message);
    static std::optional<int> GetAnnouncementAvatarType(const ChatMessage& message);
    static std::optional<int> GetAnnouncementAvatarId(const ChatMessage& message, bool useCache);
};

} // namespace Pellory

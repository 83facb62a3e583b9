#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

struct ChatMessage;

/// How announcements are grouped, for keeping and for showing.
NAMED_ENUM(AnnouncementCategory, NONE, RALLY, WONDER, TITAN, GROUP_TOPIC, RAID, GROUP_MEMBER_CHANGE, WONDER_GROUP, TITAN_GLOBAL);

/// What follows from a message that carries an announcement.
class AnnouncementExtension {
public:
    using Category = AnnouncementCategory;

    /// Whether it comes with the world channel rather than with the group's.
    static bool IsGlobal(Category category) {
        return category == Category::WONDER || category == Category::TITAN_GLOBAL;
    }
    /// Nothing for a message that is no announcement.
    static std::optional<Category> GetAnnouncementCategory(const ChatMessage& message, bool global);

    static std::string GetAnnouncementMessage(const ChatMessage& message);

    /// Whether it shows a player's avatar, which a newer one may replace.
    static bool AnnouncementAvatarIsUserAvatar(const ChatMessage& message);

    /// Of whom it concerns: a member, or one side of a rally.
    static std::optional<int> GetAnnouncementUserId(const ChatMessage& message);
    static std::string GetAnnouncementUsername(const ChatMessage& message);
    static std::optional<int> GetAnnouncementAvatarType(const ChatMessage& message);
    static std::optional<int> GetAnnouncementAvatarId(const ChatMessage& message, bool useCache);
};

} // namespace Pellory

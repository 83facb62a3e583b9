#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

struct Announcement;

NAMED_ENUM(ChatObjectType, NONE, GROUP_MEMBER_CHANGE, SCOUT_RESULT, COMBAT, REMOVED, CLAN_CHEST, RALLY_ANNOUNCEMENT, WONDER_ANNOUNCEMENT, TITAN_ANNOUNCEMENT, SHIELD_ANNOUNCEMENT, GROUP_TOPIC_ANNOUNCEMENT, RAID_ANNOUNCEMENT);

/// What a text of the form "view://RaidAnnouncement#{...}" carries.
struct ChatObject {
    ChatObjectType type = ChatObjectType::NONE;
    Ref<Announcement> data;
};

/// A message of any channel.
struct ChatMessage : Object {
    int id = 0;
    /// Nothing when no player sent it.
    std::optional<int> userId;
    /// It may begin with the sender's group tag.
    std::string username;
    std::optional<int> usernameRgb;
    std::string message;
    int64_t timestamp = 0;
    std::optional<bool> active;
    std::optional<int> userAvatarId;
    std::optional<int> userAvatarType;
    std::optional<int> userWorldId;

    ChatObjectType ObjectType() const { return Parsed().type; }
    const Ref<Announcement>& ObjectData() const { return Parsed().data; }
    /// The rich text to show. An announcement keeps its tags; a player's message does not.
    const std::string& ConvertedMessage() const;

    /// The older first; then by object type, then by id.
    int CompareTo(const ChatMessage& other) const;

    static void Describe(Fields<ChatMessage>& fields);

private:
    const ChatObject& Parsed() const;

    mutable std::optional<ChatObject> object;
    mutable std::optional<std::string> convertedMessage;
};

/// A message of the world or the cross-world channel.
struct GlobalMessage : ChatMessage {
    int type = 0;
    int region = 0;

    static void Describe(Fields<GlobalMessage>& fields);
};

struct GroupChat : ChatMessage {
    std::optional<int64_t> userClanChestId;

    static void Describe(Fields<GroupChat>& fields);
};

struct GroupTopic : Object {
    int id = 0;
    std::string topic;

    static void Describe(Fields<GroupTopic>& fields);
};

class ChatMessageExtension {
public:
    static constexpr std::string_view OBJECT_TYPE_MESSAGE_PREFIX = "view://";
    static constexpr char OBJECT_TYPE_MESSAGE_SUFFIX = '#';
    static constexpr int CROSS_GLOBAL_CHAT_REGION_ID = -2;

    /// `NONE` for prose, and for an object that cannot be read.
    static ChatObject ParseObject(const ChatMessage& message);
    static bool IsAnnouncement(const ChatMessage& message) { return message.ObjectData() != nullptr; }

    /// Without its tags.
    static std::string GetMessageSafe(const ChatMessage& message);
    static bool IsRemoved(const ChatMessage& message) { return message.active == false; }
    static bool IsCrossGlobalChat(const ChatMessage& message);
    static std::optional<int> GetUserRegion(const ChatMessage& message) { return message.userWorldId; }

    static std::optional<int> GetUserAvatarType(const ChatMessage& message) { return message.userAvatarType; }
    /// The sender's latest avatar, as far as the chat knows.
    static std::optional<int> GetUserAvatarId(const ChatMessage& message);
    /// For an announcement, the avatar of whom it concerns.
    static std::optional<int> GetUserAvatarId(const ChatMessage& message, bool useCache);
};

} // namespace Pellory

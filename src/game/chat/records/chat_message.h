#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

struct Announcement;

NAMED_ENUM(ChatObjectType, NONE, GROUP_MEMBER_CHANGE, SCOUT_RESULT, COMBAT, REMOVED, CLAN_CHEST, RALLY_ANNOUNCEMENT, WONDER_ANNOUNCEMENT, TITAN_ANNOUNCEMENT, SHIELD_ANNOUNCEMENT, GROUP_TOPIC_ANNOUNCEMENT, RAID_ANNOUNCEMENT);

/// The announcement in a message whose text has the form "view://RaidAnnouncement#{...}".
struct ChatObject {
    ChatObjectType type = ChatObjectType::NONE;
    Ref<Announcement> data;
};

/// A message in any of the chat channels.
struct ChatMessage : Object {
    int id = 0;
    /// Null if the message is not from a player.
    std::optional<int> userId;
    /// The sender's name. It may begin with the tag of their crew.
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
    /// The message as rich text. Markup tags take effect in an announcement, but not in a player's message.
    const std::string& ConvertedMessage() const;

    /// Compares by time, then by object type, then by id. Older messages come first.
    int CompareTo(const ChatMessage& other) const;

    static void Describe(Fields<ChatMessage>& fields);

private:
    const ChatObject& Parsed() const;

    mutable std::optional<ChatObject> object;
    mutable std::optional<std::string> convertedMessage;
};

/// A message in the channel of the player's city, or in the channel of all cities.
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

    /// Returns the announcement in the message's text. Its type is `NONE` if there is none, or if it can't be read.
    static ChatObject ParseObject(const ChatMessage& message);
    static bool IsAnnouncement(const ChatMessage& message) { return message.ObjectData() != nullptr; }

    /// Returns the text without its markup tags. A text that has nothing but tags keeps them.
    static std::string GetMessageSafe(const ChatMessage& message);
    static bool IsRemoved(const ChatMessage& message) { return message.active == false; }
    static bool IsCrossGlobalChat(const ChatMessage& message);
    static std::optional<int> GetUserRegion(const ChatMessage& message) { return message.userWorldId; }

    static std::optional<int> GetUserAvatarType(const ChatMessage& message) { return message.userAvatarType; }
    /// Returns the sender's latest avatar that the chat knows, or else the one in the message.
    static std::optional<int> GetUserAvatarId(const ChatMessage& message);
    /// Returns the avatar of the sender, or of the player whom an announcement is about. `useCache` allows it to return
    /// the latest avatar that the chat knows instead of the one in the message.
    static std::optional<int> GetUserAvatarId(const ChatMessage& message, bool useCache);
};

} // namespace Pellory

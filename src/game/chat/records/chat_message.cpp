/*
 * Turns the raw text of a chat message into what the chat shows and sorts by. `Parsed` runs
 * `ParseObject` on first use and keeps the result, on which `ObjectType`, `ObjectData`,
 * `ConvertedMessage` and `CompareTo` all rely. `ParseObject` picks a reader by the type name in
 * the text, and the reader builds the record from the JSON. Since the results are kept, `message`
 * must have its final value before any of these methods is called.
 */
#include "game/chat/records/chat_message.h"

#include "foundation/logging/logging.h"
#include "game/chat/model/announcement_extension.h"
#include "game/chat/model/chat_store_utils.h"
#include "game/chat/records/announcement.h"
#include "game/core/records/player_text.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "runtime/unicode.h"
#include "ui/text/emoji_utility.h"

#include <tuple>

namespace Pellory {
namespace {

// An unknown type name is as long as its sender makes it, so the log gets only the start.
constexpr int maxLoggedNameLength = 100;

// Type and data are set together or not at all: JSON that yields a null record gives the type
// `NONE` too, so no caller meets an announcement type without data.
template <class AnnouncementRecord, ChatObjectType announcementType>
ChatObject ReadAnnouncement(std::string_view json) {
    try {
        const Ref<AnnouncementRecord> announcement = FromJson<Ref<AnnouncementRecord>>(json);
        return announcement ? ChatObject{announcementType, announcement} : ChatObject();
    } catch (const DataError&) {
        // Malformed data is not logged as an error, because any player can write it into a message.
        return {};
    }
}

// The keys must match the type names in the message text exactly. A new announcement type needs an
// entry here, or its messages are shown as ordinary text.
const Dictionary<std::string, ChatObject (*)(std::string_view)> announcementReaders{
    {"GroupMemberChangeAnnouncement",
     &ReadAnnouncement<GroupMemberChangeAnnouncement, ChatObjectType::GROUP_MEMBER_CHANGE>},
    {"RallyAnnouncement", &ReadAnnouncement<RallyAnnouncement, ChatObjectType::RALLY_ANNOUNCEMENT>},
    {"WonderAnnouncement", &ReadAnnouncement<WonderAnnouncement, ChatObjectType::WONDER_ANNOUNCEMENT>},
    {"TitanAnnouncement", &ReadAnnouncement<TitanAnnouncement, ChatObjectType::TITAN_ANNOUNCEMENT>},
    {"GroupTopicAnnouncement", &ReadAnnouncement<GroupTopicAnnouncement, ChatObjectType::GROUP_TOPIC_ANNOUNCEMENT>},
    {"RaidAnnouncement", &ReadAnnouncement<RaidAnnouncement, ChatObjectType::RAID_ANNOUNCEMENT>},
};

} // namespace

// Only announcements have object data. The tags in their text take effect, but not those in a player's message.
const std::string& ChatMessage::ConvertedMessage() const {
    // Converted once and then kept, because the conversion scans the whole text. For an
    // announcement, the text comes from the record's `message`, not from the raw text with its
    // JSON.
    if (!convertedMessage)
        convertedMessage =
            ObjectData() ? EmojiUtility::ParseForRichText(PlayerText::ReplaceInvalidCharacters(ObjectData()->message))
                         : PlayerText::ToRichText(message);
    return *convertedMessage;
}

int ChatMessage::CompareTo(const ChatMessage& other) const {
    // Building the tuples calls `ObjectType`, so sorting parses each compared message once. With
    // equal timestamps, a plain message with id 9 comes before a rally announcement with id 3,
    // because `NONE` is declared first.
    return Compare(std::tuple(timestamp, ObjectType(), id), std::tuple(other.timestamp, other.ObjectType(), other.id));
}

const ChatObject& ChatMessage::Parsed() const {
    // An empty `object` means "not parsed yet". A message without an announcement stores a
    // `ChatObject` of type `NONE`, so it isn't parsed again either.
    if (!object)
        object = ChatMessageExtension::ParseObject(*this);
    return *object;
}

void ChatMessage::Describe(Fields<ChatMessage>& fields) {
    fields.Add("id", &ChatMessage::id)
        .Add("user_id", &ChatMessage::userId)
        .Add("username", &ChatMessage::username)
        .Add("username_rgb", &ChatMessage::usernameRgb)
        .Add("message", &ChatMessage::message)
        .Add("timestamp", &ChatMessage::timestamp)
        .Add("active", &ChatMessage::active)
        .Add("user_avatar_id", &ChatMessage::userAvatarId)
        .Add("user_avatar_type", &ChatMessage::userAvatarType)
        .Add("user_world_id", &ChatMessage::userWorldId);
}

void GlobalMessage::Describe(Fields<GlobalMessage>& fields) {
    fields.Inherit<ChatMessage>().Add("type", &GlobalMessage::type).Add("region", &GlobalMessage::region);
}

void GroupChat::Describe(Fields<GroupChat>& fields) {
    fields.Inherit<ChatMessage>().Add("user_clan_chest_id", &GroupChat::userClanChestId);
}

void GroupTopic::Describe(Fields<GroupTopic>& fields) {
    fields.Add("id", &GroupTopic::id).Add("topic", &GroupTopic::topic);
}

// The text of an announcement contains its type and a JSON object, as in `view://RallyAnnouncement#{"target_id": 5}`.
ChatObject ChatMessageExtension::ParseObject(const ChatMessage& message) {
    std::string_view text = message.message;
    if (!text.starts_with(OBJECT_TYPE_MESSAGE_PREFIX))
        return {};
    text.remove_prefix(OBJECT_TYPE_MESSAGE_PREFIX.size());
    // Finds the first separator, so a '#' inside the JSON does no harm. In
    // `RallyAnnouncement#{"target_id": 5}` it is at position 17: the name is the 17 characters
    // before it, and the JSON starts at 18.
    const size_t suffixPosition = text.find(OBJECT_TYPE_MESSAGE_SUFFIX);
    if (suffixPosition == text.npos)
        return {};

    const std::string_view typeName = text.substr(0, suffixPosition);
    if (const auto read = announcementReaders.Get(typeName))
        return read(text.substr(suffixPosition + 1));
    Logging::LogError("ChatMessageExtension: Cannot find objectType 'Pellory.Chat.{0}'",
                      Utf16Substring(typeName, 0, maxLoggedNameLength));
    return {};
}

std::string ChatMessageExtension::GetMessageSafe(const ChatMessage& message) {
    return PlayerText::WithoutTags(message.message);
}

bool ChatMessageExtension::IsCrossGlobalChat(const ChatMessage& message) {
    // The cast gives null for messages of other channels, such as `GroupChat`, which have no
    // region.
    const auto* global = dynamic_cast<const GlobalMessage*>(&message);
    return global && global->region == CROSS_GLOBAL_CHAT_REGION_ID;
}

std::optional<int> ChatMessageExtension::GetUserAvatarId(const ChatMessage& message) {
    // The presence of a cached value decides, not its size, so a cached id of 0 still wins over
    // the one in the message.
    const std::optional<int> cached = ChatStoreUtils::GetCachedUserAvatarId(message.userId);
    return cached ? cached : message.userAvatarId;
}

std::optional<int> ChatMessageExtension::GetUserAvatarId(const ChatMessage& message, bool useCache) {
    // This check comes first because the avatar of an announcement belongs to the player it is
    // about, not to a sender.
    if (IsAnnouncement(message))
        return AnnouncementExtension::GetAnnouncementAvatarId(message, useCache);
    return useCache ? GetUserAvatarId(message) : message.userAvatarId;
}

} // namespace Pellory

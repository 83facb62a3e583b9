/*
 * Turns a chat message or an announcement into the values that its cell shows. The caller passes
 * the row, and the methods write into it under fixed keys without removing others. Both kinds
 * share the keys for name, text, time and avatar, while announcements add two flags about rallies.
 */
#include "game/chat/ui/channels/chat_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/chat/records/announcement.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/channels/chat_display_setting.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/realm/ui/realm_link_message_parser.h"

namespace Pellory {
namespace {

// The text is fixed when the row is filled, so it grows stale until the row is filled again.
std::string ShortTimeSince(const ChatMessage& message) {
    return LocalizationUtility::TimestampToTimeSince(message.timestamp, /*shorten=*/true);
}

} // namespace

void ChatWidgetDataFactory::PopulateChatMessage(const DictionaryRef& row, const Ref<ChatMessage>& message,
                                                const RealmLinkMessageParser& links) {
    const int avatarId = ChatMessageExtension::GetUserAvatarId(*message).value_or(0);
    row["username_text"] = message->username;
    // The links are parsed in the converted text, so the conversion to rich text must come first.
    row["message_text"] = links.ParseMessage(/*richText=*/message->ConvertedMessage());
    row["message_time_text"] = ShortTimeSince(*message);
    row["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(avatarId, /*context=*/message);
}

void ChatWidgetDataFactory::PopulateAnnouncement(const DictionaryRef& row, const Ref<ChatMessage>& announcement,
                                                 const ChatDisplaySetting& settings) {
    // For a crew member, the cache may contain a newer avatar than the announcement.
    const int avatarId = AnnouncementExtension::GetAnnouncementAvatarId(*announcement, /*useCache=*/true).value_or(0);
    // Null for an announcement of another kind, which makes both rally flags below false.
    const Ref<RallyAnnouncement> rally = announcement->ObjectData().As<RallyAnnouncement>();
    const bool isOwnCrewAttacked = rally && rally->messageType == RallyAnnouncement::MessageType::TARGET;
    row["username_text"] = AnnouncementExtension::GetAnnouncementUsername(*announcement);
    row["message_text"] = settings.GetAnnouncementMessage(*announcement);
    row["message_time_text"] = ShortTimeSince(*announcement);
    row["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(avatarId, /*context=*/announcement);
    row["is_rally"] = rally != nullptr;
    // True only for a rally of type TARGET. Other rallies have is_rally true and this false.
    row["is_defending"] = isOwnCrewAttacked;
}

} // namespace Pellory

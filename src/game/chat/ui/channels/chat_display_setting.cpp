/*
 * Answers the chat's questions about titles, cells and announcement texts from values that are
 * loaded as data. The Describe methods tie the names in the data to the members, and the getters
 * then look up a channel or a category in the resulting dictionaries. The text of an announcement
 * is either built here from a localized format or taken from the message itself.
 */
#include "game/chat/ui/channels/chat_display_setting.h"

#include "engine/data/type_registry.h"
#include "game/chat/records/announcement.h"
#include "game/chat/records/chat_message.h"
#include "game/core/records/player_text.h"
#include "runtime/fields.h"

namespace Pellory {

const ChatDisplaySetting::ChannelDisplaySetting&
ChatDisplaySetting::GetChannelDisplaySetting(UIChatChannel channel) const {
    return channelDisplaySettings.At(channel);
}

const ChatDisplaySetting::CategoryDisplaySetting&
ChatDisplaySetting::GetCategoryDisplaySetting(std::optional<AnnouncementCategory> category) const {
    // A null category skips the search and takes the same path as one that isn't found. Both end
    // at `NONE`, so the data must have an entry for it.
    const CategoryDisplaySetting* ownSetting = category ? announcementCategoryDisplaySettings.Find(*category) : nullptr;
    return ownSetting ? *ownSetting : announcementCategoryDisplaySettings.At(AnnouncementCategory::NONE);
}

std::string ChatDisplaySetting::GetAnnouncementMessage(const ChatMessage& announcement) const {
    const auto change = announcement.ObjectData().As<GroupMemberChangeAnnouncement>();
    // All other announcements show the server's text, converted to rich text.
    if (!change)
        return announcement.ConvertedMessage();
    // `joined` is tested first, so `kicked` counts only for a member who hasn't joined. With both
    // false, the member left of their own accord.
    const LocalizedString& format = change->joined   ? groupMemberJoinedMessageFormat
                                    : change->kicked ? groupMemberKickedMessageFormat
                                                     : groupMemberLeftMessageFormat;
    // The result is shown as rich text, so the name is escaped to keep tags in it from taking
    // effect.
    return Format(format, PlayerText::Escape(change->username));
}

void ChatDisplaySetting::CategoryDisplaySetting::Describe(Fields<CategoryDisplaySetting>& fields) {
    // The names in quotes are those used in the data and may differ from the members': "cell"
    // fills customItemPrefab. Renaming one means changing the data too.
    fields.Add("tabTitle", &CategoryDisplaySetting::tabTitle)
        .Add("itemTitle", &CategoryDisplaySetting::itemTitle)
        .Add("cell", &CategoryDisplaySetting::customItemPrefab);
}

void ChatDisplaySetting::ChannelDisplaySetting::Describe(Fields<ChannelDisplaySetting>& fields) {
    fields.Add("tabTitle", &ChannelDisplaySetting::tabTitle)
        .Add("announcementCategories", &ChannelDisplaySetting::announcementCategories)
        .Add("chat", &ChannelDisplaySetting::defaultCategoryDisplaySetting);
}

void ChatDisplaySetting::Describe(Fields<ChatDisplaySetting>& fields) {
    using Self = ChatDisplaySetting;
    fields.Add("channels", &Self::channels)
        .Add("channelSettings", &Self::channelDisplaySettings)
        .Add("categorySettings", &Self::announcementCategoryDisplaySettings)
        .Add("memberJoined", &Self::groupMemberJoinedMessageFormat)
        .Add("memberLeft", &Self::groupMemberLeftMessageFormat)
        .Add("memberKicked", &Self::groupMemberKickedMessageFormat);
}

// Nothing calls this by name. Constructing the object hands over the function that adds the type
// to the registry.
const Registration chatDisplaySetting([](TypeRegistry& types) { types.Add<ChatDisplaySetting>(); });

} // namespace Pellory
